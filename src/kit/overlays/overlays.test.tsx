/*
 * Checks alerts, toasts, pop-overs and long descriptions in a real browser, where layout, focus
 * and scrolling count. Each test mounts its content with `show`, then acts through the page and
 * waits for the result with `expect.element` or `expect.poll`. `Screen` and `Pane` provide a
 * second host inside the first, for the tests about where a layer lies.
 */
import { useState } from 'react';
import { flushSync } from 'react-dom';
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { choose } from '~/core/questions';
import { Alert, Button, Description, Text, Toast, Tooltip, View, withActionSheet } from '~/kit';
import { show } from '~tests/show';

/**
 * A locator searches anew at each use, so one constant serves all tests.
 */
const dialog = page.getByRole('dialog');
// Runs after a failed test too; otherwise the fake clock would stop the timers of the tests that
// follow.
afterEach(() => vi.useRealTimers());

/** A part of the screen with a layer, and an alert, of its own. */
const Pane = withActionSheet(() => (
  <View testID="pane" style={{ paddingTop: 40 }}>
    <Alert />
    <Tooltip icon="dots-vertical" aria-label="More">
      <Text>Options</Text>
    </Tooltip>
  </View>
));

/**
 * The margins move the pane away from the window's corner. A place that mixes up window and layer
 * coordinates is then visibly wrong.
 */
function Screen() {
  const [isOpen, setOpen] = useState(false);
  return (
    <View style={{ flex: 1, marginTop: 200, marginLeft: 50 }}>
      <Button onPress={() => setOpen(!isOpen)}>Toggle</Button>
      {isOpen && <Pane />}
    </View>
  );
}

test('an alert shows on the host that mounted last, and nowhere before there is one', async () => {
  // Nothing is mounted yet, so this message has no host and must not turn up later.
  Alert.show('Lost', 'Nobody hears this.');
  show(<Screen />);
  // Without this wait the next check would pass simply because the page is still empty.
  await expect.element(page.getByText('Toggle')).toBeVisible();
  await expect.element(dialog).not.toBeInTheDocument();

  const toggle = page.getByText('Toggle');
  await toggle.click();
  await expect.element(page.getByTestId('pane')).toBeInTheDocument();
  Alert.show('Note', 'In the pane');
  await expect.element(dialog).toBeVisible();
  // 50 is the left margin of `Screen`, so the dialog lies in the pane's layer.
  expect(dialog.element().getBoundingClientRect().left).toBe(50);
  Alert.hide();

  // Unmounts the pane, after which the root's host must take over again.
  await toggle.click();
  Alert.show('Note', 'At the root');
  await expect.element(page.getByText('At the root')).toBeVisible();
});

test('what an alert covers comes back: each question, and each message once', async () => {
  show(<Text>Orders</Text>);
  await expect.element(page.getByText('Orders')).toBeVisible();
  const end = new AbortController();
  // The first two questions are equal on purpose: each has a promise of its own, so both must be
  // asked. The third can be withdrawn by its signal.
  const answers = [
    choose('Correct?', 'The order was refused.', { yes: { text: 'Yes' } }),
    choose('Correct?', 'The order was refused.', { yes: { text: 'Yes' } }),
    choose('Leave?', 'There are changes.', { yes: { text: 'Yes' } }, true, end.signal),
  ];
  // The last `Disk` repeats the first, and the steps below expect it only once.
  for (const title of ['Disk', 'Line', 'Disk']) Alert.show(title, 'Try again.', [{ text: 'Close' }]);
  const getTitles = () => dialog.elements().map(({ ariaLabel }) => ariaLabel);
  await expect.poll(getTitles).toEqual(['Disk']);
  // There is nothing left to ask, whatever covers the question.
  end.abort();
  // `pop` also takes the withdrawn question out of the list, so the final `Promise.all` waits for
  // the two that get an answer.
  expect(await answers.pop()).toBeUndefined();
  // Each row has the button to press and the titles left afterwards. Closing `Disk` uncovers
  // `Line`, closing that uncovers the first question, and two answers empty the screen. `Leave?`
  // never appears.
  for (const [button, next] of [
    ['Close', ['Line']],
    ['Close', ['Correct?']],
    ['Yes', ['Correct?']],
    ['Yes', []],
  ] as const) {
    await page.getByRole('button', { name: button }).last().click();
    await expect.poll(getTitles).toEqual(next);
  }
  expect(await Promise.all(answers)).toEqual(['yes', 'yes']);
});

test('an alert keeps the focus, shows two buttons, and gives the focus back', async () => {
  const save = vi.fn();
  const ask = () =>
    Alert.show(
      'Leave?',
      'There are changes.',
      [{ text: 'Discard' }, { text: 'Save', onPress: save }, { text: 'Third' }],
      false,
    );
  show(<Button onPress={ask}>Back</Button>);
  await expect.element(page.getByText('Back')).toBeVisible();
  // Opening by keyboard gives `Back` the focus first, which the last check expects to return.
  await userEvent.tab();
  await userEvent.keyboard('{Enter}');
  await expect.element(dialog).toBeVisible();
  await expect.element(page.getByText('Third')).not.toBeInTheDocument();

  // Escape must not close this alert: the keys after it still have to reach `Save`, or the handler
  // would not be called.
  await userEvent.keyboard('{Escape}{Tab}{Tab}{Enter}');
  expect(save).toHaveBeenCalledOnce();
  await expect.element(dialog).not.toBeInTheDocument();
  expect(document.activeElement?.textContent).toBe('Back');
});

test('an alert that opens from another stays, and neither is wider than the screen', async () => {
  // Runs inside the first alert's button handler, so the second opens while the first is being
  // closed and must not vanish with it.
  const next = () => Alert.show('Deleted', 'The pictures are gone.');
  show(
    <Button onPress={() => Alert.show('Delete?', 'There are pictures.', [{ text: 'Yes', onPress: next }])}>
      Delete
    </Button>,
  );
  await page.getByText('Delete').click();
  await expect.element(dialog).toBeVisible();
  // Equal only if nothing sticks out sideways.
  expect(document.documentElement.scrollWidth).toBe(innerWidth);
  await page.getByText('Yes').click();
  await expect.element(page.getByText('Deleted')).toBeVisible();
  await userEvent.keyboard('{Escape}');
  await expect.element(dialog).not.toBeInTheDocument();
});

test('a toast has three seconds, and what is reported during an error follows it', async () => {
  show(<Text>Screen</Text>);
  await expect.element(page.getByText('Screen')).toBeVisible();
  // Set after the screen is up and limited to these two functions, so that dates and animation
  // frames run on.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const shown = () =>
    page
      .getByRole('alert')
      .elements()
      .map(element => element.textContent);
  Toast.success({ title: 'First' });
  await expect.poll(shown).toEqual([expect.stringContaining('First')]);
  vi.advanceTimersByTime(2000);
  Toast.error({ title: 'Second' });
  await expect.poll(shown).toEqual([expect.stringContaining('Second')]);
  // An error that is already showing doesn't queue behind itself: `Third` comes directly after it.
  Toast.error({ title: 'Second' });
  Toast.success({ title: 'Third' });
  vi.advanceTimersByTime(2900);
  // The second try fails, too.
  flushSync(() => Toast.error({ title: 'Second' }));
  // The repeated error starts the three seconds again. 5800 ms after the first check of `Second`
  // it is still there, and the next 100 ms complete its new 3000. `flushSync` makes React render
  // the repeat before the clock moves on.
  vi.advanceTimersByTime(2900);
  await expect.poll(shown).toEqual([expect.stringContaining('Second')]);
  vi.advanceTimersByTime(100);
  await expect.poll(shown).toEqual([expect.stringContaining('Third')]);
  // After this nothing is left: `First`, which was cut off after two seconds, doesn't return.
  vi.advanceTimersByTime(3000);
  await expect.poll(shown).toHaveLength(0);
});

test('a pop-over opens at its anchor, in a layer that begins anywhere', async () => {
  show(<Screen />);
  await page.getByText('Toggle').click();
  const more = page.getByRole('button', { name: 'More' });
  await more.click();
  const options = page.getByText('Options');
  await expect.element(options).toBeVisible();
  const box = options.element().parentElement;
  // The place is read only once the box is fully opaque.
  await expect.poll(() => getComputedStyle(box as Element).opacity).toBe('1');
  const anchor = more.element().getBoundingClientRect();
  expect(box?.getBoundingClientRect().left).toBe(anchor.left);
  // A third of the anchor's height above its top: 10 for an anchor 30 high. Precision 0 allows a
  // difference below half a pixel.
  expect(box?.getBoundingClientRect().top).toBeCloseTo(anchor.top - anchor.height / 3, 0);

  await userEvent.keyboard('{Escape}');
  await expect.element(dialog).not.toBeInTheDocument();
});

test('a description shows plain text as it is, and of markup only what is harmless', async () => {
  // Holds `<` and `&`, which must not be read as markup, and is long enough to be shortened. It
  // ends in a space, hence the `trim` below.
  const plain = `Pressure p < 3 bar & rising. ${'Call first. '.repeat(20)}`;
  show(
    <>
      <Description>{plain}</Description>
      <Description html>
        {'<b>Bold</b><img src="data:image/png;base64," onerror="alert(1)"><style>*{display:none}</style>'}
      </Description>
    </>,
  );
  await expect.element(page.getByText('p < 3 bar & rising')).toBeVisible();
  // Markup that came later would push down what stands below it.
  const bold = page.getByText('Bold');
  // `query` doesn't wait, so the markup has to be there already.
  expect(bold.query()).toBeTruthy();
  await page.getByText('Show more').click();
  await expect.element(dialog).toHaveTextContent(plain.trim());

  const markup = bold.element().parentElement;
  // The event handler and the whole style element are gone, while the bold text and the image
  // stay.
  expect(markup?.innerHTML).toBe('<b>Bold</b><img src="data:image/png;base64,">');
});

const word = (text: string) =>
  `<head><style>p { margin: 0 }</style></head><!--[if gte mso 9]><xml></xml><![endif]-->
  <p class=MsoNormal style='margin-bottom:0cm;line-height:normal'><span lang=EN-GB>${text}</span></p>\r\n`;
/**
 * With 170 letters each row needs just ten more to reach the limit of 180.
 */
const letters = 'x'.repeat(170);

// A space and nine digits make exactly 180, which fits without dots. `&#8364;` counts as one: 170
// + 1 + 8 + 1 = 180. The emoji takes five UTF-16 units, so after 178 letters it would end at 183
// and is dropped whole.
test.each([
  ['its letters, but not its tags', true, word(`${letters} <5 bar 90`), `${letters} <5 bar 90`],
  ['all of its 180 letters', true, word(`\n${letters} 123456789`), `${letters} 123456789`],
  ['180 letters', true, word(`${letters} 123456789 <b>0</b>`), `${letters} 123456789...`],
  ['entities as one letter', true, word(`${letters} 12345678&#8364;0`), `${letters} 12345678€...`],
  ['no half emoji', true, word(`${letters} 1234567👩‍🔧 0`), `${letters} 1234567...`],
  ['no half emoji of a plain text', false, `${letters} 1234567👩‍🔧 0`, `${letters} 1234567...`],
])('the beginning of a long description has %s', async (_, html, text, shown) => {
  show(<Description html={html}>{text}</Description>);
  await expect.element(page.getByText(shown, { exact: true })).toBeVisible();
  expect(page.getByText('Show more').elements()).toHaveLength(shown.endsWith('...') ? 1 : 0);
});

test('the beginning of a long description stays where it is, and a finger on it moves the screen', async () => {
  show(<Description html>{`<table><tr>${'<td>Responsibilities</td>'.repeat(9)}</tr></table>`}</Description>);
  await expect.element(page.getByText('Show more')).toBeVisible();
  // Looks at the markup and everything in it, since a single part that scrolls by itself would
  // catch the finger.
  const overflows = Array.from(document.querySelectorAll('.markup, .markup *'), part => {
    const { overflowX, overflowY } = getComputedStyle(part);
    return [overflowX, overflowY];
  });
  expect(overflows.flat()).not.toContain('auto');
});

test('a long description can be read to its end, and shortened again, after the phone was turned', async () => {
  // Registered first, so that the upright size comes back for later tests even if this one fails.
  onTestFinished(() => page.viewport(390, 844));
  show(<Description html>{`${'<p>Close the valve.</p>'.repeat(60)}<p>End</p>`}</Description>);
  await page.getByText('Show more').click();
  // Turned while the text is open, so its height must follow the new window for the end to be
  // reachable.
  await page.viewport(844, 390);
  await userEvent.wheel(dialog.getByText('valve').first(), { delta: { y: 5000 } });
  await expect.element(dialog.getByText('End')).toBeInViewport({ ratio: 0.9 });

  // Exact, because each paragraph also begins with `Close`.
  await page.getByText('Close', { exact: true }).click();
  await page.getByText('Show more').click();
  await page.viewport(390, 844);
  await page.getByText('Show less').click();
  await expect.element(page.getByText('Show more')).toBeInTheDocument();
});
