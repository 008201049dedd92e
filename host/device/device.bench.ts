import { bench, describe } from 'vitest';
import { BOQueryBuilder, DataManager, SyncManager, SyncType } from '~/platform';
import { Pool } from '~/schema';
import { startDevice } from '~tests/device';

const many = <Made>(count: number, make: (index: number) => Made) =>
  Array.from({ length: count }, (_, index) => make(index));

const device = await startDevice({
  cloud: {
    records: {
      Asset: many(100_000, i => ({
        AssetId: `A${i}`,
        Type: 'ASSET',
        Title: `Pump ${i}`,
        Description: 'x'.repeat(500),
      })),
      // Titles in another order than the assets, so that they have to be sorted.
      AssetTexts: many(100_000, i => ({
        AssetTextId: `T${i}`,
        AssetId: `A${i}`,
        Language: 'EN',
        Title: `Pump ${(i * 7919) % 100_003}`,
      })),
      ProductStock: many(20_000, i => ({ ProductStockId: `S${i}`, ProductId: `P${i % 5000}`, Stock: i % 7 })),
      Product: many(5000, i => ({ ProductId: `P${i}`, ManufacturerPartNumber: `M${i}` })),
    },
  },
});
const t = performance.now();
await SyncManager.startSync(SyncType.FullSync);
console.log('sync', performance.now() - t);
const database = [...device.disk.databases.values()].at(-1);

/** The host's answer beside the same statement run bare on the same tables. */
function compare(
  name: string,
  pools: [Pool, Pool],
  join: string,
  order: string,
  selection: string,
  args: string[],
) {
  const [first, second] = pools;
  const from = `"${first}" ${join} WHERE ${selection} ORDER BY ${order} LIMIT 400,100`;
  const bare = `SELECT (SELECT content FROM record WHERE id = a), (SELECT content FROM record WHERE id = b)
    FROM (SELECT "${first}"._id a, "${second}"._id b FROM ${from})`;
  const query = new BOQueryBuilder(first)
    .setJoins([join])
    .setSelection(selection)
    .setSelectionArgs(args)
    .setOrderBy(order)
    .setLimit('400,100')
    .build();

  describe(name, () => {
    bench('bare SQL', () => {
      database?.all(bare, args).map(row => row.map(text => JSON.parse(text as string)));
    });
    bench('through the host', async () => {
      await DataManager.queryBusinessObjects(query);
    });
  });
}

compare(
  'a search through 100,000 assets',
  [Pool.Asset, Pool.AssetTexts],
  `LEFT JOIN "AssetTexts" ON "AssetTexts".AssetId = "Asset".AssetId AND "AssetTexts".Language = 'EN'`,
  '"AssetTexts".Title asc',
  '"Asset".Title LIKE ? OR "AssetTexts".Title LIKE ?',
  ['%12%', '%12%'],
);
compare(
  'a page of 20,000 stock rows',
  [Pool.ProductStock, Pool.Product],
  `INNER JOIN "Product" ON "ProductStock".ProductId = "Product".ProductId`,
  '"Product".ManufacturerPartNumber desc',
  '"ProductStock".Stock > ?',
  ['0'],
);
