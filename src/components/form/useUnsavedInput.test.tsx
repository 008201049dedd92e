/*
 * Drives a form with unsaved input through real navigation in the browser. A step back opens the
 * question, an unrelated message goes on top of it, and then `close` is called as if the input had
 * been stored. The question must vanish and the step back must be completed, while the other
 * message stays.
 */
import { NavigationContainer } from '@react-navigation/native';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { Alert, Text } from '~/kit';
import { createStackNavigator } from '~/navigation/createStackNavigator';
import { navigationRef } from '~/routing/navigationRef';
import { show } from '~tests/show';
import { useUnsavedInput } from './useUnsavedInput';

const Stack = createStackNavigator();

let close: () => void;
function Form() {
  close = useUnsavedInput(true);
  return null;
}

test('a form that is stored while it asks whether to leave closes its question, and no message above that', async () => {
  show(
    <NavigationContainer ref={navigationRef} documentTitle={{ enabled: false }}>
      <Stack.Navigator>
        <Stack.Screen name="List">{() => <Text>The list</Text>}</Stack.Screen>
        <Stack.Screen name="Form" component={Form} />
      </Stack.Navigator>
    </NavigationContainer>,
  );
  await expect.poll(() => navigationRef.isReady()).toBe(true);
  navigationRef.dispatch({ type: 'NAVIGATE', payload: { name: 'Form' } });
  await expect.poll(() => navigationRef.getCurrentRoute()?.name).toBe('Form');
  await expect.poll(() => close).toBeDefined();
  navigationRef.goBack();
  await expect.element(page.getByText('You have unsaved changes')).toBeVisible();
  Alert.show('Disk', 'There is little room.', [{ text: 'Understood' }]);
  await expect.element(page.getByText('Understood')).toBeVisible();

  close();
  await expect.poll(() => navigationRef.getCurrentRoute()?.name).toBe('List');
  // The press finds its button only if the message has outlived the question. No dialog may be
  // left after it, so the question is gone as well.
  await page.getByText('Understood').click();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
});
