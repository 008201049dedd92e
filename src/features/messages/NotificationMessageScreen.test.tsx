/*
 * Mounts the message screen alone in a small navigator on the store of a started app, and changes
 * the messages underneath it.
 */
import { NavigationContainer } from '@react-navigation/native';
import { Provider } from 'react-redux';
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { createStackNavigator } from '~/navigation/createStackNavigator';
import { startApp } from '~tests/app';
import { show } from '~tests/show';
import { NotificationMessageScreen } from './NotificationMessageScreen';

const Stack = createStackNavigator();

test('a message that the office withdraws can be read until it is left', async () => {
  const app = await startApp();
  onTestFinished(() => app.stop());
  const { setNotificationMessages, setSelected } = app.store.dispatch.notificationMessages;
  // The map holds this message alone, so sending the second one stands for the withdrawal of the
  // first.
  const send = (id: string, Message: string) =>
    setNotificationMessages({ [id]: { NotificationMessageId: id, Message } });
  send('one', 'The bridge is closed');
  // Selected before the screen is shown, because the screen takes its first message from the
  // selection.
  setSelected('one');
  show(
    <Provider store={app.store}>
      <NavigationContainer documentTitle={{ enabled: false }}>
        <Stack.Navigator>
          <Stack.Screen name="Message" component={NotificationMessageScreen} />
        </Stack.Navigator>
      </NavigationContainer>
    </Provider>,
  );
  const text = page.getByText('The bridge is closed');
  await expect.element(text).toBeVisible();
  // The selected id is still 'one', which the store no longer has. The text can only come from the
  // copy that the screen keeps.
  send('two', 'The bridge is open');
  await expect.element(text).toBeVisible();
  setSelected('two');
  await expect.element(page.getByText('The bridge is open')).toBeVisible();
});
