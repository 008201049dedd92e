import { useState } from 'react';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { TextInput } from '~/kit';
import { show } from '~tests/show';

function Code() {
  const [value, setValue] = useState('');
  return <TextInput label="Code" pattern={/^\d+$/} value={value} onChange={setValue} />;
}

test('a pattern holds against every key, and only the clear button empties the field', async () => {
  show(<Code />);
  const field = page.getByLabelText('Code', { exact: true });
  await userEvent.type(field, '12a');
  await expect.element(field).toHaveValue('12');
  await userEvent.keyboard('{Backspace}{Backspace}');
  await expect.element(field).toHaveValue('1');
  await page.getByRole('button', { name: 'Clear Code' }).click();
  await expect.element(field).toHaveValue('');
  await expect.element(field).toHaveFocus();
  await expect.element(page.getByRole('button')).not.toBeInTheDocument();
});
