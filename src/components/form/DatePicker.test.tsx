/*
 * Runs the date field in a browser and checks which time stamp it reports when a day or a time is
 * chosen. The cases cover where the time of a new day comes from, days on which the clocks change,
 * the return to a form's first value, and dates before 1970. Most expectations read the last call
 * of a mock or the accessible name of the combobox, which contains the label and the shown date.
 */
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { dateTime } from '~/core/dateTime';
import { startApp } from '~tests/app';
import { show } from '~tests/show';
import { useForm } from '.';
import { DatePicker } from './DatePicker';
import { Form } from './Form';

// Gives the real clock back even if the test that replaced it has failed, so later tests don't run
// at a frozen date.
afterEach(() => vi.useRealTimers());

test('another day keeps the time of a field that shows it, and otherwise gets the present one', async () => {
  const app = await startApp();
  // Only `Date` is replaced. Timers go on, as waiting for elements depends on them. Months count
  // from 0, so this is 6 May, 16:30.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 4, 6, 16, 30) });
  const change = vi.fn();
  const field = { value: new Date(2026, 4, 4, 8).getTime(), onChange: change };
  show(
    <>
      <DatePicker label="Start" showTime {...field} />
      <DatePicker label="Day" {...field} />
      <DatePicker label="End" showTime onChange={change} />
    </>,
  );
  // "Start" shows its 08:00 and keeps it. "Day" holds 08:00 as well but doesn't show it, and "End"
  // holds nothing, so both get 16:30. The three share one mock, so each result is checked before
  // the next field is opened.
  for (const [name, time] of [
    ['Start', '08:00'],
    ['Day', '16:30'],
    ['End', '16:30'],
  ]) {
    await page.getByRole('combobox', { name }).click();
    await page.getByRole('button', { name: /12 May/ }).click();
    expect(dateTime(change.mock.lastCall?.[0]).format('DD HH:mm')).toBe(`12 ${time}`);
    await page.getByRole('dialog').click({ position: { x: 1, y: 1 } });
  }
  await app.stop();
});

// The expected stamps are those of a zone one hour ahead of UTC in winter and two in summer. In
// October 02:50 comes twice; 01:50Z is the second, so minute 40 must give 01:40Z and not 00:40Z.
// In March 02:00 is left out, so hour 02 becomes 03:00, which is 01:00Z.
test.each([
  ['has twice', '2026-10-25T01:50Z', 'Minutes', '40', '2026-10-25T01:40Z'],
  ['doesn’t have', '2026-03-29T12:00Z', 'Hours', '02', '2026-03-29T01:00Z'],
])('a chosen time that the day %s is one of that day', async (_, held, list, name, chosen) => {
  const app = await startApp();
  onTestFinished(() => app.stop());
  const change = vi.fn();
  show(<DatePicker label="Start" showTime value={Date.parse(held)} onChange={change} />);
  await page.getByRole('combobox', { name: 'Start' }).click();
  await page.getByRole('dialog').getByRole('combobox').click();
  await page.getByRole('listbox', { name: list }).getByRole('option', { name }).click();
  expect(change.mock.lastCall).toEqual([Date.parse(chosen)]);
});

/**
 * The label tells whether the form counts as edited, so a test can read that from the name of the
 * combobox.
 */
function Day({ showTime }: { showTime: boolean }) {
  // The seconds and milliseconds matter: a pressed day doesn't bring the 400 ms back, so the form
  // is only unedited again if the field returns the very first value.
  const day = new Date(2026, 4, 4, 8, 20, 30, 400).getTime();
  const { control, formState } = useForm({ defaultValues: { day } });
  return (
    <Form control={control} name="day">
      <DatePicker showTime={showTime} label={formState.isDirty ? 'Changed' : 'As it was'} />
    </Form>
  );
}

test.each([false, true])(
  'a form is as it was once its first day is chosen again (with a time: %s)',
  async showTime => {
    const app = await startApp();
    onTestFinished(() => app.stop());
    show(<Day showTime={showTime} />);
    await page.getByRole('combobox', { name: 'As it was' }).click();
    // A name matches as a part, too. "4 May" alone would also find 14 and 24 May, hence the
    // weekday.
    for (const [day, label] of [
      ['12 May', 'Changed'],
      ['Monday, 4 May', 'As it was'],
    ] as const) {
      await page.getByRole('button', { name: day }).click();
      await expect.element(page.getByRole('combobox', { name: label })).toBeInTheDocument();
    }
  },
);

test('a date before 1970 is shown, also with its time, and only 0 is none', async () => {
  const app = await startApp();
  onTestFinished(() => app.stop());
  show(
    <>
      <DatePicker label="Commissioned" showTime value={new Date(1965, 4, 3, 8, 15).getTime()} />
      <DatePicker label="Repaired" value={0} />
    </>,
  );
  // The exact name proves that no date follows the label: 0 counts as no value, while the negative
  // stamp of 1965 is shown.
  await expect.element(page.getByRole('combobox', { name: 'Repaired', exact: true })).toBeVisible();
  await page.getByRole('combobox', { name: 'Commissioned 03/05/1965 - 08:15' }).click();
  const dialog = page.getByRole('dialog');
  const day = dialog.getByRole('button', { name: 'Monday, 3 May 1965' });
  await expect.element(day).toHaveAttribute('aria-pressed', 'true');
  await expect.element(dialog.getByRole('combobox')).toHaveTextContent('08:15');
});
