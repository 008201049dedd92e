import { useState } from 'react';
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { Button, Filter, useFilters, View } from '~/kit';
import { show } from '~tests/show';

const sorts = [
  { label: 'Priority', value: 'PriorityId' },
  { label: 'Status', value: 'Status' },
];

/** Stores the search when "Store" is pressed, as real screens do after a pause in typing. It doesn't store the sort. */
function Screen({ report }: { report: (field: string, value: unknown) => void }) {
  const [typed, setTyped] = useState('');
  const [search, setSearch] = useState('');
  const [filters, setFilters] = useState(0);
  const { control, ...known } = useFilters({
    search,
    filters,
    onSearch: setTyped,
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
      <View style={{ flexDirection: 'row', gap: 48, margin: 48 }}>
        <Button onPress={() => setTimeout(setSearch, 100, typed)}>Store</Button>
        <Button onPress={() => setSearch('4711')}>Scan</Button>
      </View>
      <output>{[known.search, known.sort, known.isDirty].join(' ')}</output>
    </>
  );
}

test('the bar reports what the user changes and follows the screen, but loses no typing to it', async () => {
  const report = vi.fn();
  show(<Screen report={report} />);
  const field = page.getByPlaceholder('Search');
  await field.fill('pum');
  await page.getByRole('button', { name: 'Store' }).click();
  await field.fill('pump');
  await new Promise(resolve => setTimeout(resolve, 200));
  await expect.element(field).toHaveValue('pump');
  await page.getByRole('button', { name: 'Scan' }).click();
  await expect.element(field).toHaveValue('4711');
  await expect.element(page.getByRole('status')).toHaveTextContent('4711 false');

  await page.getByRole('button', { name: 'Sort by:' }).click();
  await page.getByRole('combobox').click();
  await userEvent.keyboard('{ArrowDown}{Enter}{Escape}');
  await page.getByRole('button', { name: 'Close' }).click();
  await page.getByRole('button', { name: 'Filter' }).click();
  await expect.element(page.getByText('10+')).toBeVisible();
  // The new filter count hasn't changed the sort.
  await page.getByRole('button', { name: 'Sort by:' }).click();
  await expect.element(page.getByRole('combobox', { name: 'Sort by: Status' })).toBeVisible();
  await expect.element(page.getByRole('status')).toHaveTextContent('4711 Status true');
  expect(report.mock.calls).toEqual([
    ['stage', 'sort'],
    ['sort', 'Status'],
    ['stage', 'search'],
    ['stage', 'sort'],
  ]);
});
