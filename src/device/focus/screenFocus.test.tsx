/*
 * Opens details beside a long list, leaves them in several ways and checks that the focus returns
 * to the card. The card lies at the top of the list, so a position of 0 means that it was scrolled
 * into sight, and 1000 that the list stayed put. Each row of the table brings a way to leave and
 * the position expected after it.
 */
import { useRef, useState } from 'react';
import { expect, onTestFinished, test } from 'vitest';
import { cdp, page, userEvent } from 'vitest/browser';
import { show } from '~tests/show';
import { toWindow } from '~tests/toWindow';
import { watchBackButton } from '../backButton';
import { useScreenFocus } from './screenFocus';

function Details({ onBack }: { onBack: () => void }) {
  const ref = useRef<HTMLDivElement>(null);
  useScreenFocus(ref, { isShown: true, isBeside: true });
  return (
    <div ref={ref} tabIndex={-1}>
      <button type="button" aria-label="Back" onClick={onBack} />
      <textarea />
    </div>
  );
}

/**
 * Set whenever `Orders` is drawn, so that code outside React can close the details.
 */
let goBack = () => {};

/** Presses as Chromium does for a screen reader: a button of the mouse is still held during the click. */
async function pressByScreenReader(element: Element) {
  const { left, top, width, height } = element.getBoundingClientRect();
  const place = toWindow(left + width / 2, top + height / 2);
  // `buttons` is the sum of the buttons still held: 1 for the left one, 2 for the right one, 0 for
  // none.
  const send = (type: 'mousePressed' | 'mouseReleased', button: 'left' | 'right', buttons: number) =>
    cdp().send('Input.dispatchMouseEvent', { type, ...place, button, buttons, clickCount: 1 });
  await send('mousePressed', 'left', 1);
  await send('mouseReleased', 'left', 2);
  // Otherwise a button would stay held for the next tests.
  await send('mouseReleased', 'right', 0);
}

/** A long list with the details of an order beside it. */
function Orders() {
  const [isOpen, setOpen] = useState(false);
  goBack = () => setOpen(false);
  return (
    <>
      <main style={{ height: 200, overflow: 'auto' }}>
        <button type="button" aria-label="Order" onClick={() => setOpen(true)} />
        <div style={{ height: 3000 }} />
      </main>
      {isOpen && <Details onBack={goBack} />}
    </>
  );
}

test.each([
  ['shows the card again after a key', () => userEvent.keyboard('{Enter}'), 0],
  [
    'shows the card again after a screen reader',
    () => pressByScreenReader(page.getByRole('button', { name: 'Back' }).element()),
    0,
  ],
  [
    'leaves the list where it is after a finger',
    () => page.getByRole('button', { name: 'Back' }).click(),
    1000,
  ],
  ["leaves the list where it is after a finger and the device's back button", () => history.back(), 1000],
  [
    'leaves the list where it is after a text, which can come from a keyboard on the screen',
    async () => {
      await page.getByRole('textbox').click();
      // These are key presses, Enter included, yet they must not count as leaving by key.
      await userEvent.keyboard('Two{Enter}lines');
      history.back();
    },
    1000,
  ],
])('the way back %s', async (_, leave, top) => {
  // The arrow function looks up `goBack` when the press comes. Passed directly, it would stay the
  // function set before this drawing.
  onTestFinished(watchBackButton(() => goBack()));
  show(<Orders />);
  const card = page.getByRole('button', { name: 'Order' });
  await card.click();
  const back = page.getByRole('button', { name: 'Back' });
  await expect.element(back).toBeVisible();
  // Enter acts on the focused element, and after a click on the card the focus doesn't move into
  // the details by itself.
  (back.element() as HTMLElement).focus();
  const list = page.getByRole('main').element();
  // Puts the card out of sight, so that focusing it with and without scrolling gives different
  // positions.
  list.scrollTop = 1000;
  await leave();
  await expect.element(card).toHaveFocus();
  expect(list.scrollTop).toBe(top);
});
