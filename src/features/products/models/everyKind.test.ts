/*
 * Runs the parts of an order through a whole app with a simulated cloud: staging, saving, syncing,
 * and restoring a draft after a restart. A start function builds the order and keeps the running
 * app in a shared variable, which the helpers read at the time of each call, so nothing works
 * before it has run. Helpers enter a part in the way its kind needs, and one function sums up
 * list, stock and cloud lines as a single string. The tables of cases compare against that string.
 */
import { afterEach, expect, it } from 'vitest';
import { Api } from '~/core/api';
import { EProductType, EStagedProductMode, type RecordOf } from '~/schema';
import { checklistOf } from '~tests/checklist';
import { startWithOrder } from '~tests/order';
import { bookCart } from '../rules/cart';
import { getTotalQuantity, type StagedEntry } from '../rules/ledger';
import { findRow, type ProductRow, toEntry } from '../rules/rows';
import { selectComponents, selectKeysOnOrder, selectLines, selectProductsByTypes } from './orderParts';
import { type PartsDraft, readPartsDraft, restageDraft } from './partsDraft';
import { writeProducts } from './writeProducts';

const { ADD, RETURN, REMOVE_RETURN } = EStagedProductMode;
const { PLANNED, UNPLANNED, BATCH, EXTERNAL_CATALOG } = EProductType;

let app: Awaited<ReturnType<typeof startWithOrder>>;
afterEach(() => app.stop());

const state = () => app.store.getState();
const stage = (entry: StagedEntry) => app.store.dispatch.products.addStaged({ entries: [entry] });

/** The order plans one of the product from the van. The main store has it, too. */
async function start(more: RecordOf<'ProductStock'> = {}) {
  // The organisation and order type match those of the order below, and the visible component
  // exchange makes products with serial numbers appear unit by unit.
  const settings = { Organizations: ['north'], RelevantOrderTypes: ['EXCHANGE'] };
  const form = checklistOf('hose', 'PRODUCT_FORM', { name: { type: 'Text' } });
  // Both places get the same stock of 9, and `more` is merged into both. Serial numbers get the
  // first letter of their place, so '1' becomes V-1 in the van and M-1 in the main store, and a
  // mix-up of places shows.
  app = await startWithOrder(
    {
      CheckList: [form.record],
      WorkOrderSettings: [
        {
          ...settings,
          WorkOrderSettingsId: 'exchanges',
          Product: { IsVisible: true, ProductForms: ['hose'], ComponentExchange: { IsVisible: true } },
        },
      ],
      WorkOrder: [
        {
          OrderId: 'lift',
          OrderTypeId: 'EXCHANGE',
          OrganizationId: 'north',
          PlannedProducts: [
            { ProductId: 'PART', StorageLocation: 'VAN', Amount: 1, ReservationNumber: 'R1' },
          ],
        },
      ],
      WorkOrderSchedulingAssignment: [
        { WorkOrderSchedulingAssignmentId: 'lift-ada', OrderId: 'lift', UserId: 'ada@example.com' },
      ],
      Product: [{ ProductId: 'PART', Unit: 'pc' }],
      ProductText: [{ ProductTextId: 'PART', ProductId: 'PART', Language: 'EN', Text: 'Part' }],
      ProductStock: ['VAN', 'MAIN'].map(StorageLocation => ({
        ProductStockId: StorageLocation,
        ProductId: 'PART',
        StorageLocation,
        OrganizationId: 'north',
        Stock: 9,
        ...more,
        SerialIds: more.SerialIds?.map(id => `${StorageLocation[0]}-${id}`),
      })),
    },
    [form.file],
  );
  await openLift();
  const places = ['VAN', 'MAIN'].map(storageLocation => ({ productId: 'PART', storageLocation }));
  // The order plans the product only from the van. The row of the main store has to be loaded
  // here, or `findRow` has nothing to build an entry from.
  await app.store.dispatch.products.getProducts(places);
}

/**
 * Kept apart from `start`, since a restarted app has to open the order again before a draft can be
 * staged.
 */
async function openLift() {
  app.store.dispatch.orders.setSelectedId('lift');
  app.store.dispatch.workOrderSchedulingAssignment.setSelectedId('lift-ada');
  await app.store.dispatch.productConfirmations.getProductConfirmations();
}

/** What the list says | what is left at the place | what the cloud has got. */
async function look(place: string) {
  // Serves table rows and single units alike. The mark shows whether the row counts as planned,
  // which a unit from another place can do, too.
  const nameOf = ({ ProductStock, Planned }: ProductRow & { Planned?: object }) =>
    `${ProductStock.StorageLocation}${Planned ? ' planned' : ''}`;
  // Units have no total quantity, so their serial number stands in its place, or 0 while none is
  // chosen.
  const listed = [
    ...selectProductsByTypes(state(), PLANNED, UNPLANNED, BATCH, EXTERNAL_CATALOG).map(
      row => `${getTotalQuantity(row.lines)} ${nameOf(row)}`,
    ),
    ...selectComponents(state()).map(unit => `${unit.serialId || 0} ${nameOf(unit)}`),
  ];
  // Empty fields are dropped, so a line without batch or serial number reads '1 VAN R1', and one
  // without a reservation '1 MAIN'.
  const texts = cloudLines().map(line =>
    [line.Quantity, line.StorageLocation, line.BatchId, line.SerialId, line.ReservationNumber]
      .filter(Boolean)
      .join(' '),
  );
  // The stock records use the storage location as their id, so the place is enough to find one.
  const left = (await Api.get('ProductStock', place))?.Stock;
  // Sorted, so that the expected texts don't depend on the order of kinds. Without cloud lines the
  // text ends with the stock, as in '0 VAN planned | 9'.
  return [listed.sort().join(', '), left, ...texts].join(' | ');
}

/**
 * A line that is marked as deleted counts as gone.
 */
const cloudLines = () =>
  app.device.cloud.records.list('ProductConfirmation').filter(line => !line.ChangeControl?.Deleted);

const extensions = { ExtensionFieldOne: 'worn' };

/** Gives the order's line a quantity, as the forms of single parts do. */
function take(quantity: number, place: string, batchId?: string) {
  // A bought part has a row of its own in the catalogue kind. It goes first, so that a correction
  // reaches that row and not the stock row of the same product.
  const rows = selectProductsByTypes(state(), EXTERNAL_CATALOG);
  const row = rows[0] ?? findRow(state().products.data, { productId: 'PART', storageLocation: place });
  // Undefined on the first call, which makes a new line. Later calls find the line and correct it
  // instead of adding a second one.
  const cloudId = selectLines(state())[0]?.cloudId;
  return stage(toEntry(row as ProductRow, { mode: ADD, cloudId, quantity, batchId, extensions }));
}

/** Chooses a serial number for the planned unit, or for one from another place. */
async function build(number: number, place: string) {
  // A function, because the list is searched again after a unit has been staged below.
  const find = () =>
    selectComponents(state()).find(({ ProductStock }) => ProductStock.StorageLocation === place);
  const row = findRow(state().products.data, { productId: 'PART', storageLocation: place }) as ProductRow;
  // The van already has the planned unit. For the main store there is none at first, so an empty
  // one is staged to be filled in.
  if (!find())
    await stage(toEntry(row, { mode: ADD, quantity: 1, component: { componentId: '', serialId: '' } }));
  const componentId = find()?.componentId ?? '';
  const { componentExchange } = app.store.dispatch;
  // Zero means that the unit goes back, as quantity 0 does for the other kinds.
  if (!number) return componentExchange.removeComponent(componentId);
  return componentExchange.stageComponent({ componentId, serialId: `${place[0]}-${number}`, extensions });
}

async function buy(quantity: number, place: string) {
  // Only the first purchase goes through the cart. After that the line exists and is corrected
  // like any other.
  if (selectLines(state()).length) return take(quantity, place);
  const cart = [
    { productId: 'PART', quantity, title: 'Bought part', price: '5', unit: 'pc', currency: 'EUR' },
  ];
  const location = { storageLocation: place, organizationId: 'north' };
  const [entry] = bookCart(cart, state().products.data, location, []).entries;
  return stage({ ...(entry as StagedEntry), extensions });
}

/**
 * Each `enter` takes a number and a place, so the tests can swap them. For serial parts the number
 * picks the unit, for the others it is the quantity.
 */
const kinds = {
  stock: { enter: take },
  batch: {
    enter: (quantity: number, place: string) => take(quantity, place, 'B1'),
    more: { Batches: [{ BatchId: 'B1', Stock: 9 }] },
  },
  serial: { enter: build, more: { SerialIds: ['1', '2'] } },
  bought: { enter: buy },
};

// The texts are those after entering 1 and then 2. Stock parts leave 9 - 1 = 8, then 9 - 2 = 7. A
// serial unit is only exchanged for another, so 8 stays, and bought parts leave the stock at 9.
// Only a line from the planned place carries the reservation R1. A unit from the main store takes
// over the planned one, whereas a stock part from there leaves '0 VAN planned' in the list.
it.each<[keyof typeof kinds, place: string, taken: string, corrected: string]>([
  ['stock', 'VAN', '1 VAN planned | 8 | 1 VAN R1', '2 VAN planned | 7 | 2 VAN R1'],
  ['stock', 'MAIN', '0 VAN planned, 1 MAIN | 8 | 1 MAIN', '0 VAN planned, 2 MAIN | 7 | 2 MAIN'],
  ['batch', 'VAN', '1 VAN planned | 8 | 1 VAN B1 R1', '2 VAN planned | 7 | 2 VAN B1 R1'],
  ['batch', 'MAIN', '0 VAN planned, 1 MAIN | 8 | 1 MAIN B1', '0 VAN planned, 2 MAIN | 7 | 2 MAIN B1'],
  ['serial', 'VAN', 'V-1 VAN planned | 8 | 1 VAN V-1 R1', 'V-2 VAN planned | 8 | 1 VAN V-2 R1'],
  ['serial', 'MAIN', 'M-1 MAIN planned | 8 | 1 MAIN M-1', 'M-2 MAIN planned | 8 | 1 MAIN M-2'],
  ['bought', 'VAN', '0 VAN planned, 1 VAN | 9 | 1 VAN', '0 VAN planned, 2 VAN | 9 | 2 VAN'],
  ['bought', 'MAIN', '0 VAN planned, 1 MAIN | 9 | 1 MAIN', '0 VAN planned, 2 MAIN | 9 | 2 MAIN'],
])('takes, corrects and returns a part: %s from %s', async (kind, place, taken, corrected) => {
  const { enter, more }: { enter: typeof build; more?: RecordOf<'ProductStock'> } = kinds[kind];
  await start(more);
  for (const [number, expected] of [taken, corrected, '0 VAN planned | 9'].entries()) {
    // The indexes 0, 1 and 2 give the numbers 1, 2 and 0, so the last round returns the part and
    // must end with the full stock and no line.
    await enter((number + 1) % 3, place);
    const [list = ''] = expected.split(' | ');
    // Before the save only the list is compared. It has to read the same as after the sync.
    expect(await look(place)).toContain(list);
    await writeProducts();
    await app.sync();
    expect(await look(place)).toBe(expected);
    // The last round has no lines left, so this holds there without checking anything.
    expect(cloudLines().every(line => line.ExtensionFieldOne?.[0] === 'worn')).toBe(true);
  }
});

const findPart = (place: string) =>
  findRow(state().products.data, { productId: 'PART', storageLocation: place }) as ProductRow;

/** Returns one of the part, and takes that back once it is stored. */
async function takeReturnBack() {
  await take(1, 'VAN');
  await stage(toEntry(findPart('VAN'), { mode: RETURN, quantity: 1 }));
  // Read while the return is only staged. The same id has to fit the stored line after the save,
  // or the removal would miss it.
  const cloudId = selectLines(state()).find(({ isReturn }) => isReturn)?.cloudId;
  await writeProducts();
  // Stays unsaved, so the draft that the test reads next holds just this removal.
  await stage(toEntry(findPart('VAN'), { mode: REMOVE_RETURN, cloudId, quantity: 1 }));
}

it.each<[string, enter: typeof build, more?: RecordOf<'ProductStock'>]>([
  ['stock', take],
  ['batch', kinds.batch.enter, kinds.batch.more],
  ['serial', build, kinds.serial.more],
  ['bought', buy],
  ['return', takeReturnBack],
])(
  'books a part once, also if the app ends just after that and the draft comes back: %s',
  async (_, enter, more) => {
    await start(more);
    await enter(1, 'VAN');
    // Read before the save, so it still has the entries that are about to be stored, as if the app
    // had ended before the draft was cleared.
    const draft = readPartsDraft('lift-ada') as PartsDraft;
    await writeProducts();
    await restageDraft('lift-ada', draft);
    // Undefined means that neither entries nor forms are staged, so a further save can't book the
    // part twice.
    expect(readPartsDraft('lift-ada')).toBeUndefined();
  },
);

/** A unit whose serial number is to be chosen later. */
const addUnit = () =>
  stage(toEntry(findPart('VAN'), { mode: ADD, quantity: 1, component: { componentId: '', serialId: '' } }));

/**
 * Leaves 1 stored and 3 staged. The draft then remembers the stored 1, by which `restageDraft`
 * tells whether the line has changed since.
 */
async function correct() {
  await take(1, 'VAN');
  await writeProducts();
  await app.sync();
  await take(3, 'VAN');
}

/**
 * Changes only the cloud, on all records of the kind. The device learns of it with the next sync.
 */
const change = <Kind extends 'ProductConfirmation' | 'ProductStock' | 'WorkOrder'>(
  kind: Kind,
  more: RecordOf<Kind>,
) => {
  const { records } = app.device.cloud;
  for (const record of records.list(kind)) records.put(kind, { ...record, ...more });
};

/** One of the part is booked beside what the device has. */
function book(Title = '') {
  // The id is not among the stored lines of the draft, so the line counts as booked since. Without
  // a title it replaces the drafted part, and 1 is listed instead of 2. With one it counts as
  // bought, and both stay.
  const line = { ProductId: 'PART', StorageLocation: 'VAN', OrganizationId: 'north', Quantity: '1', Title };
  const ids = { ProductConfirmationId: 'other', WorkOrderSchedulingAssignmentId: 'lift-ada' };
  app.device.cloud.records.put('ProductConfirmation', { ...line, ...ids });
}

// A quantity of '1.000' must still equal the remembered 1, or the correction to 3 would be
// dropped. A drafted unit without a serial number is left out while a planned one is open, and
// comes back once V-1 has taken that.
it.each<
  [string, enter: () => unknown, change: () => void, expected: string, more?: RecordOf<'ProductStock'>]
>([
  [
    'of which less is in stock by now',
    () => take(3, 'MAIN'),
    () => change('ProductStock', { Stock: 2 }),
    '0 VAN planned, 3 MAIN',
  ],
  [
    'which the order no longer plans',
    () => take(1, 'VAN'),
    () => change('WorkOrder', { PlannedProducts: [] }),
    '1 VAN',
  ],
  [
    'whose line the back end has processed',
    correct,
    () => change('ProductConfirmation', { CloudStatusControl: { SentToBackend: 'X' } }),
    '3 VAN planned',
  ],
  [
    'whose stored quantity the back end writes in another way',
    correct,
    () => change('ProductConfirmation', { Quantity: '1.000' }),
    '3 VAN planned',
  ],
  ['only once if it was booked on another device since', () => take(1, 'VAN'), () => book(), '1 VAN planned'],
  [
    'also if another one was bought since',
    () => take(1, 'VAN'),
    () => book('Bought part'),
    '1 VAN, 1 VAN planned',
  ],
  ['whose planned unit has no serial number', addUnit, () => {}, '0 VAN planned', kinds.serial.more],
  [
    'of which one more is needed than planned',
    async () => [await build(1, 'VAN'), await addUnit()],
    () => {},
    '0 VAN, V-1 VAN planned',
    kinds.serial.more,
  ],
])('brings back a part %s', async (_, enter, change, expected, more) => {
  await start(more);
  await enter();
  const draft = readPartsDraft('lift-ada') as PartsDraft;
  await app.restart();
  // Comes before the sync, so that the restarted app loads the changed records, and the draft
  // meets them.
  change();
  await app.sync();
  // `restageDraft` compares the draft with the stored lines, so these must be loaded first.
  await openLift();
  await restageDraft('lift-ada', draft);
  expect((await look('VAN')).split(' | ')[0]).toBe(expected);
});

it('offers a unit from the planned place as soon as another one stands in for it', async () => {
  await start(kinds.serial.more);
  // The key names the product, organisation and place of the van's row. A row can be offered for
  // adding while its key is not on the order.
  const isOffered = () => !selectKeysOnOrder(state()).has('PART~north~VAN~');
  expect(isOffered()).toBe(false);
  // The unit M-1 takes the only planned one, so no open unit keeps the van's row on the order.
  await build(1, 'MAIN');
  expect(isOffered()).toBe(true);
});

it('says once for each save that parts were added, also if none of them is in stock', async () => {
  await start();
  const { checklist, orders, products } = app.store.dispatch;
  await checklist.getChecklistBlobs();
  await orders.loadOpen();
  const describeHose = (productId: string) =>
    products.setStagedForms({
      assignmentId: 'lift-ada',
      forms: [{ productId, checklistId: 'hose', changes: { name: { Values: ['Hose'] } } }],
    });
  // Counts all messages since the start, so a save with nothing staged has to leave the number as
  // it was.
  const count = async () => {
    await writeProducts();
    return app.reports.filter(({ text }) => text === 'notifications:product.added').length;
  };
  describeHose('first');
  expect(await count()).toBe(1);
  // A form and a part in one save make one message together, so the count goes from 1 to 2, not to
  // 3.
  describeHose('second');
  await take(1, 'VAN');
  expect(await count()).toBe(2);
  expect(await count()).toBe(2);
  await app.sync();
  expect(app.device.cloud.records.list('CheckListData')).toHaveLength(2);
});
