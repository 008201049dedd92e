/*
 * Presses the footer's buttons in a real browser page and checks which handler runs, how the list
 * of actions opens and closes, and where the footer stands beside a scrolling page. Handlers are
 * spies or push to an array, so a test can read the calls with their arguments. Assertions through
 * `expect.element` retry until the state is reached, which the sliding list needs; plain `expect`
 * calls look once and so also check the timing.
 */
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { Alert, Button, View } from '~/kit';
import { show } from '~tests/show';
import { ActionFooter } from './ActionFooter';
import { FormInputs } from './form';
import { KeyboardAwareScrollView } from './KeyboardScrollView';
import { RoundButton } from './RoundButton';

/**
 * Label and value differ, so a test can tell the text that finds a button from the value its
 * handler gets.
 */
const finish = { label: 'Finish', value: 'FINISHED' };
const pause = { label: 'Pause', value: 'PAUSED' };

// Each row holds the name, the props, the label of the button to press and the calls expected from
// it.
test.each([
  ['submits', { actions: [] }, 'Save', ['submit']],
  ['submits while the actions are hidden', { actions: [finish], showActions: false }, 'Save', ['submit']],
  ['runs an only action', { actions: [finish] }, 'Finish', ['FINISHED']],
  ['does nothing while it is disabled', { actions: [finish, pause], isSubmitDisabled: true }, 'Save', []],
])('the main button %s', async (_, props, name, expected) => {
  // Both handlers write to one array, so the expected value also proves that the other handler
  // stayed silent.
  const calls: string[] = [];
  show(
    <ActionFooter {...props} onSubmit={() => calls.push('submit')} onAction={value => calls.push(value)} />,
  );
  // Without `force` the click would wait for the disabled button to become enabled and run into a
  // timeout.
  await page.getByRole('button', { name }).click({ force: true });
  expect(calls).toEqual(expected);
  await expect.element(page.getByRole('menu')).not.toBeInTheDocument();
});

test('a button hands nothing to its function, which may take something else', async () => {
  // The optional parameter lets the spy stand for a function with an argument of its own. A press
  // event passed on to it would show up in `mock.calls`.
  const leave = vi.fn((_where?: string) => undefined);
  show(
    <>
      <ActionFooter onCancel={leave} onSubmit={leave} />
      <Button onPress={leave}>Leave</Button>
      <RoundButton aria-label="Add" onPress={leave} />
    </>,
  );
  for (const name of ['Cancel', 'Save', 'Leave', 'Add']) await page.getByRole('button', { name }).click();
  expect(leave.mock.calls).toEqual([[], [], [], []]);
});

test('several actions open as a list, which runs one of them once', async () => {
  const act = vi.fn();
  show(
    <View style={{ flex: 1 }}>
      <ActionFooter actions={[pause, finish]} onSubmit={() => undefined} onAction={act} />
    </View>,
  );
  await expect.element(page.getByRole('button', { name: 'Save' })).toBeVisible();
  // The main button is the only one here, so the first Tab reaches it.
  await userEvent.tab();
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByRole('menuitem', { name: 'Finish' })).toBeVisible();
  // Two Tabs from where the opened list puts the focus lead to its second item, Finish.
  await userEvent.keyboard('{Tab}{Tab}');
  const chosen = document.activeElement as HTMLElement;
  chosen.click();
  // Lets React render the closed state, in which the items are disabled but still mounted. The
  // second click therefore hits the same element.
  await Promise.resolve();
  // The list is still sliding away.
  chosen.click();
  expect(act).toHaveBeenCalledExactlyOnceWith('FINISHED');
  await expect.element(page.getByRole('menu')).not.toBeInTheDocument();
});

test('the list is there at once, so that a quick second press reaches it', async () => {
  show(
    <View style={{ flex: 1 }}>
      <ActionFooter actions={[pause, finish]} onSubmit={() => undefined} onAction={vi.fn()} />
    </View>,
  );
  const main = page.getByRole('button', { name: 'Save' });
  await expect.element(main).toBeVisible();
  // A click straight on the element returns at once, whereas one through the locator would give
  // the list time to appear.
  (main.element() as HTMLElement).click();
  await Promise.resolve();
  // `query` looks once without retrying, so a list that came a few frames later would fail here.
  expect(page.getByRole('menu').query()).not.toBeNull();
});

test('a press beside the list closes it and still does what it is meant for, unless a message covers all', async () => {
  const open = vi.fn();
  show(
    <View style={{ flex: 1, flexDirection: 'row' }}>
      <Button onPress={open}>Another order</Button>
      <View style={{ flex: 1 }}>
        <ActionFooter actions={[pause, finish]} onSubmit={() => undefined} onAction={vi.fn()} />
      </View>
    </View>,
  );
  const main = page.getByRole('button', { name: 'Save' });
  await main.click();
  await expect.element(page.getByRole('menu')).toBeVisible();
  // The message lies outside the list, yet pressing its button must leave the list open.
  Alert.show('Refused', 'Somebody else has taken it.', [{ text: 'Close' }]);
  await page.getByText('Close').click();
  await expect.element(page.getByText('Close')).not.toBeInTheDocument();
  await expect.element(main).toHaveAttribute('aria-expanded', 'true');

  // The backdrop fills just the footer's own half of the row, so this button is not covered and
  // gets the press itself.
  await page.getByText('Another order').click();
  expect(open).toHaveBeenCalledOnce();
  await expect.element(page.getByRole('menu')).not.toBeInTheDocument();
  // The button itself opens and closes the list as before, also while that slides away.
  for (const isOpen of [true, false, true]) {
    await main.click();
    // If the press counted as one beside the list too, it would close the list and the button
    // would open it again, so the round that expects false would fail.
    await expect.element(main).toHaveAttribute('aria-expanded', String(isOpen));
  }
});

test.each([
  ['a short page', 100],
  ['a page that scrolls', 2000],
])('it stands at the end of the window, below %s', async (_, height) => {
  show(
    <View style={{ flex: 1 }}>
      <KeyboardAwareScrollView style={{ flexGrow: 0 }} contentContainerStyle={{ height }}>
        <Button>Measure</Button>
      </KeyboardAwareScrollView>
      <ActionFooter onSubmit={() => undefined} style={{ height: 120 }} />
    </View>,
  );
  const save = page.getByRole('button', { name: 'Save' });
  await expect.element(save).toBeVisible();
  const { top, bottom } = save.element().getBoundingClientRect();
  // The button is centred in a footer 120 high, so its middle lies about 60 above the window's
  // end. The precision of -1 allows a difference below 5.
  expect(Math.round(innerHeight - (top + bottom) / 2)).toBeCloseTo(60, -1);
});

test('a field below the visible part of a page comes into view with its message when it gets the focus', async () => {
  show(
    <View style={{ flex: 1 }}>
      <KeyboardAwareScrollView>
        <View style={{ height: innerHeight - 50 }} />
        <FormInputs.TextInput label="Quantity" error={{ message: 'Value needs to be a number' }} />
        <View style={{ height: 80 }} />
      </KeyboardAwareScrollView>
      <ActionFooter onSubmit={() => undefined} />
    </View>,
  );
  const message = page.getByText('Value needs to be a number');
  await expect.element(message).toBeVisible();
  // Focuses the element directly, so that no locator action scrolls the page first. The spacer is
  // 50 less than the window's height, which puts the field at the lower edge, where the footer
  // stands.
  page.getByLabelText('Quantity').element().focus();
  const { top } = page.getByRole('button', { name: 'Save' }).element().getBoundingClientRect();
  expect(message.element().getBoundingClientRect().bottom).toBeLessThan(top);
});
