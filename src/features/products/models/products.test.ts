/*
 * Runs the products of an order through the real store and a simulated device: what is planned,
 * staged, saved and then found in the database. A test starts the app with its records, selects an
 * order and loads its lines, since staging and saving work on whatever is selected at that moment.
 * Staged entries live in the store until a save turns them into lines and corrects the stock, so
 * the tests compare both sides. The running app is shared through one variable that each test
 * fills anew.
 */
import { afterEach, expect, it } from 'vitest';
import { Api } from '~/core/api';
import { registerDialogs } from '~/core/dialogs';
import { EProductType, EStagedProductMode, type RecordOf } from '~/schema';
import { startWithOrder } from '~tests/order';
import { productCheck } from '../Card/productCheck';
import { confirmAll } from '../rules/confirmAll';
import type { StagedEntry } from '../rules/ledger';
import { findRow as findStocked, type OrderRow, toEntry } from '../rules/rows';
import { selectComponents, selectProductCount, selectProductsByTypes, selectStaged } from './orderParts';
import { writeProducts } from './writeProducts';

const { ADD } = EStagedProductMode;

let app: Awaited<ReturnType<typeof startWithOrder>>;
// Each test has to assign the app itself, or this would stop the one from the test before.
afterEach(() => app.stop());

/**
 * The id is made of place and product, so that a test can read a stock record back by its key. The
 * extra fields come last and can replace the defaults, such as the organisation.
 */
const stock = (
  StorageLocation: string,
  ProductId: string,
  Stock: number,
  more?: RecordOf<'ProductStock'>,
) => ({
  ProductStockId: `${StorageLocation}~${ProductId}`,
  ProductId,
  StorageLocation,
  OrganizationId: 'north',
  Stock,
  Unit: 'pc',
  ...more,
});

/** The order plans two seals, and one motor with a serial number. */
async function start(lines: RecordOf<'ProductConfirmation'>[] = []) {
  // The order plans 1002, which is 0001002 without its leading zeros. 81002 merely ends in the
  // same digits and must never be taken for it.
  const ids = ['0001002', '81002', 'MOTOR', 'OIL'];
  app = await startWithOrder({
    WorkOrderSettings: [
      {
        WorkOrderSettingsId: 'exchanges',
        Organizations: ['north'],
        RelevantOrderTypes: ['EXCHANGE'],
        Product: { IsVisible: true, ComponentExchange: { IsVisible: true } },
      },
    ],
    WorkOrder: [
      {
        OrderId: 'lift',
        OrderTypeId: 'EXCHANGE',
        OrganizationId: 'north',
        PlannedProducts: [
          { ProductId: '1002', StorageLocation: 'VAN', Amount: 2, ReservationNumber: 'R1', TaskId: 'T1' },
          { ProductId: 'MOTOR', StorageLocation: 'VAN', Amount: '1' },
          { ProductId: 'OIL', StorageLocation: 'DEPOT', Amount: 3 },
        ],
      },
    ],
    WorkOrderSchedulingAssignment: [
      { WorkOrderSchedulingAssignmentId: 'lift-ada', OrderId: 'lift', UserId: 'ada@example.com' },
    ],
    Product: ids.map(ProductId => ({ ProductId, Unit: 'pc' })),
    ProductText: ids.map(ProductId => ({
      ProductTextId: ProductId,
      ProductId,
      Language: 'EN',
      Text: ProductId,
    })),
    ProductStock: [
      stock('VAN', '81002', 9),
      stock('VAN', '0001002', 5),
      stock('VAN', 'MOTOR', 2, { SerialIds: ['M1', 'M2'] }),
      stock('VAN', 'OIL', 8, {
        Batches: [
          { BatchId: 'B1', Stock: 3 },
          { BatchId: 'B2', Stock: 5 },
        ],
      }),
    ],
    ProductConfirmation: lines.map(line => ({ WorkOrderSchedulingAssignmentId: 'lift-ada', ...line })),
  });
  // The order has to be selected first, because loading takes the ids of the lines and the planned
  // parts from the selection.
  select('lift');
  await app.store.dispatch.productConfirmations.getProductConfirmations();
}

/**
 * Both ids are needed: planned parts hang on the order, but staged entries are kept by assignment.
 */
function select(order: string) {
  app.store.dispatch.orders.setSelectedId(order);
  app.store.dispatch.workOrderSchedulingAssignment.setSelectedId(`${order}-ada`);
}

const state = () => app.store.getState();
const listed = (...kinds: EProductType[]) =>
  selectProductsByTypes(state(), ...kinds).map(({ Product }) => Product.ProductId);
/**
 * Finds only rows that were loaded into the store before. The cast lets tests pass the result on
 * as a row without a check for undefined.
 */
const findRow = (productId: string) =>
  findStocked(state().products.data, { productId, storageLocation: 'VAN' }) as never;
/**
 * Goes through the same effect as the forms, so missing ids are drawn here and processed lines are
 * staged anew.
 */
const stage = (...entries: StagedEntry[]) => app.store.dispatch.products.addStaged({ entries });
const save = writeProducts;
/**
 * Reads the database and not the store, so it shows what was really written.
 */
const lines = async () => [...((await Api.get('ProductConfirmation'))?.values() ?? [])];
const stocks = async (id: string) => (await Api.get('ProductStock', `VAN~${id}`))?.Stock;

// OIL is in stock in the VAN but planned from the DEPOT. That place has no record for it, so it
// gets a temporary one with unlimited stock and can still be taken.
it('lists planned parts by their own id, and takes those without stock as planned', async () => {
  await start();
  expect(listed(EProductType.PLANNED)).toEqual(['0001002', 'OIL']);
  const oil = findStocked(state().products.data, { productId: 'OIL', storageLocation: 'DEPOT' });
  expect(oil?.ProductStock.Stock).toBe(Number.POSITIVE_INFINITY);
  const units = () => selectComponents(state()).map(({ Product }) => Product.ProductId);
  expect(units()).toEqual(['MOTOR']);

  // Units that are in stock elsewhere are listed as units only.
  const PlannedProducts = [{ ProductId: 'MOTOR', StorageLocation: 'DEPOT', Amount: 1 }];
  // Now the motor is planned from a place without stock. It must not slip into the list of
  // ordinary parts through its temporary stock record.
  app.store.dispatch.orders.addOrders({ lift: { ...state().orders.byId.lift, PlannedProducts } });
  await app.store.dispatch.productConfirmations.getProductConfirmations();
  expect([listed(EProductType.PLANNED), units()]).toEqual([[], ['MOTOR']]);
});

it('stores each staged line once with all that belongs to it, and corrects the stock', async () => {
  await start();
  const seal = findRow('0001002');
  await stage(toEntry(seal, { mode: ADD, cloudId: 'line', quantity: 2 }));
  // This order has no records. Changing the selection is enough to hide what is staged for the
  // other one, and a save here must write nothing.
  select('pump');
  expect(selectStaged(state())).toEqual([]);
  await save();
  expect(await lines()).toEqual([]);

  select('lift');
  await save();
  // The first save has emptied what was staged, so the second finds nothing to write and must not
  // take the parts again.
  await save();
  expect(await lines()).toMatchObject([
    {
      ProductConfirmationId: 'line',
      ProductId: '0001002',
      Quantity: '2',
      StorageLocation: 'VAN',
      OrderId: 'lift',
      OrganizationId: 'north',
      ReservationNumber: 'R1',
      TaskId: 'T1',
      Unit: 'pc',
      Status: 'PENDING',
      Type: '',
      WorkOrderSchedulingAssignmentId: 'lift-ada',
    },
  ]);
  // Two of five seals were taken, which leaves 3.
  expect([await stocks('0001002'), selectStaged(state())]).toEqual([3, []]);
  // One message comes from staging and one from saving. The two saves with nothing staged stay
  // silent.
  expect(app.reports.map(({ text }) => text)).toEqual([
    'notifications:product.changed',
    'notifications:product.added',
  ]);

  // The same line id with the quantity 0 removes the stored line, and its two seals go back: 3 + 2
  // = 5.
  await stage(toEntry(seal, { mode: ADD, cloudId: 'line', quantity: 0 }));
  await save();
  expect([await lines(), await stocks('0001002')]).toEqual([[], 5]);
});

// The number says which write fails: the first stores the line, the second the stock.
it.each([
  ['the line', 1],
  ['the stock', 2],
])('keeps staged what failed, and doubles nothing with the next try: %s', async (_, failing) => {
  await start();
  await stage(toEntry(findRow('0001002'), { mode: ADD, quantity: 2 }));
  const told: string[] = [];
  registerDialogs({ showModal: ({ children }) => void told.push(children) });
  let writes = 0;
  // The counter only moves for writes, as the name is compared first. Exactly one write fails, and
  // the count is past it when the save is tried again.
  app.device.broken.has = name => name === 'insertOrUpdateBusinessObject' && ++writes === failing;
  await expect(save()).rejects.toThrow();
  // The entry stays staged with the line id that was drawn when it was staged, so the next try can
  // write to the same line.
  expect(selectStaged(state())).toHaveLength(1);
  expect(told.join()).toContain('0001002');

  // Taking the parts twice would leave a stock of 1 or a second line. The right result is one line
  // and 5 - 2 = 3.
  await save();
  expect([(await lines()).length, await stocks('0001002'), selectStaged(state())]).toEqual([1, 3, []]);
});

it("changes only what the user has entered, also on a colleague's line", async () => {
  const held = {
    ProductConfirmationId: 'line',
    ProductId: 'OIL',
    StorageLocation: 'VAN',
    Quantity: '2',
    BatchId: 'B1',
    Price: '4.20',
    ExtensionFieldOne: ['worn'],
    ExtensionFieldTwo: ['left'],
  };
  await start([held]);
  // The form holds plain texts where the record holds lists. An emptied field must clear the
  // stored one, while an equal text must leave the list as it is.
  const extensions = { ExtensionFieldOne: '', ExtensionFieldTwo: 'left' };
  await stage(
    toEntry(findRow('OIL'), { mode: ADD, cloudId: 'line', quantity: 2, batchId: 'B2', extensions }),
  );
  await save();
  // The price was never entered in the form and has to survive the save.
  expect(await lines()).toMatchObject([{ ...held, BatchId: 'B2', ExtensionFieldOne: null }]);
  const { Batches } = (await Api.get('ProductStock', 'VAN~OIL')) ?? {};
  // The quantity stays 2 but moves to another batch: B1 gets two back, 3 + 2 = 5, and B2 gives
  // two, 5 - 2 = 3.
  expect(Batches?.map(({ Stock }) => Stock)).toEqual([5, 3]);
});

it('builds in a unit with its line, and removes both', async () => {
  await start();
  const { componentExchange } = app.store.dispatch;
  const [motor] = selectComponents(state());
  // The planned unit already has an id. It later becomes the key of the exchange record, which is
  // how the test finds that record below.
  const componentId = motor?.componentId ?? '';
  await componentExchange.stageComponent({
    componentId,
    serialId: 'M2',
    replacement: { AssetId: 'OLD', ProductId: 'MOTOR', SerialNumber: 'M0' },
  });
  // A sync reads records again and must not lose the unit that is only staged.
  await app.sync();
  expect(selectComponents(state())).toMatchObject([{ componentId, serialId: 'M2' }]);
  await save();
  const [line] = await lines();
  expect(line).toMatchObject({ ProductId: 'MOTOR', Quantity: '1', SerialId: 'M2' });
  // The exchange names the line that was stored with it. Removing the unit relies on this pair
  // staying together.
  expect(await Api.get('ComponentExchange', componentId)).toMatchObject({
    NewProductId: 'MOTOR',
    NewSerialId: 'M2',
    PreviousAssetId: 'OLD',
    PreviousSerialId: 'M0',
    ProductConfirmationId: line?.ProductConfirmationId,
    ObjectId: 'lift',
  });
  // The stored unit fills the place of the planned one instead of being listed beside it, and one
  // of two motors is left.
  expect([selectComponents(state()).length, await stocks('MOTOR')]).toEqual([1, 1]);

  // Removing is staged as well, so the records go and the motor returns to stock only with the
  // save.
  await componentExchange.removeComponent(componentId);
  await save();
  expect([(await lines()).length, await Api.get('ComponentExchange'), await stocks('MOTOR')]).toEqual([
    0,
    new Map(),
    2,
  ]);
});

it('lets an order finish with at least as many lines as planned parts, staged ones included', async () => {
  await start();
  // Looks at the state anew with each call, so staged lines count before they are saved.
  const isComplete = () =>
    productCheck.validation({ status: 'FINISHED', settings: undefined, rootState: state() })?.isValid;
  // No line id is given, so each call leads to a new line, even for the same part.
  const take = (id: string) => toEntry(findRow(id), { mode: ADD, quantity: 1 });
  // Its id ends like that of a planned part, but it doesn't count.
  await app.store.dispatch.products.getProducts([{ productId: '81002', storageLocation: 'VAN' }]);
  // 81002 isn't planned, so it had to be loaded first for its row to be found.
  await stage(take('0001002'), take('81002'));
  await save();
  await stage(take('0001002'));
  // Three parts are planned, but only two lines count: one saved and one staged. If 81002 counted
  // too, this would already be true.
  expect(isComplete()).toBe(false);
  await stage(take('0001002'));
  // The third line is enough although all three are for the same seal, because lines are counted
  // and not matched part by part.
  expect(isComplete()).toBe(true);
});

it('asks before units without a serial number are dropped', async () => {
  await start();
  let answer = 0;
  // Presses the button at the current index, so the test can change the answer between two saves.
  registerDialogs({ showAlert: (_title, _text, buttons) => buttons[answer]?.onPress() });
  const component = { componentId: '', serialId: '' };
  await stage(
    toEntry(findRow('MOTOR'), { mode: ADD, quantity: 1, component }),
    toEntry(findRow('0001002'), { mode: ADD, quantity: 1 }),
  );
  // The empty component id is replaced by a drawn one, so this unit stands beside the planned one.
  expect(selectComponents(state())).toHaveLength(2);
  // The first button cancels the whole save: the seal isn't written either, and both entries stay
  // staged.
  expect(await writeProducts()).toBe(false);
  expect([selectStaged(state()).length, await lines()]).toEqual([2, []]);

  // The second button goes on without the unit. Only the seal becomes a line, and nothing stays
  // staged.
  answer = 1;
  expect(await writeProducts()).toBe(true);
  expect([selectStaged(state()).length, (await lines()).length]).toEqual([0, 1]);
});

it('takes parts from the stock of the organisation whose order it is', async () => {
  const here = { Product: [{ ProductId: 'SEAL', Unit: 'pc' }] };
  // Both organisations have a stock record for the same product at the same place, so only the
  // owner tells them apart.
  const stockOf = (OrganizationId: string) => ({
    ...stock('MAIN', 'SEAL', 9, { OrganizationId }),
    ProductStockId: OrganizationId,
  });
  const orders = ['north', 'south'].map(OrganizationId => ({
    OrderId: OrganizationId,
    OrderTypeId: 'REPAIR',
    OrganizationId,
    PlannedProducts: [{ ProductId: 'SEAL', StorageLocation: 'MAIN', Amount: 2 }],
  }));
  app = await startWithOrder({
    ...here,
    WorkOrder: orders,
    WorkOrderSchedulingAssignment: orders.map(({ OrderId }) => ({
      WorkOrderSchedulingAssignmentId: `${OrderId}-ada`,
      OrderId,
      UserId: 'ada@example.com',
    })),
    ProductStock: [stockOf('south'), stockOf('north')],
  });
  // By the second round the store already holds the row of the other organisation for this place,
  // and the order must still get its own.
  for (const order of ['south', 'north', 'north']) {
    select(order);
    await app.store.dispatch.productConfirmations.getProductConfirmations();
    const [seal] = selectProductsByTypes(state(), EProductType.PLANNED);
    await stage(toEntry(seal as OrderRow, { mode: ADD, quantity: 2 }));
    await save();
  }
  const left = [...((await Api.get('ProductStock'))?.values() ?? [])].map(({ Stock }) => Stock);
  // South gives 2 of 9 once, north twice, which leaves 7 and 5.
  expect(left).toEqual([7, 5]);
  expect((await lines()).map(({ OrganizationId }) => OrganizationId).sort()).toEqual([
    'north',
    'north',
    'south',
  ]);
});

// The two ids without a product record must still give rows, as planned parts would otherwise
// vanish from the list.
it('lists planned parts without a product record, a text or a place by their id, and lets them be confirmed', async () => {
  app = await startWithOrder({
    WorkOrder: [
      {
        OrderId: 'lift',
        OrderTypeId: 'REPAIR',
        OrganizationId: 'north',
        PlannedProducts: [
          { ProductId: '000777', StorageLocation: 'VAN', Amount: '2.5' },
          { ProductId: 'OIL', Amount: 1 },
          { ProductId: 'NOT-NEEDED', StorageLocation: 'VAN', Amount: 0 },
          { ProductId: 'BOLT', StorageLocation: 'VAN', Amount: 0 },
        ],
      },
    ],
    WorkOrderSchedulingAssignment: [
      { WorkOrderSchedulingAssignmentId: 'lift-ada', OrderId: 'lift', UserId: 'ada@example.com' },
    ],
    Product: [{ ProductId: 'OIL', Unit: 'l' }, { ProductId: 'BOLT' }],
    ProductStock: [stock('VAN', 'BOLT', 4)],
  });
  select('lift');
  await app.store.dispatch.productConfirmations.getProductConfirmations();
  const rows = () => selectProductsByTypes(state(), EProductType.PLANNED);
  const texts = rows().map(({ Product, ProductText }) => [Product.ProductId, ProductText.Text].join(' '));
  // Without a product record the id serves as the text, stripped of leading zeros. With a record
  // but no text the text stays empty, hence the space at the end.
  expect(texts.sort()).toEqual(['000777 777', 'BOLT ', 'NOT-NEEDED NOT-NEEDED', 'OIL ']);
  // A missing text must not hide the real stock: the joined query skips this part, and the second
  // way of reading finds it.
  expect(findRow('BOLT')).toMatchObject({ ProductStock: { Stock: 4 } });
  const isComplete = () =>
    productCheck.validation({ status: 'FINISHED', settings: undefined, rootState: state() })?.isValid;
  expect([isComplete(), selectProductCount(state())]).toEqual([false, 4]);
  // Parts with the amount 0 are listed but give no line, so two lines come from four rows.
  await stage(...confirmAll(rows()));
  await save();
  expect((await lines()).map(({ ProductId, Quantity }) => [ProductId, Quantity].join(' ')).sort()).toEqual([
    '000777 2.5',
    'OIL 1',
  ]);
  // Those two lines complete the order, so parts with the amount 0 aren't waited for. The count of
  // products still includes them.
  expect([isComplete(), selectProductCount(state())]).toEqual([true, 4]);
  // Confirming again must offer nothing, or a second press would book the parts twice.
  expect(confirmAll(rows())).toEqual([]);
});

it('books what was changed of a line beside it if the back end has processed that meanwhile', async () => {
  // The lines differ only in id, quantity and extra fields, so the same helper builds both the
  // stored line and its processed copy.
  const taken = (id: string, Quantity: string, more?: object): RecordOf<'ProductConfirmation'> => ({
    ProductConfirmationId: id,
    ProductId: '0001002',
    StorageLocation: 'VAN',
    OrganizationId: 'north',
    Quantity,
    WorkOrderSchedulingAssignmentId: 'lift-ada',
    ...more,
  });
  await start([taken('more', '3'), taken('less', '3'), taken('fields', '1')]);
  const told: string[] = [];
  registerDialogs({ showModal: ({ children }) => void told.push(children) });
  await app.store.dispatch.products.getProducts([{ productId: '81002', storageLocation: 'VAN' }]);
  // This row is kept to the end, like the one in a form that stays open while the lines change.
  const seal = findRow('0001002');
  const extensions = { ExtensionFieldOne: 'worn' };
  await stage(
    toEntry(seal, { mode: ADD, cloudId: 'more', quantity: 5 }),
    toEntry(seal, { mode: ADD, cloudId: 'less', quantity: 1 }),
    toEntry(seal, { mode: ADD, cloudId: 'fields', quantity: 1, extensions }),
    toEntry(findRow('81002'), { mode: ADD, quantity: 4 }),
  );
  // With this mark a line counts as processed, and its stored quantity can't be changed any more.
  const sent = { CloudStatusControl: { SentToBackend: 'X' } };
  // Written to the cloud only, so the device learns of it with the next sync, after the changes
  // were staged.
  for (const [id, quantity] of Object.entries({ more: '3', less: '3', fields: '1' }))
    app.device.cloud.records.put('ProductConfirmation', taken(id, quantity, sent));
  await app.sync();
  // Two lines are booked aside, yet the part is named once, as equal names are merged. The second
  // text is about the line where only an extra field was changed, for which no line beside it can
  // make up.
  expect(told.join()).toMatch(/line of its own:\n0001002\n\n.*any more:\n0001002/s);
  // A form that was open all the time changes the same line again.
  await stage(toEntry(seal, { mode: ADD, cloudId: 'more', quantity: 6 }));
  // The new total of 6 is again compared with the stored 3. The resulting 3 have to replace the 2
  // staged before, or 5 would be taken.
  await save();
  expect(selectStaged(state())).toEqual([]);
  const booked = (await lines()).map(
    ({ ProductId, Type, Quantity }) => `${ProductId} ${Type ?? ''}${Quantity}`,
  );
  // The processed lines keep 3, 3 and 1. Beside them come 3 more for the raised line and a return
  // of 2 for the one lowered from 3 to 1. 81002 had no stored line and is booked as entered.
  expect(booked.sort()).toEqual([
    '0001002 1',
    '0001002 3',
    '0001002 3',
    '0001002 3',
    '0001002 RETURN2',
    '81002 4',
  ]);
});
