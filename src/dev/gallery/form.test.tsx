/*
 * Fills in one large form with the keyboard alone and compares the JSON it shows after saving with
 * the expected values. The store is created while the module loads, before the form is rendered.
 * The helpers find an element by its label or text and reach it with Tab, so each step starts
 * where the one before left the focus. The test first submits the empty form to see the messages,
 * then fills it in, saves, and at last resets it.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import * as models from '~/app/models';
import { createStore } from '~/core/store';
import { ScrollView } from '~/kit';
import { show } from '~tests/show';
import WholeForm from './sections/WholeForm';

// Dates are written in the user's format.
createStore(models);

/** A time stamp within a minute, since the clock runs on while the test types. */
const around = (year: number, month: number, day: number, hour: number, minute = 0) =>
  expect.closeTo(new Date(year, month, day, hour, minute).getTime(), -5);

/**
 * An empty or absent aria-label falls back to the text content, so a name can include the value on
 * show, as in "Began 00:00".
 */
const getFocused = () => {
  const element = document.activeElement;
  return element?.getAttribute('aria-label') || element?.textContent;
};

/** Presses Tab until the element with that name has the focus, then types. */
async function type(name: string, keys: string) {
  // The focus is compared before Tab is pressed, so an element that already has it gets the keys
  // at once. After 41 presses without a match the loop throws instead of running on for ever.
  for (let steps = 0; getFocused() !== name; steps++) {
    if (steps > 40) throw new Error(`The Tab key doesn't reach ${name}.`);
    await userEvent.tab();
  }
  await userEvent.keyboard(keys);
}

test('a form with every input is checked, filled in, sent and reset by keyboard alone', async () => {
  // Months count from zero, so this is 11 March 2026, 14:05, and the expected dates below are
  // reckoned from it. Only Date is faked: waiting for elements needs real timers.
  vi.useFakeTimers({ now: new Date(2026, 2, 11, 14, 5), toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  show(
    <ScrollView>
      <WholeForm />
    </ScrollView>,
  );
  await expect.element(page.getByLabelText('Title')).toBeVisible();

  await type('Save', '{Enter}');
  const required = ['Title', 'Duration', 'Part', 'Damage', 'Found', 'Confirmed', 'Serial number', 'Repaired'];
  for (const name of [...required, 'Result'])
    await expect.element(page.getByText(`${name} is required`)).toBeVisible();
  // A failed submit moves the focus to the first input with an error, and the next step starts
  // from there.
  expect(getFocused()).toBe('Title');

  await type('Title', 'Pump leaks');
  await type('Duration', '45');
  // The comma is read as the decimal sign and spare zeros go: "02,50" is saved as the string
  // "2.5", while Duration becomes the number 45.
  await type('Pressure', '02,50');
  // Both the comma and Enter end a tag, so this gives two.
  await type('Tags', 'leak,oil{Enter}');
  await type('Part Search...', '{Enter}VAL{Tab}{Enter}');
  // The blanks between the braces are key presses too: each one picks an entry, the first before
  // and the second after the step down.
  await type('Tools', '{Enter} {ArrowDown} {Escape}');
  await type('Damage Select a value ...', '{Enter}{Enter}{ArrowDown}{ArrowDown}{Enter}');
  await type('Found', '{Enter}');
  await expect.element(page.getByLabelText('Wednesday, 11 March 2026')).toBeVisible();
  // The day saved is the 17th, which is 11 - 1 + 7, so just one of the two ArrowDown presses moves
  // a week on. The time stays 14:05.
  await userEvent.keyboard('{ArrowDown}{ArrowLeft}{ArrowDown}{Enter}{Escape}');
  await type('Began 00:00', '{Enter}{ArrowDown}{ArrowDown}{Enter}{Escape}');
  await type('Faulty', ' ');
  await type('Confirmed', ' ');
  await type('Note', 'Seal worn');
  // The input adds the dash and drops the surplus x: "ab-1234" is saved.
  await type('Serial number', 'ab1234x');
  await type('Cause', '{Enter}{ArrowDown}{Enter}');
  await type('Repaired', '{Enter}{ArrowDown}{ArrowRight}{Enter}');
  await type('Done', '{Enter}');
  await type('Took 00:00', '{Enter}');
  await type('Hours', '{ArrowUp}{ArrowUp}');
  // One step down from 0 minutes goes round to 59 and leaves the hours alone: 2 * 60 + 59 = 179.
  await type('Minutes', '{ArrowDown}');
  await type('Done', '{Enter}');
  await type('Tested', ' ');
  await type('Replaced', ' ');
  await type('Meter', 'M1');
  await type('Reading', '1,5');
  await type('Remark', 'Done');
  await type('Save', '{Enter}');
  const saved = page.getByTestId('saved');
  await expect.element(saved).toBeVisible();
  // The page shows the report as JSON, so dates arrive as numbers, or as a string of UTC midnight
  // for Repaired.
  expect(JSON.parse(saved.element().textContent ?? '')).toEqual({
    Title: 'Pump leaks',
    Duration: 45,
    Pressure: '2.5',
    Tags: ['leak', 'oil'],
    Part: 'Valve',
    Tools: ['Pliers', 'Ladder'],
    Damage: { key: 'Water', group: 'Leaks' },
    Found: around(2026, 2, 17, 14, 5),
    Began: around(2026, 2, 11, 2),
    State: 'Faulty',
    Confirmed: true,
    Note: 'Seal worn',
    SerialNumber: 'ab-1234',
    Cause: 'Dirt',
    Repaired: String(Date.UTC(2026, 2, 12)),
    Took: 179,
    Checks: ['Tested'],
    Result: 'Replaced',
    Readings: ['M1', '1.5'],
    Remark: 'Done',
  });

  await type('Reset', '{Enter}');
  await expect.element(page.getByLabelText('Title')).toHaveValue('');
  await expect.element(page.getByLabelText('Part')).toHaveTextContent('Search...');
  await expect.element(page.getByRole('radio', { name: 'In order' })).toBeChecked();
  await expect.element(page.getByLabelText('Meter')).toHaveValue('');
});
