/*
 * Checks how the lines of an order are matched with product rows and listed by kind, what "Confirm
 * All" adds to them, which quantities can be taken, and how single units with serial numbers are
 * spread over the plans. The cases build their records in memory with `product` and `line`, and
 * mostly pass them through `addRows`, `getLines` or `getUnits` before the function whose result
 * they compare. They share one app, which is started before the first case and stopped after the
 * last.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { EProductType, EStagedProductMode, type RecordOf } from '~/schema';
import { startApp } from '~tests/app';
import { getComponents } from './components';
import { confirmAll } from './confirmAll';
import { getLines, type StagedEntry } from './ledger';
import { addRows, isOfKind, isTakeable, type OrderRow, type ProductRow, toOrderRows } from './rows';
import { type Exchange, getUnits } from './units';

const { ADD } = EStagedProductMode;
const { PLANNED, UNPLANNED, BATCH, EXTERNAL_CATALOG } = EProductType;

let app: Awaited<ReturnType<typeof startApp>>;
beforeAll(async () => {
  app = await startApp();
});
afterAll(() => app.stop());

/**
 * The text is the product's id, so that expected lists can name rows by it. Fields in `more`
 * replace the defaults of the stock record, such as the 9 in stock.
 */
const product = (ProductId: string, more?: RecordOf<'ProductStock'>): ProductRow => ({
  Product: { ProductId },
  ProductStock: { ProductStockId: ProductId, ProductId, StorageLocation: 'VAN', Stock: 9, ...more },
  ProductText: { Text: ProductId },
});
const sent = { CloudStatusControl: { SentToBackend: 'X' } };
/**
 * The id is made of product and quantity, so two lines of the same product need different
 * quantities. With equal ids, a staged entry would apply to both.
 */
const line = (ProductId: string, Quantity: string, more?: RecordOf<'ProductConfirmation'>) => ({
  ProductConfirmationId: `${ProductId}-${Quantity}`,
  ProductId,
  Quantity,
  StorageLocation: 'VAN',
  ...more,
});

it('lists each line of an order once, under the kind of its product', () => {
  const rows = addRows({}, [
    product('SEAL'),
    product('0017'),
    product('OIL', { Batches: [{ BatchId: 'B' }] }),
    product('MOTOR', { SerialIds: ['M1'] }),
    product('NEVER-USED'),
    product('GREASE'),
  ]);
  // "17" belongs to the row "0017", as leading zeros don't count. "GONE" has no row and "Bought
  // seal" has a title, so both become external rows, and the planned "SEAL" stays without a line.
  const stored = [
    line('17', '2'),
    line('OIL', '1', { BatchId: 'B' }),
    line('MOTOR', '1'),
    line('GONE', '3'),
    line('SEAL', '5', { Title: 'Bought seal' }),
    line('GREASE', '0.4'),
  ];
  const planned = [{ ProductId: 'SEAL', StorageLocation: 'VAN', Amount: 1 }];
  const order = toOrderRows({ rows, planned, lines: getLines(stored, []) });
  const listed = (hasComponents: boolean) =>
    [PLANNED, UNPLANNED, BATCH, EXTERNAL_CATALOG].map(kind =>
      order.filter(row => isOfKind(row, kind, hasComponents)).map(({ ProductText }) => ProductText.Text),
    );
  // "NEVER-USED" is in no list, because it has neither a plan nor a line.
  expect(listed(true)).toEqual([['SEAL'], ['0017', 'GREASE'], ['OIL'], ['GONE', 'Bought seal']]);
  expect(listed(false)[1]).toEqual(['0017', 'MOTOR', 'GREASE']);
});

// The last two values are the stock and the quantity of the first entry, which is undefined if
// nothing is added.
it.each<[string, RecordOf<'ProductConfirmation'>[], StagedEntry[], number, number | undefined]>([
  ['nothing', [], [], 9, 5],
  ['a part', [line('SEAL', '2')], [], 9, 5],
  ['a part, some of it sent', [line('SEAL', '1'), line('SEAL', '2', sent)], [], 9, 3],
  ['all, some of it sent', [line('SEAL', '3'), line('SEAL', '2', sent)], [], 9, undefined],
  ['a sent part', [line('SEAL', '2', sent)], [], 9, undefined],
  ['nothing, and none is in stock', [], [], 0, undefined],
])('"Confirm All" adds what is missing when the order has %s', (_, stored, staged, Stock, quantity) => {
  const row: OrderRow = {
    ...product('SEAL', { Stock }),
    Planned: { ProductId: 'SEAL', Amount: '5' },
    lines: getLines(stored, staged),
  };
  // The entry holds the new quantity of the whole line, not the difference. With 1 open, 2 sent
  // and 5 planned, it is 5 - 2 = 3.
  expect(confirmAll([row])[0]?.quantity).toBe(quantity);
});

it('"Confirm All" adds parts of a litre up to what is planned', () => {
  const row = { ...product('OIL', { Stock: 2 }), Planned: { Amount: '0.3' } };
  // `toBe` compares exactly, so a plain 0.1 + 0.2, which gives 0.30000000000000004, would fail
  // here.
  expect(confirmAll([{ ...row, lines: getLines([line('OIL', '0.1')], []) }])[0]?.quantity).toBe(0.3);
});

it.each([
  ['l', 2, true],
  ['pc', 1.5, false],
  // The device doesn't have the product, and so not its unit.
  ['', 1.5, true],
  ['', 2, false],
])('lets half a unit be taken of a part with the unit "%s" and %d planned: %s', (Unit, Amount, isAllowed) => {
  // A known unit decides alone, whatever amount is planned. Without one, a planned 1.5 shows that
  // the part is measured, and a planned 2 that it is counted.
  expect(isTakeable({ ...product('oil', { Unit }), Planned: { Amount }, lines: [] }, 0.5)).toBe(isAllowed);
});

it('lists planned units one by one, with those that are built in, from wherever they came', () => {
  const rows = addRows({}, [
    product('MOTOR', { SerialIds: ['M1', 'M2'] }),
    product('MOTOR', { StorageLocation: 'DEPOT', SerialIds: ['M3'] }),
  ]);
  const exchange = (id: string, StorageLocation: string): Exchange => ({
    ComponentExchangeId: id,
    NewProductId: 'MOTOR',
    NewSerialId: id.toUpperCase(),
    StorageLocation,
  });
  const list = (exchanges: Exchange[], staged: StagedEntry[] = []) =>
    getComponents({
      rows,
      planned: [{ ProductId: 'MOTOR', StorageLocation: 'VAN', Amount: 2 }],
      units: getUnits({ rows, exchanges, lines: [], staged }),
      idsOf: () => ['first', 'second'],
    }).map(({ componentId, serialId, Planned }) => [componentId, serialId, Boolean(Planned)].join(' '));
  // The entry has the id of the second open place, so it fills that one and the first stays free
  // for another unit.
  const entry: StagedEntry = {
    mode: ADD,
    cloudId: 'line',
    productId: 'MOTOR',
    storageLocation: 'VAN',
    quantity: 1,
    component: { componentId: 'second', serialId: 'M2' },
  };
  // Two spaces stand where the serial number is still empty.
  expect(list([])).toEqual(['first  true', 'second  true']);
  expect(list([exchange('m3', 'DEPOT')], [entry])).toEqual(['m3 M3 true', 'second M2 true']);
  // Only two units are planned. The one from the planned storage location goes first, so "m3" from
  // the depot is left without a plan, although it comes first in the input.
  expect(list([exchange('m3', 'DEPOT'), exchange('m1', 'VAN')], [entry])).toEqual([
    'm1 M1 true',
    'second M2 true',
    'm3 M3 false',
  ]);
});

it('counts a unit for the plan of its storage location, also if the stock no longer lists it', () => {
  const plans = ['VAN', 'DEPOT'].map(StorageLocation => ({ ProductId: 'MOTOR', StorageLocation, Amount: 1 }));
  const list = (SerialIds: string[], exchanges: Exchange[], planned = plans) => {
    const rows = addRows(
      {},
      plans.map(({ StorageLocation }) => product('MOTOR', { StorageLocation, SerialIds })),
    );
    const units = getUnits({ rows, exchanges, lines: [], staged: [] });
    return getComponents({ rows, planned, units, idsOf: plan => [`${plan.StorageLocation}-open`] }).map(
      ({ componentId, ProductStock, Planned }) =>
        `${componentId} ${ProductStock.StorageLocation} for ${Planned?.StorageLocation}`,
    );
  };
  const from = (StorageLocation: string) => ({
    ComponentExchangeId: 'unit',
    NewProductId: 'MOTOR',
    NewSerialId: 'M',
    StorageLocation,
  });
  // Both rows list the serial number "M", so only the storage location of the exchange tells which
  // plan the unit fills.
  expect(list(['M'], [from('DEPOT')])).toEqual(['VAN-open VAN for VAN', 'unit DEPOT for DEPOT']);
  expect(list([], [])).toEqual([]);
  expect(list([], [from('VAN')], plans.slice(0, 1))).toEqual(['unit VAN for VAN']);
  // No plan names "CLOSED", so the unit counts for the open plan of "VAN" but keeps its own
  // storage location.
  expect(list(['M'], [from('CLOSED')], plans.slice(0, 1))).toEqual(['unit CLOSED for VAN']);
});
