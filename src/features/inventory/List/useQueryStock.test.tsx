/*
 * Checks the stock query against an app started with a few records, and the list screen for names
 * that get cut off. For the query, a component without output runs the hook and leaves its latest
 * result in a shared variable, which the test polls. Each test starts its own app and stores it in
 * the other shared variable, so the cleanup can stop it.
 */
import { NavigationContainer } from '@react-navigation/native';
import { Provider } from 'react-redux';
import { afterEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { createStackNavigator } from '~/navigation/createStackNavigator';
import type { RecordOf } from '~/schema';
import { startApp } from '~tests/app';
import { show } from '~tests/show';
import { InventoryScreen } from './InventoryScreen';
import { useQueryStock } from './useQueryStock';

type Given = Partial<Parameters<typeof useQueryStock>[0]>;

let app: Awaited<ReturnType<typeof startApp>>;
/**
 * Written on each render of List, so it holds the latest result. It is undefined until the first
 * render.
 */
let list: ReturnType<typeof useQueryStock> | undefined;

function List(given: Given) {
  // The given values come last, so a case names only what differs from an unfiltered query.
  list = useQueryStock({ searchQueryProduct: '', isDisabledStock: false, ...given }, { usePagination: true });
  return null;
}
// Clearing the result keeps the next test from reading a finished list of the last one. The return
// lets the runner wait for the app to stop.
afterEach(() => {
  list = undefined;
  return app.stop();
});

/**
 * The id joins product and quantity, as in SEAL~9, so a product needs a different quantity in each
 * of its rows.
 */
const stock = (ProductId: string, Stock: number, more: RecordOf<'ProductStock'> = {}) => ({
  ProductStockId: `${ProductId}~${Stock}`,
  ProductId,
  Stock,
  StorageLocation: 'VAN',
  OrganizationId: 'north',
  ...more,
});

const text = (ProductId: string, Text: string, Language = 'EN') => ({
  ProductTextId: `${ProductId}~${Language}`,
  ProductId,
  Language,
  Text,
});

/**
 * Some gaps are deliberate test data: FOREIGN has only a German text and UNKNOWN has no product,
 * and no case expects either. DEPOT has no storage location record, yet its row SEAL~3 must still
 * be found.
 */
const records = {
  Organization: [
    { OrganizationId: 'north', Name: 'Branch North' },
    { OrganizationId: 'south', Name: 'Branch South' },
  ],
  StorageLocation: [{ StorageLocationId: 'VAN', OrganizationId: 'north', Title: 'Van 7' }],
  Product: [
    { ProductId: 'SEAL', ManufacturerPartNumber: 'NF-1' },
    { ProductId: 'PUMP' },
    { ProductId: 'FOREIGN' },
  ],
  ProductText: [text('SEAL', 'Shaft seal 100%'), text('PUMP', 'Pump'), text('FOREIGN', 'Pumpe', 'DE')],
  ProductStock: [
    stock('SEAL', 9),
    stock('PUMP', 0, { StorageBinId: 'B-12' }),
    stock('SEAL', 3, { StorageLocation: 'DEPOT', OrganizationId: 'south' }),
    stock('FOREIGN', 1),
    stock('UNKNOWN', 1),
  ],
};

/**
 * Each case has a title, the query values and the expected ids in order. The sign % occurs in
 * "Shaft seal 100%" but not in "Pump", so PUMP~0 would turn up too if it worked as a wildcard.
 */
const cases: [string, Given, string[]][] = [
  ['everything, the smallest quantity first', {}, ['PUMP~0', 'SEAL~3', 'SEAL~9']],
  ['only what is in stock', { isDisabledStock: true }, ['SEAL~3', 'SEAL~9']],
  ['the storage location', { storageLocations: ['VAN'] }, ['PUMP~0', 'SEAL~9']],
  ['both filters', { storageLocations: ['VAN', 'DEPOT'], organizations: ['south'] }, ['SEAL~3']],
  ['the text', { searchQueryProduct: ' shaft ' }, ['SEAL~3', 'SEAL~9']],
  ['a sign that SQL reads as a wildcard', { searchQueryProduct: '%' }, ['SEAL~3', 'SEAL~9']],
  ['the part number', { searchQueryProduct: 'nf-1', isDisabledStock: true }, ['SEAL~3', 'SEAL~9']],
  ['the storage bin', { searchQueryProduct: 'B-12' }, ['PUMP~0']],
  ['the organisation', { searchQueryProduct: 'south' }, ['SEAL~3']],
];

test.each(cases)('finds stock by %s', async (_, given, expected) => {
  app = await startApp({ records });
  show(<List {...given} />);
  // Before the first render the value is undefined, not false, so the poll goes on until a query
  // has really ended.
  await expect.poll(() => list?.isFetching).toBe(false);
  expect(list?.data.map(({ ProductStock }) => ProductStock.ProductStockId)).toEqual(expected);
  expect(list?.total).toBe(expected.length);
  const titles = list?.data.map(({ StorageLocation }) => StorageLocation?.Title);
  // SEAL~3 lies in DEPOT and so has no title. The other expected rows are in the van.
  expect(titles).toEqual(expected.map(id => (id === 'SEAL~3' ? undefined : 'Van 7')));
});

const Stack = createStackNavigator();

test('parts whose long names differ at the end can be told apart', async () => {
  const sides = ['left', 'right'];
  const toName = (side: string) => `Sealing ring for the circulation pump of the heating, ${side}`;
  // Products, texts and stock are replaced, while the organisations stay, because the query joins
  // each stock row to one.
  app = await startApp({
    records: {
      ...records,
      Product: sides.map(ProductId => ({ ProductId })),
      ProductText: sides.map(side => text(side, toName(side))),
      ProductStock: sides.map(side => stock(side, 1)),
    },
  });
  show(
    <Provider store={app.store}>
      <NavigationContainer>
        <Stack.Navigator>
          <Stack.Screen name="Inventory" component={InventoryScreen} />
        </Stack.Navigator>
      </NavigationContainer>
    </Provider>,
  );
  for (const side of sides) {
    const shown = page.getByText(toName(side));
    await expect.element(shown).toBeVisible();
    // Text that is cut off has a larger scroll size than client size. Equal widths and heights
    // mean that the whole name fits, including its last word.
    const { scrollWidth, clientWidth, scrollHeight, clientHeight } = shown.element();
    expect([scrollWidth, scrollHeight]).toEqual([clientWidth, clientHeight]);
  }
});
