import { NavigationContainer } from '@react-navigation/native';
import { createStackNavigator } from '@react-navigation/stack';
import { Provider } from 'react-redux';
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { Api } from '~/core/api';
import { Alert } from '~/kit';
import { navigationRef } from '~/routing/navigationRef';
import type { ParamList } from '~/routing/RouteParams';
import { ERoute } from '~/schema';
import { startWithOrder } from '~tests/order';
import { show } from '~tests/show';
import { NoteFormScreen } from './NoteFormScreen';

const { COMMENTS, CONTENT_FORM } = ERoute;
const Stack = createStackNavigator<ParamList>();

test('a comment is only lost if the user wants it, and its form closes once it is stored', async () => {
  const app = await startWithOrder();
  onTestFinished(app.stop);
  show(
    <Provider store={app.store}>
      <NavigationContainer ref={navigationRef} documentTitle={{ enabled: false }}>
        <Stack.Navigator screenOptions={{ headerShown: false, cardStyle: { flex: 1 } }}>
          <Stack.Screen name={COMMENTS}>{() => null}</Stack.Screen>
          <Stack.Screen name={CONTENT_FORM} component={NoteFormScreen} />
        </Stack.Navigator>
        <Alert />
      </NavigationContainer>
    </Provider>,
  );
  const route = () => expect.poll(() => navigationRef.getCurrentRoute()?.name);
  const press = (name: string) => page.getByRole('button', { name, exact: true }).last().click();
  const text = page.getByRole('textbox', { name: 'Comment', exact: true });
  await route().toBe(COMMENTS);
  navigationRef.navigate(CONTENT_FORM, { kind: 'comment' });
  await text.fill('The seal is worn.');

  navigationRef.goBack();
  await page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).click();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  app.device.broken.add('insertOrUpdateBusinessObject');
  await press('Save');
  await expect.poll(() => app.reports.map(({ kind }) => kind)).toEqual(['error']);
  await expect.element(text).toHaveValue('The seal is worn.');

  app.device.broken.clear();
  await press('Save');
  await route().toBe(COMMENTS);
  const comments = [...((await Api.get('Comment'))?.values() ?? [])];
  expect(comments.map(({ Text }) => Text)).toEqual(['The seal is worn.']);
});
