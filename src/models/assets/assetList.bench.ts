/*
 * Compares the time that the asset list needs for a page of 100 rows with that of bare SQL for
 * similar reads. The app is started with generated records and synced once, before the benches are
 * declared. Both ways then read the same device database, so the difference shows what the layers
 * around it cost.
 */
import { bench, describe } from 'vitest';
import { startApp } from '~tests/app';
import { type AssetListQuery, completeRows, toListQuery } from './assetList';
import { queryAssets } from './assetRows';

const many = <Made>(count: number, make: (index: number) => Made) =>
  Array.from({ length: count }, (_, index) => make(index));

/**
 * Each location is followed by 49 assets directly below it: A73 gets 73 - 23, so A50. In the
 * texts, i * 7919 modulo 100,003 gives each asset its own number, such as 2944 for A13.
 */
const app = await startApp({
  cloud: {
    records: {
      Asset: many(100_000, i => ({
        AssetId: `A${i}`,
        Type: i % 50 ? 'ASSET' : 'LOCATION',
        Title: `Pump ${i}`,
        Description: 'x'.repeat(500),
        SuperiorAssetId: i % 50 ? `A${i - (i % 50)}` : '',
      })),
      // The titles are in another order than the assets, so that they have to be sorted.
      AssetTexts: many(100_000, i => ({
        AssetTextId: `A${i}~EN`,
        AssetId: `A${i}`,
        Language: 'EN',
        Title: `Pump ${(i * 7919) % 100_003}`,
      })),
      AssetModelData: many(20_000, i => ({
        AssetModelDataId: `M${i}`,
        AssetId: `A${i * 5}`,
        AssetAttributeGroups: [{ AssetAttributeGroupId: 'G', AssetAttributes: [] }],
      })),
    },
  },
});
// The records start out in the cloud, so the sync has to end before the database is picked and
// read.
await app.store.dispatch.app.syncApp();
const database = [...app.device.disk.databases.values()].at(-1);

/**
 * A cell without a text, such as that of a missing join partner, is passed on unparsed.
 */
const parse = (rows: unknown[][] = []) =>
  rows.map(row => row.map(text => text && JSON.parse(text as string)));
const contentOf = (id: string) => `(SELECT content FROM record WHERE id = ${id})`;
const texts = `LEFT JOIN AssetTexts t ON t.AssetId = a.AssetId AND t.Language = 'EN'`;

/** The same page with its parents and its classifications, read with nothing around the database. */
function readBare(search: string) {
  // The inner query sorts and limits row ids alone. The long contents are then fetched for 100
  // rows instead of being carried through the sort.
  const rows = parse(
    database?.all(
      `SELECT ${contentOf('i')}, ${contentOf('j')} FROM (SELECT a._id i, t._id j FROM Asset a ${texts}
        WHERE a.AssetId LIKE ?1 OR a.ExternalId LIKE ?1 OR a.MobileIndex LIKE ?1 OR a.Title LIKE ?1 OR t.Title LIKE ?1
        ORDER BY COALESCE(NULLIF(t.Title, ''), a.Title) COLLATE NOCASE LIMIT 100)`,
      [`%${search}%`],
    ),
  );
  // The ids travel as one JSON array, which json_each unfolds, so a single placeholder is enough
  // for any number of them.
  const ids = JSON.stringify(rows.map(([asset]) => asset.AssetId));
  const parents = JSON.stringify(rows.map(([asset]) => asset.SuperiorAssetId));
  const among = 'IN (SELECT value FROM json_each(?))';
  parse(
    database?.all(
      `SELECT ${contentOf('a._id')}, ${contentOf('t._id')} FROM Asset a ${texts} WHERE a.AssetId ${among}`,
      [parents],
    ),
  );
  database?.all(`SELECT SuperiorAssetId FROM Asset WHERE SuperiorAssetId ${among} GROUP BY SuperiorAssetId`, [
    ids,
  ]);
  parse(database?.all(`SELECT ${contentOf('_id')} FROM AssetModelData WHERE AssetId ${among}`, [ids]));
}

async function read(query: AssetListQuery) {
  const found = await queryAssets({ ...toListQuery(query), limit: '0,100' });
  // Fails the bench if the page isn't full, as a fast but empty answer would make the numbers
  // worthless.
  if ((await completeRows(found ?? new Map())).length !== 100) throw new Error('The page is missing.');
}

describe.each([
  ['a page of 100,000 assets', ''],
  ['a search among 100,000 assets', '12'],
])('%s', (_, search) => {
  bench('bare SQL', () => readBare(search));
  bench('asset browser', () => read({ search }));
});
