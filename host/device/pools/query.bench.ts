/*
 * Measures what the host adds to the time of a query. A full sync fills one device, then each
 * query runs in two ways on the same tables: as bare SQL and through DataManager.
 */
import { bench, describe } from 'vitest';
import { BOQueryBuilder, DataManager, SyncManager, SyncType } from '~/platform';
import { Pool } from '~/schema';
import { startDevice } from '~tests/device';

const many = <Made>(count: number, make: (index: number) => Made) =>
  Array.from({ length: count }, (_, index) => make(index));

/**
 * 7919 and 100,003 have no common factor, so no two texts share a title: index 1 gives 7919, index
 * 13 gives 2944. Each product has four stock rows.
 */
const device = await startDevice({
  cloud: {
    records: {
      Asset: many(100_000, i => ({
        AssetId: `A${i}`,
        Type: 'ASSET',
        Title: `Pump ${i}`,
        Description: 'x'.repeat(500),
      })),
      // The titles are in another order than the assets, so that they have to be sorted.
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
await SyncManager.startSync(SyncType.FullSync);
/**
 * This must be the database that the sync has filled, since the bare SQL reads its tables.
 */
const database = [...device.disk.databases.values()].at(-1);

/** Compares a query through the host with the same SQL run directly on the same tables. */
function compare(name: string, joined: Pool, { build }: Pick<InstanceType<typeof BOQueryBuilder>, 'build'>) {
  const query = build();
  const { poolname, joins, selection, selectionArgs, orderBy, limit } = query;
  // Picks the ids of the page first and reads content only for these, as the host's select does.
  // Selection, order and limit are inserted as they are, so a compared query must set all three.
  const bare = `SELECT (SELECT content FROM record WHERE id = a), (SELECT content FROM record WHERE id = b)
    FROM (SELECT "${poolname}"._id a, "${joined}"._id b FROM "${poolname}" ${joins}
      WHERE ${selection} ORDER BY ${orderBy} LIMIT ${limit})`;

  describe(name, () => {
    bench('bare SQL', () => {
      database?.all(bare, selectionArgs ?? []).map(row => row.map(text => JSON.parse(text as string)));
    });
    bench('through the host', async () => {
      await DataManager.queryBusinessObjects(query);
    });
  });
}

compare(
  'a search through 100,000 assets',
  Pool.AssetTexts,
  new BOQueryBuilder(Pool.Asset)
    .setJoins(['LEFT JOIN "AssetTexts" ON "AssetTexts".AssetId = "Asset".AssetId'])
    .setSelection('"Asset".Title LIKE ? OR "AssetTexts".Title LIKE ?')
    .setSelectionArgs(['%12%', '%12%'])
    .setOrderBy('"AssetTexts".Title asc')
    .setLimit('400,100'),
);
// Stock is the index modulo 7, so 17,142 of the 20,000 rows pass the condition and are sorted
// before the page skips 400 and takes 100.
compare(
  'a page of 20,000 stock rows',
  Pool.Product,
  new BOQueryBuilder(Pool.ProductStock)
    .setJoins(['INNER JOIN "Product" ON "ProductStock".ProductId = "Product".ProductId'])
    .setSelection('"ProductStock".Stock > ?')
    .setSelectionArgs(['0'])
    .setOrderBy('"Product".ManufacturerPartNumber desc')
    .setLimit('400,100'),
);
