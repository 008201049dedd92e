import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { ScrollView } from '~/kit';
import { show } from '~tests/show';
import WholeForm from './sections/WholeForm';

const getFocused = () => {
  const element = document.activeElement;
  return element?.getAttribute('aria-label') || element?.textContent;
};

/** Presses Tab until the element with that name has the focus, then types. */
async function type(name: string, keys: string) {
  for (let steps = 0; getFocused() !== name; steps++) {
    if (steps > 40) throw new Error(`The Tab key doesn't reach ${name}.`);
    await userEvent.tab();
  }
  await userEvent.keyboard(keys);
}

test('a form with every input is checked, filled in, sent and reset by keyboard alone', async () => {
  show(
    <ScrollView>
      <WholeForm />
    </ScrollView>,
  );
  await expect.element(page.getByLabelText('Title')).toBeVisible();

  await type('Save', '{Enter}');
  for (const name of ['Title', 'Duration', 'Part', 'Damage', 'Serial number', 'Result'])
    await expect.element(page.getByText(`${name} is required`)).toBeVisible();
  expect(getFocused()).toBe('Title');

  await type('Title', 'Pump leaks');
  await type('Duration', '45');
  await type('Pressure', '02,50');
  await type('Tags', 'leak,oil{Enter}');
  await type('Part Search...', '{Enter}VAL{Tab}{Enter}');
  await type('Tools', '{Enter} {ArrowDown} {Escape}');
  await type('Damage Select a value ...', '{Enter}{Enter}{ArrowDown}{ArrowDown}{Enter}');
  await type('Faulty', ' ');
  await type('Confirmed', ' ');
  await type('Note', 'Seal worn');
  await type('Serial number', 'ab1234x');
  await type('Cause', '{Enter}{ArrowDown}{Enter}');
  await type('Tested', ' ');
  await type('Replaced', ' ');
  await type('Meter', 'M1');
  await type('Reading', '1,5x');
  await type('Remark', 'Done');
  await type('Save', '{Enter}');
  const saved = page.getByTestId('saved');
  await expect.element(saved).toBeVisible();
  expect(JSON.parse(saved.element().textContent ?? '')).toEqual({
    Title: 'Pump leaks',
    Duration: 45,
    Pressure: '2.5',
    Tags: ['leak', 'oil'],
    Part: 'Valve',
    Tools: ['Pliers', 'Ladder'],
    Damage: { key: 'Water', group: 'Leaks' },
    State: 'Faulty',
    Confirmed: true,
    Note: 'Seal worn',
    SerialNumber: 'ab-1234',
    Cause: 'Dirt',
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
