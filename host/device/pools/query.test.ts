/*
 * Checks how queries of the app are turned into SQL and their rows back into records. Most tests
 * share one device, which is filled once and then only read, and ask it through DataManager. The
 * last test works on the pools directly, because it has to change a table between two starts.
 */
import { beforeAll, describe, expect, test } from 'vitest';
import { type BOQuery, BOQueryBuilder, DataManager } from '~/platform';
import type { Pool } from '~/schema';
import { startDevice } from '~tests/device';
import { createMemoryDisk } from '../disk';
import { createPools } from '.';

beforeAll(async () => {
  // The values are chosen so that text and numbers sort differently: by size the dates are 80,
  // 900, 1000, but as text 1000 would come first. A3 has no text at all and A1 has two, which the
  // joins below rely on.
  await startDevice({
    records: {
      WorkOrder: [
        { OrderId: '20', StartDate: 900, Title: 'Pump leaks', ExtensionFieldOne: ['north'] },
        { OrderId: '3', StartDate: 1000, Title: '100 % humidity', ExtensionFieldOne: ['south'] },
        { OrderId: '100', StartDate: 80, Title: 'Pump noisy', ExtensionFieldOne: ['north'], Tags: [] },
      ],
      StatusCategoryType: [
        { StatusCategoryTypeId: 'OPEN', IsActive: true },
        { StatusCategoryTypeId: 'GONE', IsActive: false },
      ],
      ReadingNote: [{ ReadingNoteId: 'N', Language: 'EN', IsDeviceReplacement: 1 }],
      Asset: [
        { AssetId: 'A1', Title: 'Pump', SuperiorAssetId: 'A2' },
        { AssetId: 'A2', Title: 'Cellar' },
        { AssetId: 'A3', Title: 'Roof' },
      ],
      AssetTexts: [
        { AssetTextId: 'T1', AssetId: 'A1', Language: 'EN', Title: 'Zulu pump' },
        { AssetTextId: 'T2', AssetId: 'A1', Language: 'DE', Title: 'Pumpe' },
        { AssetTextId: 'T3', AssetId: 'A2', Language: 'EN', Title: 'Alpha cellar' },
      ],
    },
  });
});

/**
 * The parts replace the builder's defaults. The answer is spread into pairs of key and record, so
 * that tests also see its order.
 */
const query = async (pool: Pool, parts: Partial<BOQuery>) => [
  ...(await DataManager.queryBusinessObjects({ ...new BOQueryBuilder(pool).build(), ...parts })),
];

/**
 * The language is a condition of the join, not of the selection. An asset without an English text
 * therefore stays in the answer, with nothing joined to it.
 */
const texts = `LEFT JOIN "AssetTexts" ON "AssetTexts".AssetId = "Asset".AssetId AND "AssetTexts".Language = 'EN'`;

describe('a query', () => {
  // Each row has a title, a pool, the parts of the query and the expected keys. Without a
  // requested order the rows come by id, here the order in which the records are listed above: the
  // keys 100 and 20 are answered as 20, 100. In the list of dates, the question mark inside the
  // quotes takes no value, the first placeholder gets 1000, the list gets 80 and 900 as one JSON
  // text, and the last gets 20, which leaves order 100. For the group of two orders SQLite may
  // take the id from either, so both keys are right.
  test.each<[string, Pool, Partial<BOQuery>, string[]]>([
    ['answers in the order asked for', 'WorkOrder', { orderBy: 'OrderId desc' }, ['3', '20', '100']],
    ['sorts dates by size', 'WorkOrder', { orderBy: 'StartDate asc' }, ['100', '20', '3']],
    [
      'compares dates bound as text by size',
      'WorkOrder',
      { selection: 'StartDate > ?', selectionArgs: ['85'] },
      ['20', '3'],
    ],
    [
      'binds a list',
      'WorkOrder',
      { selection: 'OrderId IN (?, ?)', selectionArgs: ['3', '100'] },
      ['3', '100'],
    ],
    [
      'binds a list of dates as text between other values',
      'WorkOrder',
      {
        selection: `Title <> 'Why?' AND StartDate <> ? AND StartDate IN (?, ?) AND OrderId <> ?`,
        selectionArgs: [1000, '80', '900', '20'],
      },
      ['100'],
    ],
    [
      'takes a value with quotes as it is',
      'WorkOrder',
      { selection: 'Title = ?', selectionArgs: [`' OR 1 = 1 --`] },
      [],
    ],
    [
      'combines an OR condition with a key',
      'WorkOrder',
      { selection: 'OrderId = ? OR OrderId = ?', selectionArgs: ['3', '20'], key: '3' },
      ['3'],
    ],
    [
      'finds flags by their text',
      'StatusCategoryType',
      { selection: 'IsActive = ?', selectionArgs: ['true'] },
      ['OPEN'],
    ],
    [
      'finds the notes for device replacements',
      'ReadingNote',
      { selection: 'IsDeviceReplacement = 1' },
      ['N'],
    ],
    ['compares with IS', 'Asset', { selection: 'SuperiorAssetId IS ?', selectionArgs: ['A2'] }, ['A1']],
    ['takes a page', 'WorkOrder', { orderBy: 'StartDate', limit: '1, 1' }, ['20']],
    ['finds records by their keys', 'WorkOrder', { keys: ['100', '20'] }, ['20', '100']],
    [
      'filters and sorts by joined columns',
      'Asset',
      {
        joins: [texts],
        selection: '"AssetTexts".Title LIKE ?',
        selectionArgs: ['%l%'],
        orderBy: '"AssetTexts".Title desc',
      },
      ['A1', 'A2'],
    ],
    [
      'groups',
      'WorkOrder',
      { groupBy: 'ExtensionFieldOne', having: 'COUNT(*) > 1' },
      [expect.stringMatching('20|100')],
    ],
  ])('%s', async (_, pool, parts, keys) => {
    expect((await query(pool, parts)).map(([key]) => key)).toEqual(keys);
  });

  test('answers a joined row as one record for each pool, which is empty if none was found', async () => {
    // The limit skips A1 and takes two rows. A3 has no joined text, so its content is null, which
    // toRecords turns into an empty record.
    expect(await query('Asset', { joins: [texts], orderBy: '"Asset".AssetId', limit: '1,2' })).toEqual([
      [
        'A2',
        {
          Asset: { AssetId: 'A2', Title: 'Cellar' },
          AssetTexts: expect.objectContaining({ AssetTextId: 'T3' }),
        },
      ],
      ['A3', { Asset: { AssetId: 'A3', Title: 'Roof' }, AssetTexts: {} }],
    ]);
    // Only A3 lacks an English text. The count uses the same joins and conditions as a query.
    expect(
      await DataManager.countBusinessObjects({
        poolname: 'Asset',
        joins: [texts],
        selection: '"AssetTexts".Title IS NULL',
      } as never),
    ).toBe(1);
  });

  // Distinct columns become a GROUP BY, so three orders give two rows. The values are cut from the
  // record's JSON, not taken from the pool's table, so a list is still a list.
  test('answers distinct values in the form that they have in the record', async () => {
    const rows = await query('WorkOrder', {
      columns: ['ExtensionFieldOne'],
      distinct: true,
      orderBy: 'ExtensionFieldOne',
    });
    expect(rows.map(([, record]) => record)).toEqual([
      { ExtensionFieldOne: ['north'] },
      { ExtensionFieldOne: ['south'] },
    ]);
  });

  test('fails for a column that the pool lacks', async () => {
    // SQLite rejects the unknown column in the selection, while cutter rejects the one in the
    // columns before any SQL runs. Both use the same words, so the app sees one kind of failure.
    for (const parts of [{ selection: 'Colour = 1' }, { columns: ['Colour'] }]) {
      const failure: string = await query('WorkOrder', parts).catch(error => error);
      expect(JSON.parse(failure)).toEqual({
        ErrorCode: 0,
        ErrorMessage: expect.stringContaining('no such column: Colour'),
      });
    }
  });
});

test('a table from an older version gets its new columns, filled from the records', async () => {
  const sql = await createMemoryDisk().open('user');
  createPools(sql).write('Asset', 'A1', { AssetId: 'A1', Title: 'Pump' });
  // Makes the table differ from the schema, as an older one would. SQLite refuses to drop an
  // indexed column, and Title has no index.
  sql.run('ALTER TABLE "Asset" DROP COLUMN "Title"');
  const found = { ...new BOQueryBuilder('Asset').build(), selection: 'Title = ?', selectionArgs: ['Pump'] };
  // The second createPools finds that the table's SQL has changed, creates it anew and fills it
  // from the stored content. Without that the query would fail for lack of the column.
  expect(
    createPools(sql)
      .select(found)
      .rows.map(([key]) => key),
  ).toEqual(['A1']);
});
