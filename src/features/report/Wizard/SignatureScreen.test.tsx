import { NavigationContainer } from '@react-navigation/native';
import { createStackNavigator } from '@react-navigation/stack';
import { Provider } from 'react-redux';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import type { ParamList } from '~/routing/RouteParams';
import { EReport, ERoute } from '~/schema';
import { draw } from '~tests/draw';
import { startWithOrder } from '~tests/order';
import { show } from '~tests/show';
import { SignatureScreen } from './SignatureScreen';

const Stack = createStackNavigator<ParamList>();

test('a report waits for a signature that the browser can’t write', async () => {
  const app = await startWithOrder();
  onTestFinished(app.stop);
  const { serviceReportSettings, signature } = app.store.dispatch;
  serviceReportSettings.setServiceReportSettings({
    DEFAULT: { ServiceReportSettingsId: 'DEFAULT', Sections: { Signature: { IsVisible: true } } },
  });
  show(
    <Provider store={app.store}>
      <NavigationContainer documentTitle={{ enabled: false }}>
        <Stack.Navigator screenOptions={{ headerShown: false, cardStyle: { flex: 1 } }}>
          <Stack.Screen
            name={ERoute.SIGNATURE}
            component={SignatureScreen}
            initialParams={{ reportType: EReport.SERVICE_REPORT }}
          />
        </Stack.Navigator>
      </NavigationContainer>
    </Provider>,
  );
  signature.setOrganization('north');
  const next = page.getByRole('button', { name: 'Next' });
  await next.click();
  await next.click();

  const writing = vi.spyOn(HTMLCanvasElement.prototype, 'toDataURL').mockReturnValue('data:,');
  onTestFinished(() => writing.mockRestore());
  draw(page.getByRole('img').element(), [0.1, 0.3], [0.9, 0.3]);
  await expect.element(next).toBeDisabled();
  writing.mockRestore();
  await next.click({ force: true });
  await expect.element(page.getByRole('textbox')).toBeVisible();
  expect(app.store.getState().signature.technicianSignature).toMatch(/^data:image/);
});
