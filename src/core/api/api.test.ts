/*
 * Tests reading, joining, writing and deleting records through `Api`, against an app that each
 * test starts with its own records. The test fills `app` first, calls `Api` next, and `afterEach`
 * stops the app again. Failures of the device are brought about by naming its functions in
 * `app.device.broken`.
 */
import { afterEach, expect, it } from 'vitest';
import type { PoolName } from '~/schema';
import { startApp } from '~tests/app';
import { Api, type ApiQuery, editRecord, orThrow } from '.';

let app: Awaited<ReturnType<typeof startApp>>;
afterEach(() => app.stop());

const deleted = { ChangeControl: { Deleted: 'X' } };
/**
 * A failed read gives undefined, which becomes an empty list here.
 */
const keys = async (pool: PoolName, query: ApiQuery = {}) => [...((await Api.get(pool, query)) ?? []).keys()];

it('leaves out records marked deleted, unless the query includes them', async () => {
  app = await startApp({
    records: {
      Comment: [
        { CommentId: 'live', ObjectId: 'order' },
        { CommentId: 'gone', ObjectId: 'order', ...deleted },
      ],
    },
  });
  // The OR matters. A condition on deletion that was appended without brackets would bind only to
  // the second half, and 'gone' would come through the first.
  const selection = 'ObjectId = ? OR ObjectId = ?';
  expect(await keys('Comment')).toEqual(['live']);
  expect(await keys('Comment', { selection, selectionArgs: ['order', ''] })).toEqual(['live']);
  expect(await keys('Comment', { deleted: true })).toEqual(['live', 'gone']);
  // Asked for by its key, a deleted record is found, and `count` includes it as well.
  expect(await Api.get('Comment', 'gone')).toMatchObject(deleted);
  expect(await Api.count('Comment')).toBe(2);
});

it('joins pools, and keeps rows for which a left join found nothing', async () => {
  app = await startApp({
    records: {
      Status: [
        { StatusId: 'a', StatusCategoryTypeId: 'open' },
        { StatusId: 'b', StatusCategoryTypeId: 'old' },
        { StatusId: 'c', StatusCategoryTypeId: 'unknown' },
        { StatusId: 'd', StatusCategoryTypeId: 'open', ...deleted },
      ],
      StatusCategoryType: [{ StatusCategoryTypeId: 'open' }, { StatusCategoryTypeId: 'old', ...deleted }],
    },
  });
  const column = 'StatusCategoryTypeId';
  const rows = await Api.get('Status', {
    joins: [
      `LEFT JOIN ${Api.getTableName('StatusCategoryType')} ON ${Api.getTableName('Status', column)} = ${Api.getTableName('StatusCategoryType', column)}`,
    ],
    relevantPoolJoins: ['Status', 'StatusCategoryType'],
    orderBy: `${Api.getTableName('Status', 'StatusId')} desc`,
  });
  // Row d is deleted itself, and b is left out because its category is. For c there is no category
  // at all, so it stays with an undefined id.
  expect(Array.from(rows ?? [], ([key, row]) => [key, row.StatusCategoryType.StatusCategoryTypeId])).toEqual([
    ['c', undefined],
    ['a', 'open'],
  ]);
});

it('stamps records that the device writes, and keeps a stamp that the record already has', async () => {
  app = await startApp({ records: { ProductStock: [{ ProductStockId: 'seals' }] } });
  const own = { ChangeControl: { Source: 'CLO' } };

  expect(await Api.patch('Comment', { Text: 'leaks' }, 'new')).toBe('new');
  expect(await Api.patch('Comment', own, 'own')).toBe('own');
  expect(await Api.delete('Comment', 'own')).toBe(true);
  // Deleting what doesn't exist succeeds and must not create a record; the count of 2 below shows
  // that.
  expect(await Api.delete('Comment', 'nowhere')).toBe(true);
  expect(await Api.delete('ProductStock', 'seals')).toBe(true);

  const stamp = { Source: 'MOB', TempId: 'new', UserId: 'ada@example.com', Deleted: '' };
  expect(Object.fromEntries((await Api.get('Comment', { deleted: true })) ?? [])).toMatchObject({
    new: { Text: 'leaks', ChangeControl: stamp },
    own: { ChangeControl: { ...stamp, TempId: 'own', Deleted: 'X' } },
  });
  expect(await Api.count('Comment')).toBe(2);
  // The stock is really removed, while the deleted comment stays as a record marked X.
  expect(await Api.count('ProductStock')).toBe(0);
});

it.each<[string, () => Promise<unknown>, form?: (time: number) => unknown]>([
  ['edited', () => editRecord('Status', 'a', { Text: 'new' }, {})],
  ['replaced', () => Api.patch('Status', { StatusId: 'a' }, 'a')],
  ['deleted', () => Api.delete('Status', 'a')],
  ['sent with a text as its stamp, and edited,', () => editRecord('Status', 'a', { Text: 'new' }), String],
])('gives a record that is %s a later stamp, even if the clock was set back', async (_, change, form) => {
  // An hour ahead of the clock, so the present time would be an earlier stamp. The old one plus 1
  // is expected instead, also where it came as a text, to which a bare + would append the digit.
  const time = Date.now() + 3_600_000;
  const TimeStamp = (form?.(time) ?? time) as number;
  app = await startApp({ records: { Status: [{ StatusId: 'a', ChangeControl: { TimeStamp } }] } });
  await change();
  expect((await Api.get('Status', 'a'))?.ChangeControl?.TimeStamp).toBe(time + 1);
});

it("reports failed reads and writes, and doesn't overwrite a record that it could not read", async () => {
  app = await startApp({ records: { Comment: [{ CommentId: 'kept' }] } });
  const { broken, errors } = app.device;

  broken.add('queryBusinessObjects').add('queryBusinessObject').add('insertOrUpdateBusinessObject');
  expect(await Api.get('Comment')).toBeUndefined();
  await expect(Api.getOrThrow('Comment')).rejects.toContain('broken');
  expect(await Api.patch('Comment', {}, 'lost')).toBeUndefined();
  await expect(orThrow(Api.patch('Comment', {}, 'lost'))).rejects.toThrow();
  expect(errors.join()).toContain('Cannot insert data with key lost');

  // Writing works again but reading doesn't. `delete` has to give up here, since it can't know
  // what the record held.
  broken.delete('insertOrUpdateBusinessObject');
  expect(await Api.delete('Comment', 'kept')).toBe(false);
  broken.clear();
  // The list leaves out deleted records, so finding this one proves that it wasn't marked either.
  expect(await keys('Comment')).toEqual(['kept']);
});
