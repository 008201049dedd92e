import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { show } from '~tests/show';
import { Picker } from './Picker';

const items = (count: number) =>
  Array.from({ length: count }, (_, row) => ({ label: `Type ${row}`, value: row }));

test.each([
  [7, ['0', '1'], ['1', '0']],
  [3, ['0', '0'], ['0', '0']],
])('a list of %s rows shows whether there is more above and below', async (count, atStart, atEnd) => {
  show(<Picker label="Type" data={items(count)} />);
  await page.getByRole('combobox').click();
  const list = page.getByRole('listbox');
  await expect.element(list).toBeVisible();
  const getArrows = () =>
    ['::before', '::after'].map(arrow => getComputedStyle(list.element(), arrow).opacity);
  await expect.poll(getArrows).toEqual(atStart);
  list.element().scrollTop = 1000;
  await expect.poll(getArrows).toEqual(atEnd);
});
