/*
 * Renders the app's dialogs, modals, alerts and anchored pop-overs in a browser, and works them
 * with clicks, keys, changes of the window's size and steps back in the history. Routes are opened
 * and read through `navigationRef`, which the tests that need it hand to their own small
 * navigator. `Modal` and `Alert` are mounted beside the content first, and then opened from
 * outside React by their `show` functions. What changes the window or a mock registers its undoing
 * with `onTestFinished`, so that the next test starts from the usual state even after a failure.
 */
import { NavigationContainer } from '@react-navigation/native';
import { type ComponentRef, type ReactNode, useRef, useState } from 'react';
import { ScrollView, TextInput, View } from 'react-native';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { watchBackButton } from '~/device/backButton';
import { Alert as KitAlert } from '~/kit';
import { ActionSheet } from '~/kit/display/ActionSheet';
import { Popover } from '~/kit/overlays/Popover';
import { createStackNavigator } from '~/navigation/createStackNavigator';
import { bridge } from '~/platform';
import { navigationRef } from '~/routing/navigationRef';
import { show } from '~tests/show';
import { Button } from '../Button';
import { FloatButton } from '../FloatButton';
import { Picker } from '../form/Picker';
import { Text } from '../Text';
import { Alert } from './Alert';
import { CustomPortal } from './CustomPortal';
import { Modal } from './Modal';
import { ModalDialog } from './ModalDialog';
import { RouteDialog } from './RouteDialog';

const dialog = page.getByRole('dialog');
/**
 * Counted from the top left corner of the dialog's element. That element therefore has to reach
 * beyond the visible card, or this would be a press on the card.
 */
const beside = { position: { x: 5, y: 5 } };
const Stack = createStackNavigator();

/**
 * Names in the order of closing. It is filled across the whole first test and not emptied in
 * between, so the later expectation still contains the first entry.
 */
const closed: string[] = [];

/**
 * Its `onClose` only notes the call and doesn't navigate. When the route changes back to List, the
 * dialog itself has done that.
 */
const Question = () => (
  <ModalDialog isVisible title="Question" onClose={() => closed.push('question')}>
    {null}
  </ModalDialog>
);

test('a press beside a dialog closes it, and leaves the route that draws it', async () => {
  show(
    <NavigationContainer ref={navigationRef}>
      <Stack.Navigator>
        <Stack.Screen name="List">{() => null}</Stack.Screen>
        <Stack.Screen name="Question" component={Question} />
      </Stack.Navigator>
      <Modal />
    </NavigationContainer>,
  );
  // An action that is dispatched before the container is ready gets lost.
  await expect.poll(() => navigationRef.isReady()).toBe(true);
  navigationRef.dispatch({ type: 'NAVIGATE', payload: { name: 'Question' } });
  await dialog.click(beside);
  await expect.poll(() => navigationRef.getCurrentRoute()?.name).toBe('List');
  expect(closed).toEqual(['question']);

  navigationRef.dispatch({ type: 'NAVIGATE', payload: { name: 'Question' } });
  await expect.element(page.getByRole('heading', { name: 'Question' })).toBeVisible();
  // The second round lays a modal over the same route. A press beside the modal may close only the
  // modal.
  Modal.show({ title: 'Over it', onClose: () => closed.push('modal') });
  await expect.element(page.getByRole('dialog', { name: 'Over it' })).toBeVisible();
  // Chosen by name, because the dialog of the route still lies beneath it.
  await page.getByRole('dialog', { name: 'Over it' }).click(beside);
  // No second 'question': the press didn't go through to the dialog below, and its route stays
  // open.
  expect(closed).toEqual(['question', 'modal']);
  expect(navigationRef.getCurrentRoute()?.name).toBe('Question');
});

const Order = () => (
  <FloatButton data={[{ label: { text: 'Edit' }, icon: 'pencil', route: 'Form' as never }]} />
);

/**
 * Saving opens an alert and leaves the route alone, so that a list and an alert can both be tried
 * over the same open form. Only cancelling goes back.
 */
const Form = () => (
  <RouteDialog
    title="Form"
    icon="pencil"
    isSaving={false}
    onCancel={() => navigationRef.goBack()}
    onSave={() => Alert.show({ rowTitle: 'Sure?' })}
  >
    <Picker label="Priority" values={[{ key: 'high', value: 'high', title: 'High' }]} />
  </RouteDialog>
);

test('a dialog that is a route opens lists and alerts, and Escape closes one after the other', async () => {
  show(
    <NavigationContainer ref={navigationRef}>
      <Stack.Navigator>
        <Stack.Screen name="List" component={Order} />
        <Stack.Screen name="Form" component={Form} options={{ isFloating: true }} />
      </Stack.Navigator>
      <Alert />
    </NavigationContainer>,
  );
  await expect.poll(() => navigationRef.isReady()).toBe(true);
  // The first Tab and Enter open the menu of the button, the second pair chooses its entry Edit.
  // With the keyboard the focus is on that entry when the form opens, which matters for where it
  // can return at the end.
  await userEvent.keyboard('{Tab}{Enter}{Tab}{Enter}');
  const list = page.getByRole('listbox');
  await page.getByRole('combobox').click();
  await list.getByText('High').click();
  await expect.element(list).not.toBeInTheDocument();

  await page.getByText('Save').click();
  await expect.element(page.getByText('Sure?')).toBeVisible();
  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByText('Sure?')).not.toBeInTheDocument();
  // The first Escape was used up by the alert. Had it reached the form too, the route would
  // already be List.
  expect(navigationRef.getCurrentRoute()?.name).toBe('Form');
  await userEvent.keyboard('{Escape}');
  await expect.poll(() => navigationRef.getCurrentRoute()?.name).toBe('List');
  // The entry of the menu that opened the form is gone.
  await expect.element(page.getByRole('button', { name: 'Add' })).toHaveFocus();
});

/**
 * Four fields of at least 90 points take 360 or more, so that the last one, Roof, stands low in
 * the dialog, where a keyboard would cover it.
 */
const rooms = ['Cellar', 'Kitchen', 'Hall', 'Roof'];
const fields = rooms.map(room => <TextInput key={room} aria-label={room} style={{ minHeight: 90 }} />);
const close = () => undefined;

test.each([
  [
    'that is a route',
    () => (
      <RouteDialog title="Rooms" icon="pencil" isSaving={false} onCancel={close} onSave={close}>
        {fields}
      </RouteDialog>
    ),
  ],
  [
    'above all screens',
    () => (
      <ModalDialog isVisible title="Rooms">
        <View>{fields}</View>
      </ModalDialog>
    ),
  ],
])('the on-screen keyboard covers no field in which the user types, in a dialog %s', async (_, Rooms) => {
  show(
    <NavigationContainer>
      <Stack.Navigator>
        <Stack.Screen name="Rooms" component={Rooms} />
      </Stack.Navigator>
    </NavigationContainer>,
  );
  const last = page.getByRole('textbox', { name: 'Roof' });
  await last.click();
  const viewport = window.visualViewport as VisualViewport;
  // The keyboard is taken to cover the lower half: of a window 844 high, 422 remain visible.
  const visible = innerHeight / 2;
  // Only the visual viewport gets lower, while `innerHeight` keeps its value. A layout that looks
  // at the window alone would notice nothing.
  vi.spyOn(viewport, 'height', 'get').mockReturnValue(visible);
  // The mock goes first and the event follows, so that whoever listens reads the real height
  // again.
  onTestFinished(() => {
    vi.restoreAllMocks();
    viewport.dispatchEvent(new Event('resize'));
  });
  // A mocked getter raises no event by itself.
  viewport.dispatchEvent(new Event('resize'));
  await expect.poll(() => last.element().getBoundingClientRect().bottom).toBeLessThan(visible);
});

test('an alert closes before its answer is carried out, which may ask again', async () => {
  // Runs inside the `onPress` of the first alert. If that alert closed only after its answer was
  // carried out, it would take this second one down with it.
  const again = () => Alert.show({ title: 'commons:warning', showCancel: false, onAccept: () => undefined });
  const ask = () => Alert.show({ rowSubtitle: 'Sure?', actions: [{ label: 'Reject', onPress: again }] });
  show(
    <>
      <Button label="Ask" onPress={ask} />
      <Alert />
    </>,
  );
  await page.getByText('Ask').click();
  // Without a title, screen readers hear the question, and not the name of the button that asked it.
  await expect.element(page.getByRole('dialog', { name: 'Sure?' })).toBeVisible();
  await page.getByRole('button', { name: 'Reject' }).click();
  await expect.element(page.getByText('Warning')).toBeVisible();
  // Counts the buttons of the alert now open: with `showCancel: false` only the one for accepting
  // is left, and Reject is gone with the first alert.
  expect(dialog.getByRole('button').elements()).toHaveLength(1);
  await page.getByRole('button', { name: 'Confirm' }).click();
  await expect.element(dialog).not.toBeInTheDocument();

  // Escape closes one without a cancel button, too.
  again();
  // Escape must not be pressed before the alert is there, or it would close nothing.
  await expect.element(dialog).toBeVisible();
  await userEvent.keyboard('{Escape}');
  await expect.element(dialog).not.toBeInTheDocument();
});

test('screen readers hear the message of a dialog after its name, also if it lies over another one', async () => {
  show(
    <>
      <Alert />
      <Modal />
      <Button label="Ask" />
    </>,
  );
  // `show` is called from outside React below, so the components have to be mounted by then.
  await expect.element(page.getByText('Ask')).toBeVisible();
  // The message comes from the text of a modal, its description, or the subtitle of an alert. An
  // alert with a subtitle alone uses that as its name, which leaves no message to read.
  const dialogs: [open: () => void, name: string, message: string][] = [
    [() => Modal.show({ title: 'Error', children: 'User does not exist' }), 'Error', 'User does not exist'],
    [() => Modal.show({ title: 'Team', description: 'Choose one', children: content }), 'Team', 'Choose one'],
    [() => Alert.show({ rowTitle: 'Lost', rowSubtitle: 'It is gone' }), 'Lost', 'It is gone'],
    [() => Alert.show({ rowSubtitle: 'Sure?' }), 'Sure?', ''],
    [() => KitAlert.show('Line', 'No connection'), 'Line', 'No connection'],
    [() => KitAlert.show('Too large', ''), 'Too large', ''],
  ];
  // Nothing is closed between the rounds, so the later dialogs open while earlier ones may still
  // be there. The exact name picks the right one.
  for (const [open, name, message] of dialogs) {
    open();
    const opened = page.getByRole('dialog', { name, exact: true });
    await expect.element(opened).toHaveAccessibleDescription(message);
    // A reference to an empty element would give an empty description as well, so the attribute
    // itself must be missing.
    expect(opened.element().hasAttribute('aria-describedby')).toBe(Boolean(message));
  }
});

test('content that is higher than the screen scrolls inside its modal', async () => {
  show(
    <ModalDialog isVisible title="Long" testID="card">
      <View style={{ height: 3000, justifyContent: 'flex-end' }}>
        <Text>The end</Text>
      </View>
    </ModalDialog>,
  );
  const end = page.getByText('The end');
  await expect.element(end).toBeInTheDocument();
  // Scrolls whichever ancestor can scroll. The two comparisons below then show that it was the
  // inside of the card: the card ends within the window, and the text ends within the card.
  end.element().scrollIntoView();
  const card = page.getByTestId('card').element().getBoundingClientRect();
  expect(card.bottom).toBeLessThan(innerHeight);
  expect(end.element().getBoundingClientRect().bottom).toBeLessThanOrEqual(card.bottom);
});

/** A field that opens a list beside it. */
function CodeField() {
  // The field opens its own portal through this handle, as soon as it gets the focus.
  const portal = useRef<ComponentRef<typeof CustomPortal>>(null);
  return (
    <CustomPortal
      ref={portal}
      persistHeader
      fullScreen={false}
      renderHeader={ref => (
        <View ref={ref}>
          <TextInput aria-label="Code" onFocus={() => portal.current?.show()} />
        </View>
      )}
    >
      <Text>Codes</Text>
    </CustomPortal>
  );
}

test('Escape and the way back close what is open beside a field, and leave the screen', async () => {
  const goBack = vi.fn();
  // `watchBackButton` returns the function that ends the watching.
  onTestFinished(watchBackButton(goBack));
  show(<CodeField />);
  const codes = page.getByText('Codes');
  for (const close of [() => userEvent.keyboard('{Escape}'), () => history.back()]) {
    // The list opens on focus, and a click on a field that still has the focus raises no such
    // event. After the first round the field has it.
    (document.activeElement as HTMLElement).blur();
    await page.getByLabelText('Code').click();
    await expect.element(codes).toBeVisible();
    await close();
    await expect.element(codes).not.toBeInTheDocument();
  }
  await expect.element(page.getByLabelText('Code')).toHaveFocus();
  // The step back in the loop was used up by the list. With nothing open, the same step below
  // reaches `goBack`, and just once.
  expect(goBack).not.toHaveBeenCalled();
  history.back();
  await expect.poll(() => goBack.mock.calls).toHaveLength(1);
});

test('what is open beside a field follows it when the on-screen keyboard makes the window lower', async () => {
  onTestFinished(() => page.viewport(390, 844));
  show(
    <View style={{ flex: 1, justifyContent: 'center' }}>
      <CodeField />
    </View>,
  );
  const field = page.getByLabelText('Code');
  await field.click();
  const codes = page.getByText('Codes');
  await expect.element(codes).toBeVisible();
  // The field is centred, so its middle moves from 422 to 250. A list that stayed where it was
  // would be some 172 points too far away.
  await page.viewport(390, 500);
  const getDistance = () =>
    codes.element().getBoundingClientRect().top - field.element().getBoundingClientRect().bottom;
  await expect.poll(getDistance).toBeLessThan(20);
});

test('what is open beside a field stays on the screen when the phone is turned', async () => {
  onTestFinished(() => page.viewport(390, 844));
  show(
    <ScrollView>
      <View style={{ height: 600 }} />
      <CodeField />
    </ScrollView>,
  );
  await page.getByLabelText('Code').click();
  const codes = page.getByText('Codes');
  await expect.element(codes).toBeVisible();
  // The field stands below 600 points of content, and so beyond the lower edge of a window that is
  // 390 high until something scrolls. Following the field alone wouldn't keep the list visible.
  await page.viewport(844, 390);
  const isInside = () => {
    const { top, bottom } = codes.element().getBoundingClientRect();
    return top >= 0 && bottom <= innerHeight;
  };
  await expect.poll(isInside).toBe(true);
});

type Keep = (handle: { show(): void } | null) => void;

function Opener({ draw }: { draw: (keep: Keep) => ReactNode }) {
  // The setter serves as the ref. A component that made a new handle at each render would set the
  // state each time, and so render without end.
  const [handle, keep] = useState<{ show(): void } | null>(null);
  return (
    <>
      {draw(keep)}
      <Text onPress={() => handle?.show()}>Open</Text>
    </>
  );
}

const content = <Text>Content</Text>;

test.each<[string, (keep: Keep) => ReactNode]>([
  ['ActionSheet', keep => <ActionSheet ref={keep}>{content}</ActionSheet>],
  [
    'Popover',
    keep => (
      <Popover ref={keep}>
        <Popover.Outer>{anchor => <View {...anchor} />}</Popover.Outer>
        <Popover.Inner>{content}</Popover.Inner>
      </Popover>
    ),
  ],
  [
    'CustomPortal',
    keep => (
      <CustomPortal ref={keep} renderHeader={anchor => <View ref={anchor} />}>
        {content}
      </CustomPortal>
    ),
  ],
])('the handle of %s can be kept in a state', async (_, draw) => {
  show(<Opener draw={draw} />);
  await page.getByText('Open').click();
  await expect.element(page.getByText('Content')).toBeVisible();
});

test('what a field has opened keeps its input when a tablet is turned', async () => {
  const { device } = bridge().launch;
  const { type } = device;
  // `type` was read before the change below, because the device object is changed in place and
  // would otherwise have lost its old value.
  onTestFinished(async () => {
    device.type = type;
    await page.viewport(390, 844);
  });
  device.type = 'Tablet';
  await page.viewport(1024, 768);
  const draw = (keep: Keep) => (
    <CustomPortal ref={keep} renderHeader={anchor => <View ref={anchor} />}>
      <TextInput aria-label="Search" />
    </CustomPortal>
  );
  show(<Opener draw={draw} />);
  await page.getByText('Open').click();
  const search = page.getByRole('textbox');
  await search.fill('valve');
  // From wider than high to higher than wide, which is where `useIsTablet` changes its answer.
  await page.viewport(768, 1024);
  // The input is uncontrolled, so the text lives only in its element. If turning mounted the
  // content anew, the field would be empty.
  await expect.element(search).toHaveValue('valve');
});
