/*
 * Types into real browser fields and compares the text they show with the value their parent
 * keeps. Both helper components hold that value in state and pass it back. `Temperature` also
 * prints it in an `output`, which has the role status, so one test can check both sides.
 */
import { useState } from 'react';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { TextInput } from '~/kit';
import { show } from '~tests/show';

function Code() {
  const [value, setValue] = useState('');
  return <TextInput label="Code" pattern={/^\d+$/} value={value} onChange={setValue} />;
}

function Temperature() {
  const [value, setValue] = useState('');
  return (
    <>
      <TextInput label="Temperature" type="number" value={value} onChange={setValue} />
      <output>{value}</output>
    </>
  );
}

test.each([
  ['-5', '-5'],
  ['-,5', '-0.5'],
  ['1 200,50', '1200.50'],
  ['5{Backspace}-7', '-7'],
  ['about 12', 'about 12'],
])('the keys %s in a field for numbers give %j', async (keys, value) => {
  show(<Temperature />);
  const field = page.getByLabelText('Temperature', { exact: true });
  await field.click();
  // Tab takes the focus away, so the checks see the text after `NumberField` has run `leave` on
  // blur.
  await userEvent.keyboard(`${keys}{Tab}`);
  await expect.element(page.getByRole('status')).toHaveTextContent(value);
  await expect.element(field).toHaveValue(value);
  await expect.element(field).toHaveAttribute('aria-invalid', String(value.includes('about')));
});

test('a pattern holds against every key, and only the clear button empties the field', async () => {
  show(<Code />);
  const field = page.getByLabelText('Code', { exact: true });
  await userEvent.type(field, '12a');
  await expect.element(field).toHaveValue('12');
  // Two presses turn "12" into "1", not into nothing: an empty text doesn't match the pattern, so
  // the second press is refused.
  await userEvent.keyboard('{Backspace}{Backspace}');
  await expect.element(field).toHaveValue('1');
  await page.getByRole('button', { name: 'Clear Code' }).click();
  await expect.element(field).toHaveValue('');
  await expect.element(field).toHaveFocus();
  await expect.element(page.getByRole('button')).not.toBeInTheDocument();
});
