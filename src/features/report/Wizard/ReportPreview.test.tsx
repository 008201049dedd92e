/*
 * Renders the preview on a stack route of its own, because it reads the report type from the
 * route's parameters, and takes it from a broken file to a newly generated one.
 */
import { NavigationContainer } from '@react-navigation/native';
import { Provider } from 'react-redux';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { createStackNavigator } from '~/navigation/createStackNavigator';
import { EReport, ERoute } from '~/schema';
import { startWithOrder } from '~tests/order';
import { show } from '~tests/show';
import { ReportPreview } from './ReportPreview';

const Stack = createStackNavigator();

test('a preview that fails says so, and can be tried again', async () => {
  const app = await startWithOrder();
  // This is valid base64 whose content is no PDF, so the viewer is mounted first and only its
  // error handler brings up the message.
  app.store.dispatch.signature.setServiceReportBase64(btoa('broken'));
  show(
    <Provider store={app.store}>
      <NavigationContainer>
        <Stack.Navigator>
          <Stack.Screen name={ERoute.SIGNATURE} initialParams={{ reportType: EReport.DAILY }}>
            {() => <ReportPreview around={300} />}
          </Stack.Screen>
        </Stack.Navigator>
      </NavigationContainer>
    </Provider>,
  );
  await expect.element(page.getByText('Something is wrong')).toBeVisible();
  await page.getByRole('button', { name: 'Try again' }).click();
  // This text comes from a generated report, so the retry has replaced the broken file in the
  // store.
  await expect.element(page.getByText('Performed Work Order')).toBeInTheDocument();
  await app.stop();
});
