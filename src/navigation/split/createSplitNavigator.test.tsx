/*
 * Checks in a real browser which screens the split navigator shows, what happens to their input,
 * and where the focus goes. Each test calls `start` first, which sets the device and mounts four
 * screens, then navigates through `navigationRef` or by mouse and keyboard. `getLayout` reads the
 * result from the measured positions on the page as a short text such as "A|B+X". Changes are
 * rendered later than they are dispatched, so most expectations poll.
 */
import { CommonActions, NavigationContainer, type RouteProp, StackActions } from '@react-navigation/native';
import { TextInput } from 'react-native';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { Button, SplitButton, Text, View } from '~/components';
import { bridge } from '~/platform';
import { navigationRef } from '~/routing/navigationRef';
import { useNavigation } from '~/routing/useNavigation';
import type { ERoute } from '~/schema';
import { show } from '~tests/show';
import { createSplitNavigator } from './createSplitNavigator';

const Split = createSplitNavigator();
/**
 * The first name becomes the master, since the navigator gets no initial route.
 */
const names = ['Master', 'A', 'B', 'X'];

/** Opens A as a list opens the details of a record. */
function Card() {
  const { navigate } = useNavigation();
  return (
    <View style={{ marginTop: 40 }}>
      <Button label="Open A" onPress={() => navigate('A' as ERoute)} />
    </View>
  );
}

/**
 * Each screen has an input with its own label, so that a test can tell whether typed text
 * survives. The `tabIndex` lets code focus the screen as a whole, while Tab skips it.
 */
const Screen = ({ route: { name } }: { route: RouteProp<Record<string, undefined>> }) => (
  <View testID={name} tabIndex={-1} style={{ flex: 1, minHeight: 100 }}>
    <TextInput aria-label={`Note ${name}`} />
    {name === 'Master' && <Card />}
    {name === 'A' && <SplitButton options={[{ label: 'Reject', onPress: () => undefined }]} />}
  </View>
);

const phone = { width: 390, height: 844 };
const tablet = { width: 1280, height: 800 };

async function start(device: typeof phone) {
  // Compared by identity: only the constant `phone` itself counts as a handset. The type stays as
  // it is when a test later narrows the viewport, which is how a tablet is turned.
  bridge().launch.device.type = device === phone ? 'Handset' : 'Tablet';
  await page.viewport(device.width, device.height);
  show(
    <NavigationContainer ref={navigationRef}>
      <Split.Navigator fallback={<View testID="Empty" style={{ flex: 1 }} />}>
        {names.map(name => (
          <Split.Screen
            key={name}
            name={name}
            component={Screen}
            options={{
              title: `Title of ${name}`,
              header: () => (
                <View>
                  <Text>Header of {name}</Text>
                  {name === 'B' && <Button label="Back" onPress={() => navigationRef.goBack()} />}
                </View>
              ),
            }}
          />
        ))}
      </Split.Navigator>
    </NavigationContainer>,
  );
  // The container must be mounted before `navigationRef` can dispatch anything.
  await expect.element(page.getByTestId('Master')).toBeVisible();
}

/**
 * With `pop`, a route of that name that is already open is used again, and the routes above it are
 * closed. So opening "Master" with parameters changes the first route instead of adding a second
 * one.
 */
const open = (name: string, params?: object) =>
  navigationRef.dispatch(CommonActions.navigate(name, params, { pop: true }));

/** The visible screens: "A|B" are two halves, "A" fills the width, "A+X" has a dialog on top. */
function getLayout() {
  const shown = [...names, 'Empty'].flatMap(name => {
    const element = document.querySelector(`[data-testid=${name}]`);
    // A screen that isn't mounted and one under `display: none` both get the width 0, and so both
    // count as not shown.
    const { left, width } = element?.getBoundingClientRect() ?? { left: 0, width: 0 };
    return width ? [{ name, left, width, isModal: Boolean(element?.closest('[role=dialog]')) }] : [];
  });
  const panes = shown.filter(({ isModal }) => !isModal).sort((one, other) => one.left - other.left);
  // The right half has a border of 1 pixel inside its width. On the tablet 1280 - 640 - 639 leaves
  // 1, which must not count as free space; hence the tolerance of 2 below.
  const free = panes.reduce((rest, { width }) => rest - width, innerWidth);
  const modals = shown.filter(({ isModal }) => isModal).map(({ name }) => `+${name}`);
  return panes.map(({ name }) => name).join('|') + modals.join('') + (free > 2 ? ' and free space' : '');
}

type Step = [name: string, params?: object];

// The layout follows the parameters of the top route alone. After A, B with `move: 'A'` and the
// modal X, the top is X. Without a `move` of its own the left half falls back to the master,
// giving "Master|B+X"; with `move: 'A'` it is "A|B+X". A name in `move` that isn't open is passed
// over, so `['X', 'A']` finds A, and 'X' alone leads to the master.
test.each<{ steps: Step[]; onTablet: string; onPhone: string }>([
  { steps: [], onTablet: 'Master|Empty', onPhone: 'Master' },
  { steps: [['A']], onTablet: 'Master|A', onPhone: 'A' },
  { steps: [['A'], ['B']], onTablet: 'Master|B', onPhone: 'B' },
  { steps: [['A'], ['B', { move: 'A' }]], onTablet: 'A|B', onPhone: 'B' },
  { steps: [['A'], ['B', { move: ['X', 'A'] }]], onTablet: 'A|B', onPhone: 'B' },
  { steps: [['A'], ['B', { move: 'X' }]], onTablet: 'Master|B', onPhone: 'B' },
  { steps: [['A'], ['B', { move: 'A', fullscreen: true }]], onTablet: 'B', onPhone: 'B' },
  { steps: [['Master', { hideRightScreen: true }]], onTablet: 'Master', onPhone: 'Master' },
  { steps: [['X', { isModal: true }]], onTablet: 'Master|Empty+X', onPhone: 'Master+X' },
  { steps: [['X', { isModal: true }], ['A']], onTablet: 'Master|A', onPhone: 'A' },
  {
    steps: [['A'], ['B', { move: 'A' }], ['X', { isModal: true }]],
    onTablet: 'Master|B+X',
    onPhone: 'B+X',
  },
  {
    steps: [['A'], ['B', { move: 'A' }], ['X', { isModal: true, move: 'A' }]],
    onTablet: 'A|B+X',
    onPhone: 'B+X',
  },
])('$steps shows $onTablet on a tablet and $onPhone on a phone', async ({ steps, onTablet, onPhone }) => {
  await start(tablet);
  for (const step of steps) open(...step);
  await expect.poll(getLayout).toBe(onTablet);
  // The header belongs to the top route, even if that is a modal. Without steps it is the
  // master's.
  await expect.element(page.getByText(`Header of ${steps.at(-1)?.[0] ?? 'Master'}`)).toBeVisible();

  // In portrait format a tablet has the layout of a phone.
  await page.viewport(phone.width, phone.height);
  await expect.poll(getLayout).toBe(onPhone);
});

test('input is kept until the screen is closed, even in panes that were hidden meanwhile', async () => {
  await start(tablet);
  const note = (name: string) => page.getByLabelText(`Note ${name}`);
  await userEvent.fill(note('Master'), 'one');
  open('A');
  await userEvent.fill(note('A'), 'two');
  await page.viewport(phone.width, phone.height);
  // Waiting here and after B makes sure that the panes have really been hidden. Otherwise the
  // steps could merge, and the test would prove nothing about hidden input.
  await expect.poll(getLayout).toBe('A');
  open('B');
  await expect.poll(getLayout).toBe('B');
  navigationRef.goBack();
  await page.viewport(tablet.width, tablet.height);
  await expect.poll(getLayout).toBe('Master|A');
  await expect.element(note('Master')).toHaveValue('one');
  await expect.element(note('A')).toHaveValue('two');

  // Going back removes the route. The next A is a new route with a new key, so its input starts
  // empty.
  navigationRef.goBack();
  open('A');
  await expect.element(note('A')).toHaveValue('');
});

test('a modal keeps its input while the screen that it has opened hides it, also when the tablet is turned', async () => {
  await start(tablet);
  open('A');
  open('X', { isModal: true });
  const note = page.getByLabelText('Note X');
  await userEvent.fill(note, 'typed');
  // Both ways must look the same: a modal can't move to the left half, so `move: 'X'` finds
  // nothing and the master stays there.
  for (const next of [['B'], ['B', { move: 'X' }]] as Step[]) {
    open(...next);
    await expect.poll(getLayout).toBe('Master|B');
    await page.viewport(phone.width, phone.height);
    await expect.poll(getLayout).toBe('B');
    navigationRef.goBack();
    await expect.poll(getLayout).toBe('A+X');
    await page.viewport(tablet.width, tablet.height);
    await expect.poll(getLayout).toBe('Master|A+X');
    await expect.element(note).toHaveValue('typed');
  }
  await userEvent.keyboard('{Escape}');
  await expect.poll(getLayout).toBe('Master|A');
  // The layout can't tell a hidden dialog from a closed one, so this checks that its input has
  // left the page.
  expect(note.elements()).toHaveLength(0);
});

test('a press beside a modal leaves it open, and the focus stays inside it', async () => {
  await start(tablet);
  await userEvent.click(page.getByLabelText('Note Master'));
  open('X', { isModal: true });
  await expect.element(page.getByLabelText('Note X')).toBeVisible();
  // The focus starts on the dialog itself. The first Tab reaches the close button, the second the
  // input.
  await userEvent.tab();
  await userEvent.tab();
  expect(document.activeElement).toBe(page.getByLabelText('Note X').element());

  // The dialog role is on the layer that fills the panes. Its card is centred and at most 90%
  // wide, so this corner belongs to the backdrop.
  await userEvent.click(page.getByRole('dialog'), { position: { x: 10, y: 10 } });
  expect(getLayout()).toBe('Master|Empty+X');
  await userEvent.click(page.getByLabelText('Close'));
  await expect.poll(getLayout).toBe('Master|Empty');

  open('X', { isModal: true });
  await expect.poll(getLayout).toBe('Master|Empty+X');
  await userEvent.keyboard('{Escape}');
  await expect.poll(getLayout).toBe('Master|Empty');
});

test('the focus moves to the next screen, and returns to its old place', async () => {
  await start(phone);
  const master = page.getByTestId('Master');
  await userEvent.tab();
  (master.element() as HTMLElement).focus();
  open('A');
  await expect.poll(getLayout).toBe('A');
  await expect.poll(() => document.activeElement?.contains(page.getByTestId('A').element())).toBe(true);
  // The body contains the screen too, so the check above would also pass if the focus were lost.
  // The name proves that the pane has it.
  expect(document.activeElement).toHaveAccessibleName('Title of A');
  // A screen as a whole has no ring around it.
  expect(getComputedStyle(document.activeElement as Element).outlineStyle).toBe('none');
  await userEvent.tab();
  await expect.element(page.getByLabelText('Note A')).toHaveFocus();
  navigationRef.goBack();
  await expect.element(master).toHaveFocus();
});

test('a screen that takes the place of a dialog gets the focus', async () => {
  await start(phone);
  open('X', { isModal: true });
  await expect.poll(() => document.activeElement?.role).toBe('dialog');
  navigationRef.dispatch(StackActions.replace('A'));
  // `query` gives null until A is mounted, and `contains(null)` is false, so this keeps polling.
  // The body would pass as well, which the next line rules out.
  await expect.poll(() => document.activeElement?.contains(page.getByTestId('A').query())).toBe(true);
  expect(document.activeElement).not.toBe(document.body);
});

test('the focus returns to the button that opened a screen beside it', async () => {
  await start(tablet);
  open('A');
  const opener = page.getByRole('button', { name: 'More' });
  await expect.element(opener).toBeVisible();
  // Focused by code, since a click would open the menu.
  (opener.element() as HTMLElement).focus();
  const openB = async () => {
    open('B', { move: 'A' });
    await expect.poll(getLayout).toBe('A|B');
  };
  await openB();
  (page.getByLabelText('Note B').element() as HTMLElement).focus();
  navigationRef.goBack();
  await expect.element(opener).toHaveFocus();

  // The pressed button disappears with the screen.
  await openB();
  (page.getByRole('button', { name: 'Back' }).element() as HTMLElement).focus();
  await userEvent.keyboard('{Enter}');
  await expect.element(opener).toHaveFocus();
});

test('the focus follows a key to the screen beside a list, and Escape leads back', async () => {
  await start(tablet);
  const card = page.getByRole('button', { name: 'Open A' });
  const isInside = () => document.activeElement?.contains(page.getByTestId('A').element());
  await card.click();
  await expect.poll(getLayout).toBe('Master|A');
  // After a click with the mouse the focus stays out of the opened screen. Only a key takes it
  // there, as the loop below shows.
  expect(isInside()).toBe(false);

  // The screen is open already, and would stay so for the next record.
  for (const _ of [1, 2]) {
    (card.element() as HTMLElement).focus();
    await userEvent.keyboard('{Enter}');
    await expect.poll(isInside).toBe(true);
    await userEvent.tab();
    await expect.element(page.getByLabelText('Note A')).toHaveFocus();
    await userEvent.keyboard('{Escape}');
    await expect.element(card).toHaveFocus();
    expect(getLayout()).toBe('Master|A');
  }
  navigationRef.goBack();
  await expect.poll(getLayout).toBe('Master|Empty');
  // Nothing focuses the button again here: Enter works because the focus is still on it since the
  // last Escape.
  await userEvent.keyboard('{Enter}');
  await expect.poll(getLayout).toBe('Master|A');
  await expect.poll(isInside).toBe(true);
});

// The two cases hide the menu for different reasons. On the phone A loses its place to B, while on
// the tablet A stays visible in the right half, but lies under the modal.
test.each<[string, typeof phone, Step]>([
  ['the next screen', phone, ['B']],
  ['a modal', tablet, ['X', { isModal: true }]],
])('menus of a screen are hidden while %s covers it', async (_, device, [name, params]) => {
  await start(device);
  open('A');
  await page.getByRole('button', { name: 'More' }).click();
  const option = page.getByText('Reject');
  await expect.element(option).toBeVisible();
  open(name, params);
  await expect.element(option).not.toBeVisible();
  await page.getByLabelText(`Note ${name}`).click();
  await expect.element(page.getByLabelText(`Note ${name}`)).toHaveFocus();
  navigationRef.goBack();
  // The menu was only hidden, not closed, so it comes back open. Escape then removes it from the
  // page.
  await expect.element(option).toBeVisible();
  await userEvent.keyboard('{Escape}');
  await expect.element(option).not.toBeInTheDocument();
});
