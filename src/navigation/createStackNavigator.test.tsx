/*
 * Runs the stack in a real browser to check that a covered screen and its open menu can't be
 * pressed or focused, and that both are back once the top screen has gone. The same steps run for
 * an opaque and a floating top screen, since the stack hides what is below only in the first case.
 * The DOM nodes are taken before navigating and checked again at the end, which also shows that
 * the list was never mounted anew.
 */
import { CommonActions, NavigationContainer } from '@react-navigation/native';
import { TextInput } from 'react-native';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { SplitButton, View } from '~/components';
import { isInReach } from '~/device/focus/dialogFocus';
import { navigationRef } from '~/routing/navigationRef';
import { show } from '~tests/show';
import { createStackNavigator } from './createStackNavigator';

const Stack = createStackNavigator();

const List = () => (
  <View style={{ flex: 1 }}>
    <TextInput aria-label="Search" />
    <SplitButton options={[{ label: 'Reject', onPress: () => undefined }]} />
  </View>
);
const Form = () => <TextInput aria-label="Note" style={{ marginTop: 300 }} />;

/** Whether a press, the Tab key or a screen reader finds an element. */
function canReach(element: Element) {
  // With `display: none` the rectangle is empty and lies at 0, 0, so the point tested is the
  // window's corner. If nothing is hit there, `contains(null)` is false.
  const { x, y, width, height } = element.getBoundingClientRect();
  const pressed = document.elementFromPoint(x + width / 2, y + height / 2);
  return element.contains(pressed) || isInReach({ current: element });
}

test.each([
  ['fills the window', false],
  ['leaves it visible', true],
])(
  'a screen and its menu are out of reach below one that %s, and come back as they were',
  async (_, isFloating) => {
    show(
      <NavigationContainer ref={navigationRef} documentTitle={{ enabled: false }}>
        <Stack.Navigator>
          <Stack.Screen name="List" component={List} />
          <Stack.Screen name="Form" component={Form} options={{ isFloating }} />
        </Stack.Navigator>
      </NavigationContainer>,
    );
    const search = page.getByLabelText('Search');
    await userEvent.fill(search, 'pump');
    await page.getByRole('button', { name: 'More' }).click();
    const option = page.getByText('Reject');
    await expect.element(option).toBeVisible();
    const elements = [search, option].map(locator => locator.element());

    navigationRef.dispatch(CommonActions.navigate('Form'));
    const note = page.getByLabelText('Note');
    await expect.element(note).toBeVisible();
    expect(elements.map(canReach)).toEqual([false, false]);
    // Being visible is separate from being in reach: under a floating screen the elements still
    // show, though the checks above must fail.
    expect(elements[0]?.checkVisibility()).toBe(isFloating);
    // Both directions start from the note, since the covered elements could come before or after
    // it in the tab order.
    for (const key of ['{Tab}', '{Shift>}{Tab}{/Shift}']) {
      await note.click();
      await userEvent.keyboard(key);
      expect(elements).not.toContain(document.activeElement);
    }

    navigationRef.goBack();
    await expect.element(option).toBeVisible();
    // The menu has come back open, and must still react to the keyboard.
    await userEvent.keyboard('{Escape}');
    await expect.element(option).not.toBeInTheDocument();
    await expect.element(search).toHaveValue('pump');
    // A remounted search field would leave the old node detached and out of reach. The option has
    // gone with its closed menu.
    expect(elements.map(canReach)).toEqual([true, false]);
  },
);
