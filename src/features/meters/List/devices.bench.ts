/*
 * Measures how long the first 50 devices take to read out of 100,000 assets, through the query of
 * the device list and with plain SQL on the same database. The app is started and synced once,
 * before any measuring, so the seeding doesn't count. The difference between the two times is what
 * the app adds around the database.
 */
import { bench, describe } from 'vitest';
import { Api } from '~/core/api';
import { startApp } from '~tests/app';
import { toDeviceQuery } from './useDevices';

const many = <Made>(count: number, make: (index: number) => Made) =>
  Array.from({ length: count }, (_, index) => make(index));

/**
 * Ready devices have an odd index and gas devices a multiple of 3, so 3, 9, 15 and so on fit the
 * query, 16,667 in all. The serial numbers jump: index 1 gives GM-7919, and index 13 wraps around
 * to GM-2944.
 */
const app = await startApp({
  cloud: {
    records: {
      Asset: many(100_000, i => ({
        AssetId: `A${i}`,
        Type: 'ASSET',
        // Every second device lies ready, and a third of these are for gas.
        AssetStatusId: i % 2 ? 'I0184' : 'I0185',
        Metering: { Division: { DivisionId: i % 3 ? 'W' : 'G' } },
        // The numbers are in another order than the assets, so that they have to be sorted.
        SerialNumber: `GM-${(i * 7919) % 100_003}`,
        Description: 'x'.repeat(500),
      })),
      AssetTexts: many(100_000, i => ({
        AssetTextId: `A${i}~EN`,
        AssetId: `A${i}`,
        Language: 'EN',
        Title: `Gas meter ${i}`,
      })),
    },
  },
});
await app.store.dispatch.app.syncApp();
const database = [...app.device.disk.databases.values()].at(-1);

/** The same page, read with nothing around the database. */
function readBare(search: string) {
  const rows = database?.all(
    `SELECT (SELECT content FROM record WHERE id = i), (SELECT content FROM record WHERE id = j)
      FROM (SELECT a._id i, t._id j FROM Asset a
        LEFT JOIN AssetTexts t ON t.AssetId = a.AssetId AND t.Language = 'EN'
        WHERE a.Type = 'ASSET' AND a.AssetStatusId = 'I0184' AND a.DivisionId = 'G' AND (a.AssetId LIKE ?1
          OR a.ExternalId LIKE ?1 OR a.SerialNumber LIKE ?1 OR a.MobileIndex LIKE ?1 OR t.Title LIKE ?1)
        ORDER BY a.SerialNumber COLLATE NOCASE LIMIT 50)`,
    [`%${search}%`],
  );
  // Parsing is part of the work to compare. The second text is null where the join finds no title.
  for (const row of rows ?? []) for (const text of row) if (text) JSON.parse(text as string);
}

async function read(search: string) {
  // A3 is ready and for gas, so leaving it out really removes a match.
  const all = { sort: '', orderBy: 'asc', divisionId: 'G', taken: ['A3'] } as const;
  const query = toDeviceQuery({ ...all, taken: [...all.taken], search });
  const rows = await Api.getOrThrow('Asset', { ...query, limit: '0,50' });
  // An empty page would be read quickly and give a meaningless time.
  if (!rows.size) throw new Error('The page is missing.');
}

// "meter" is in the title of each asset, while "4711" matches only where these digits occur in an
// id, a serial number or a title.
describe.each([
  ['few matches', '4711'],
  ['many matches', 'meter'],
])('a search for devices among 100,000 assets, %s', (_, search) => {
  bench('bare SQL', () => readBare(search));
  bench('device list', () => read(search));
});
