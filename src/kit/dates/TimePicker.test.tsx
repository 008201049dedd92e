/*
 * Runs the picker in a real browser, with the committed value printed beside it in an `output`,
 * whose role is "status". This way the tests can tell what the wheels show from what was really
 * handed to `onChange`.
 */
import { useState } from 'react';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { TimePicker } from '~/kit';
import { show } from '~tests/show';

function Duration({ of }: { of: number }) {
  const [value, setValue] = useState(of);
  return (
    <>
      <TimePicker label="Break" type="duration" value={value} onChange={setValue} />
      <output>{value}</output>
    </>
  );
}

const open = () => page.getByRole('combobox').click();
const hours = page.getByRole('spinbutton', { name: 'Hours' });
const minutes = page.getByRole('spinbutton', { name: 'Minutes' });

test('wheels turn on without an end, and only "Done" keeps what they show', async () => {
  show(<Duration of={630} />);
  await open();
  await expect.element(hours).toHaveAttribute('aria-valuetext', '10');
  // Far enough to pass the end of its list several times.
  for (let turn = 1; turn <= 12; turn++) {
    // Waits for the list to move before it reads the value. The first turn leads from 30 to 55,
    // the second to 80 % 60 = 20, and all twelve, 300 minutes, back to 30.
    const before = minutes.element().scrollTop;
    minutes.element().scrollBy({ top: 35 * 25, behavior: 'instant' });
    await expect.poll(() => minutes.element().scrollTop).not.toBe(before);
    await expect.element(minutes).toHaveAttribute('aria-valuenow', String((30 + 25 * turn) % 60));
  }
  // `nth` counts from zero, so this is the fourth "12". The hours are drawn first, so their copies
  // come before those of the minutes.
  await page.getByText('12', { exact: true }).nth(3).click();
  await expect.element(hours).toHaveAttribute('aria-valuenow', '12');
  await page.getByRole('button', { name: 'Cancel' }).click();
  await expect.element(page.getByRole('status')).toHaveTextContent('630');

  await open();
  await hours.element().focus();
  // Starts at 10 again, as the cancelled 12 is gone. Two steps up give 12 * 60 + 30 = 750.
  await userEvent.keyboard('{ArrowUp}{ArrowUp}');
  await page.getByRole('button', { name: 'Done' }).click();
  await expect.element(page.getByRole('status')).toHaveTextContent('750');
});

test('more than a day stays what it is when nothing is turned', async () => {
  show(<Duration of={1500} />);
  await open();
  // 1500 minutes are 25 hours, which the wheel shows as 25 % 24 = 1.
  await expect.element(hours).toHaveAttribute('aria-valuetext', '1');
  await page.getByRole('button', { name: 'Done' }).click();
  await expect.element(page.getByRole('status')).toHaveTextContent('1500');
});
