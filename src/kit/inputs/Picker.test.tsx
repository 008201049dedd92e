/*
 * Opens a picker in a browser and measures its rows, to check that a list with more rows than fit
 * hints at them. At such an end a text must lie near the edge, while the chosen row keeps clear of
 * it.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { show } from '~tests/show';
import { Picker } from './Picker';

const rowsOf = (count: number) =>
  Array.from({ length: count }, (_, row) => ({ label: `Type ${row}`, value: `${row}` }));

// The ends are those beyond which more rows lie: both for row 3 of 7, only the top for row 6, the
// last.
test.each<[count: number, chosen: string, ...ends: ('top' | 'bottom')[]]>([
  [5, '0', 'bottom'],
  [7, '3', 'top', 'bottom'],
  [7, '6', 'top'],
])('a list of %s rows that opens at row %s shows a text where it fades', async (count, chosen, ...ends) => {
  show(<Picker label="Type" data={rowsOf(count)} value={chosen} />);
  await page.getByRole('combobox').click();
  const row = page.getByRole('option', { selected: true });
  // The focus shows that the list is open and has reached the chosen row, so the measuring can
  // begin.
  await expect.element(row).toHaveFocus();
  const box = page.getByRole('listbox').element().getBoundingClientRect();
  const texts = page.getByText(/^Type \d$/).elements();
  for (const end of ends) {
    // A negative distance means that the middle of the text lies outside the box at this end.
    const distances = texts.map(text => {
      const { top, bottom } = text.getBoundingClientRect();
      const middle = (top + bottom) / 2;
      return end === 'top' ? middle - box.top : box.bottom - middle;
    });
    // Further inside, a text is hardly fainter than the others.
    expect(Math.min(...distances.filter(distance => distance > 0))).toBeLessThanOrEqual(24);
    // 48 is the least height of a row, so there is room for a whole one between the chosen row and
    // the edge.
    expect(Math.abs(row.element().getBoundingClientRect()[end] - box[end])).toBeGreaterThanOrEqual(48);
  }
});
