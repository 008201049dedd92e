/*
 * Measures how long the app takes to load the 50 planned parts of an order, next to bare SQL that
 * fetches the same records. The data is written and the order selected once, before either bench
 * runs, so both read the same database. The SQL goes round the model and the store, which makes it
 * the baseline for what these add.
 */
import { bench, describe } from 'vitest';
import { startWithOrder } from '~tests/order';

const many = <Made>(count: number, make: (index: number) => Made) =>
  Array.from({ length: count }, (_, index) => make(index));

const stamp = { ChangeControl: { Source: 'BAC', TimeStamp: Date.now(), UserId: 'office@example.com' } };

/**
 * Each product lies in all four vans: stock-5097 is part-97 in van-1. The planned ids step by 97
 * up to part-4753, so all 50 exist and are spread over the table.
 */
const { device, store } = await startWithOrder({
  WorkOrder: [
    {
      OrderId: 'overhaul',
      OrderTypeId: 'REPAIR',
      PlannedProducts: many(50, i => ({
        ProductId: `part-${i * 97}`,
        StorageLocation: 'van-1',
        Amount: 2,
      })),
    },
  ],
  WorkOrderSchedulingAssignment: [
    { WorkOrderSchedulingAssignmentId: 'overhaul-ada', OrderId: 'overhaul', UserId: 'ada@example.com' },
  ],
  Product: many(5000, i => ({
    ProductId: `part-${i}`,
    ExternalId: `000000000${i}`,
    Ean: `40123450${i}`,
    Manufacturer: 'Norrflow',
    ManufacturerPartNumber: `NF-${i}`,
    ProductCategoryId: 'seals',
    Unit: 'pc',
    ...stamp,
  })),
  ProductText: many(5000, i => ({
    ProductTextId: `text-${i}`,
    ProductId: `part-${i}`,
    Language: 'EN',
    Text: `Shaft seal for circulation pumps, ${i} mm`,
    ...stamp,
  })),
  StorageLocation: many(4, i => ({ StorageLocationId: `van-${i}`, Title: `Van ${i}` })),
  ProductStock: many(20_000, i => ({
    ProductStockId: `stock-${i}`,
    ProductId: `part-${i % 5000}`,
    StorageLocation: `van-${Math.floor(i / 5000)}`,
    Stock: 7,
    OrganizationId: 'north',
    StorageBinId: '04-11',
    Unit: 'pc',
    Batches: [],
    ...stamp,
  })),
});
store.dispatch.orders.setSelectedId('overhaul');
const database = [...device.disk.databases.values()].at(-1);
const planned = store.getState().orders.byId.overhaul?.PlannedProducts ?? [];
/**
 * The IN lists need exactly one placeholder for each bound id, joined by commas.
 */
const marks = planned.map(() => '?').join();
const ids = planned.map(({ ProductId = '' }) => ProductId);

function read(pool: string, condition: string, ...values: string[]) {
  const sql = `SELECT key, content FROM "${pool}" JOIN record ON id = _id WHERE ${condition}`;
  // The map is dropped, but building it makes the baseline include parsing the JSON.
  new Map(database?.all(sql, values).map(([key, content]) => [key, JSON.parse(content as string)]));
}

describe('the 50 planned parts of an order among 20,000 in stock', () => {
  bench('bare SQL', () => {
    read('Product', `ProductId IN (${marks})`, ...ids);
    read('ProductText', `ProductId IN (${marks}) AND Language = 'EN'`, ...ids);
    read('ProductStock', `ProductId IN (${marks}) AND StorageLocation = 'van-1'`, ...ids);
    read('StorageLocation', "StorageLocationId = 'van-1'");
  });
  // Without places, this reads just the planned parts.
  bench('loaded', async () => {
    await store.dispatch.products.getProducts();
  });
});
