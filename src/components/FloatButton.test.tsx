/*
 * Checks the dial of actions in a browser: by keyboard, in small windows and by touch. `open`
 * mounts a screen in a stack navigator, and the actions report to the shared mock `create`, which
 * is cleared for each screen.
 */
import { NavigationContainer } from '@react-navigation/native';
import type { ComponentType } from 'react';
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { createStackNavigator } from '~/navigation/createStackNavigator';
import { show } from '~tests/show';
import { FloatButton } from './FloatButton';

const Stack = createStackNavigator();

const create = vi.fn();
const List = () => <FloatButton data={[{ label: 'commons:comment', icon: 'comment', onPress: create }]} />;

const names = ['Order', 'Edit', 'Task', 'Follow-up', 'Comment', 'Time', 'Parts', 'Request'];
const Order = () => (
  <FloatButton data={names.map(text => ({ label: { text }, icon: 'plus', onPress: () => create(text) }))} />
);

function open(Screen: ComponentType) {
  create.mockClear();
  show(
    <NavigationContainer>
      <Stack.Navigator>
        <Stack.Screen name="Screen" component={Screen} />
      </Stack.Navigator>
    </NavigationContainer>,
  );
}

test('its actions can be chosen and left by keyboard', async () => {
  open(List);
  // The locators search again at each use. The main button is called "Add" only while the dial is
  // closed, so finding it with focus also shows that the dial has closed.
  const main = page.getByRole('button', { name: 'Add' });
  const action = page.getByRole('button', { name: 'Comment' });
  await expect.element(main).toBeVisible();
  await userEvent.tab();
  await userEvent.keyboard('{Enter}{Escape}');
  await expect.element(action).not.toBeInTheDocument();
  await expect.element(main).toHaveFocus();

  // Enter unfolds the dial, Tab moves to its only action, and the second Enter runs it.
  await userEvent.keyboard('{Enter}{Tab}{Enter}');
  expect(create).toHaveBeenCalledOnce();
  await expect.element(main).toHaveFocus();
});

// Eight actions of size 56 with gaps of 4 need 476, and the main button with its gap 60 more. That
// makes 536, which neither height offers, so the actions have to scroll or stand in columns.
test.each([
  ['a small phone, below its header', 320, 504],
  ['a phone held sideways', 844, 390],
])('all actions can be pressed on %s', async (_, width, height) => {
  await page.viewport(width, height);
  open(Order);
  for (const name of names) {
    // Each action closes the dial, so it's opened again for the next one.
    await page.getByRole('button', { name: 'Add' }).click();
    await page.getByRole('button', { name, exact: true }).click();
  }
  // Each call has one argument, so the flat list shows that each action ran once and in order.
  expect(create.mock.calls.flat()).toEqual(names);
});

test('the text beside an action looks pressed from the touch on', async () => {
  open(Order);
  await page.getByRole('button', { name: 'Add' }).click();
  const text = page.getByText('Parts').element();
  text.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }));
  // The parent of the text is the pressable bubble, which is what fades.
  await expect.poll(() => getComputedStyle(text.parentElement as Element).opacity).toBe('0.5');
  // Ends the touch without a press.
  text.dispatchEvent(new PointerEvent('pointercancel', { bubbles: true }));
});
