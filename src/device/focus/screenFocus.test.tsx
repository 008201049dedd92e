import { useRef, useState } from 'react';
import { expect, onTestFinished, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { show } from '~tests/show';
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

let goBack = () => {};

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
    'leaves the list where it is after a finger',
    () => page.getByRole('button', { name: 'Back' }).click(),
    1000,
  ],
  ["leaves the list where it is after a finger and the device's back button", () => history.back(), 1000],
  [
    'leaves the list where it is after a text, which can come from a keyboard on the screen',
    async () => {
      await page.getByRole('textbox').click();
      await userEvent.keyboard('Two{Enter}lines');
      history.back();
    },
    1000,
  ],
])('the way back %s', async (_, leave, top) => {
  onTestFinished(watchBackButton(() => goBack()));
  show(<Orders />);
  const card = page.getByRole('button', { name: 'Order' });
  await card.click();
  const back = page.getByRole('button', { name: 'Back' });
  await expect.element(back).toBeVisible();
  (back.element() as HTMLElement).focus();
  const list = page.getByRole('main').element();
  list.scrollTop = 1000;
  await leave();
  await expect.element(card).toHaveFocus();
  expect(list.scrollTop).toBe(top);
});
