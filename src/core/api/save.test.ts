import { afterEach, expect, it, test } from 'vitest';
import { DataManager } from '~/platform';
import { startApp } from '~tests/app';
import { GlobalContext } from '../globalContext';
import { Api, changeOf, editRecord, removalOf, save, variableOf, watchWrites } from '.';

let app: Awaited<ReturnType<typeof startApp>>;
afterEach(() => app.stop());

const start = () =>
  startApp({
    records: {
      Comment: [{ CommentId: 'old', Text: 'Seal is worn', ChangeControl: { Source: 'BAC', TimeStamp: 5 } }],
      Attachment: [{ DocumentId: 'picture', Data: 'a worn seal', Description: 'Seal' }],
      ProductStock: [{ ProductStockId: 'seals', Batches: [{ Stock: 10 }] }],
    },
  });

/** Changes a record, adds, marks and removes one, and changes a variable. */
const changes = () => [
  changeOf('Comment', 'old', ({ Text }) => ({ Text: `${Text}, replaced` })),
  changeOf('Comment', 'new', { Text: 'Done' }, { CommentId: 'new' }),
  removalOf('Attachment', 'picture'),
  removalOf('ProductStock', 'seals'),
  variableOf('timer', { orderId: 'pump' }),
];

async function read() {
  const pools = ['Comment', 'Attachment', 'ProductStock'] as const;
  const records = await Promise.all(pools.map(pool => Api.getOrThrow(pool, { deleted: true })));
  return JSON.stringify([records.map(found => [...found]), await GlobalContext.read('timer')]);
}

test('a save is stored whole or not at all, whenever the app is closed', async () => {
  app = await start();
  const before = await read();
  const ends: boolean[] = [];
  for (let writes = 0; !ends.at(-1); writes++) {
    app.device.killAfter(writes);
    const isStored = await save(changes()).then(
      () => true,
      () => false,
    );
    await app.restart();
    ends.push(isStored);
    if (!isStored) expect(await read()).toBe(before);
  }
  expect(ends).toHaveLength(8);
  expect(await read()).toContain('Seal is worn, replaced');
  expect(await Api.get('Attachment')).toEqual(new Map());
});

test('a save that fails changes nothing, and the next one starts from the earlier versions', async () => {
  app = await start();
  const before = await read();
  for (let write = 1; write <= 7; write++) {
    app.device.failAt(write);
    await expect(save(changes())).rejects.toThrow('Not stored.');
    expect(await read()).toBe(before);
  }
  await save(changes());
  expect((await Api.get('Comment', 'old'))?.Text).toBe('Seal is worn, replaced');
});

it('succeeds if the single value is stored, although the host has failed after that', async () => {
  app = await start();
  for (const change of changes()) {
    app.device.failAt(1, true);
    await save([change]);
  }
  expect(await read()).toContain('Seal is worn, replaced');
});

it("shows and sends nothing of a save that can't be undone yet, and stores nothing before", async () => {
  app = await start();
  app.device.killAfter(4);
  await expect(save(changes())).rejects.toThrow();
  const { broken, requests } = app.device;
  broken.add('insertOrUpdateBusinessObject').add('deleteBusinessObject');
  await app.restart();

  expect([...(await Api.getOrThrow('Comment')).values()].map(({ Text }) => Text)).toEqual(['Seal is worn']);
  expect(await Api.get('Comment', 'new')).toBeUndefined();
  await Api.uploadBosToCloud();
  expect(requests).toEqual([]);
  await expect(editRecord('Comment', 'other', { Text: 'Other' }, {})).rejects.toThrow();
  broken.clear();
  await editRecord('Comment', 'other', { Text: 'Other' }, {});
  expect([...(await Api.getOrThrow('Comment')).keys()]).toEqual(['old', 'other']);
});

it("keeps what was changed since, and waits for its user's return", async () => {
  app = await start();
  app.device.killAfter(4);
  await expect(save(changes())).rejects.toThrow();
  await app.device.restart();
  // As if the office had answered before the next start.
  const newer = {
    CommentId: 'new',
    Text: 'Checked',
    ChangeControl: { Source: 'BAC', TimeStamp: Date.now() + 9 },
  };
  await DataManager.insertOrUpdateBusinessObject('Comment', null, 'new', newer);
  app.store.dispatch.app.setUser({ Email: 'bob@example.com' });
  expect(await GlobalContext.read('save~ada@example.com')).toHaveLength(5);
  app.store.dispatch.app.setUser({ Email: 'ada@example.com' });
  expect(await read()).toContain('Checked');
  expect(await GlobalContext.read('save~ada@example.com')).toBeUndefined();
});

it("keeps the office's changes that are downloaded during a save", async () => {
  app = await start();
  const ChangeControl = { Source: 'BAC', TimeStamp: 6 };
  const downloaded = { CommentId: 'old', Text: 'Seal is worn', CommentType: 'URGENT', ChangeControl };
  const finish = changeOf('Comment', 'old', held => {
    if (!held.CommentType) void DataManager.insertOrUpdateBusinessObject('Comment', null, 'old', downloaded);
    return { Text: 'Replaced' };
  });
  await save([finish, removalOf('Attachment', 'picture')]);
  expect(await Api.get('Comment', 'old')).toMatchObject({ Text: 'Replaced', CommentType: 'URGENT' });
});

it('tells lists about a save at its end, and answers no half of it meanwhile', async () => {
  app = await start();
  const heard: string[] = [];
  const stop = watchWrites(source => void heard.push(source));
  const reads = [Api.get('Comment')];
  const saving = save(changes()).finally(() => reads.push(Api.get('Comment')));
  for (let i = 0; i < 20; i++) {
    await new Promise(resolve => setTimeout(resolve));
    reads.push(Api.get('Comment'));
  }
  await saving;
  stop();
  const found = (await Promise.all(reads)).map(records =>
    [...(records?.values() ?? [])].map(({ Text }) => Text).join(),
  );
  expect(new Set(found)).toEqual(new Set(['Seal is worn', 'Seal is worn, replaced,Done']));
  expect(heard).toEqual(['Comment', 'Comment', 'Attachment', 'ProductStock', 'timer']);
});
