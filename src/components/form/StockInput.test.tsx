/*
 * Renders three stock inputs side by side in a browser and checks what they show and report: one
 * to type in, one with batches and one that is disabled.
 */
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { show } from '~tests/show';
import { StockInput } from './StockInput';

test('a quantity is typed against the stock, unless batches make it up', async () => {
  const change = vi.fn();
  const remove = vi.fn();
  show(
    <>
      <StockInput
        label="Grease"
        threshold={12.9}
        onChange={change}
        actionText="delete"
        onActionPress={remove}
      />
      <StockInput label="Seals" value={3} batches={['A']} />
      <StockInput label="Filter" value={0} disabled onActionPress={remove} />
    </>,
  );
  await userEvent.type(page.getByLabelText('Grease'), '1,');
  // No `value` comes back from the mock, so the field doesn't keep the '1', and the comma is
  // reported alone.
  expect(change.mock.calls).toEqual([['1'], [',']]);
  // The threshold 12.9 is cut to 12, not rounded to 13.
  await expect.element(page.getByText('/ 12', { exact: true })).toBeVisible();
  await expect.element(page.getByLabelText('Seals')).toHaveValue('3');
  await expect.element(page.getByLabelText('Seals')).toHaveAttribute('readonly');
  // A zero is shown as an empty field here.
  await expect.element(page.getByLabelText('Filter')).toHaveValue('');

  await page.getByRole('button', { name: /Delete|Remove/ }).click();
  expect(remove).toHaveBeenCalledOnce();
});
