/*
 * Drives the `Filter` bar together with `useFilters` through a small screen, as a user would. The
 * screen stores the search and the number of filters and passes them back in, while sort and stage
 * changes only go to a mock. An `output` element shows what the hook knows, so that the test can
 * compare it with the bar.
 */
import { useState } from 'react';
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { Button, Filter, useFilters } from '~/kit';
import { show } from '~tests/show';

const sorts = [
  { label: 'Priority', value: 'PriorityId' },
  { label: 'Status', value: 'Status' },
];

/** Stores the search and the filters, but not the sort. */
function Screen({ report }: { report: (field: string, value: unknown) => void }) {
  const [search, setSearch] = useState('');
  const [filters, setFilters] = useState(0);
  // The sort isn't passed in, so the one in the output comes from the hook itself.
  const { control, ...known } = useFilters({
    search,
    filters,
    onSearch: setSearch,
    onSort: value => report('sort', value),
    changeStage: value => report('stage', value),
  });
  return (
    <>
      <Filter
        control={control}
        data={sorts}
        prefix="Sort by:"
        placeholder="Search"
        onFilterPress={() => setFilters(11)}
      />
      <Button onPress={() => setSearch('4711')}>Scan</Button>
      <output>{[known.search, known.sort, known.isDirty].join(' ')}</output>
    </>
  );
}

test('the bar reports what the user changes and follows the screen', async () => {
  const report = vi.fn();
  show(<Screen report={report} />);
  const field = page.getByPlaceholder('Search');
  await userEvent.type(field, 'pump');
  // The sort is still empty here, and the extra space that `join` leaves for it is collapsed by
  // the matcher. A search alone doesn't make the hook dirty.
  await expect.element(page.getByRole('status')).toHaveTextContent('pump false');
  await expect.element(field).toHaveValue('pump');
  // Changes the search from outside the bar, and the field must replace what was typed.
  await page.getByRole('button', { name: 'Scan' }).click();
  await expect.element(field).toHaveValue('4711');
  await expect.element(page.getByRole('status')).toHaveTextContent('4711 false');

  await page.getByRole('button', { name: 'Sort by:' }).click();
  await page.getByRole('combobox').click();
  await userEvent.keyboard('{ArrowDown}{Enter}{Escape}');
  await page.getByRole('button', { name: 'Close' }).click();
  await page.getByRole('button', { name: 'Filter' }).click();
  // The press has set the count to 11, and counts above 10 are shown as `10+`.
  await expect.element(page.getByText('10+')).toBeVisible();
  // The new filter count hasn't changed the sort.
  await page.getByRole('button', { name: 'Sort by:' }).click();
  await expect.element(page.getByRole('combobox', { name: 'Sort by: Status' })).toBeVisible();
  await expect.element(page.getByRole('status')).toHaveTextContent('4711 Status true');
  // Compares the complete list, so an additional, missing or reordered report fails, too. Choosing
  // the sort is reported once, although the bar is drawn again several times afterwards.
  expect(report.mock.calls).toEqual([
    ['stage', 'sort'],
    ['sort', 'Status'],
    ['stage', 'search'],
    ['stage', 'sort'],
  ]);
});
