/*
 * Drives a whole app on a test device against a test cloud, and checks what the user hears and
 * what the device holds when the cloud refuses changes. A test starts the app with the order
 * "pump", records changes as Ada, lets the office act directly on the records of the cloud, and
 * then syncs or uploads. Dialog lines gather in one shared list, so a message that comes twice
 * shows up as an extra entry. The order of steps matters: the office has to act after the app has
 * the records, and before Ada's changes reach the cloud.
 */
import { afterEach, describe, expect, it } from 'vitest';
import { hasUnsentRecords } from '~/device/account';
import { selectOrder } from '~/models/orders/orders';
import { setSelection } from '~/models/orders/selection';
import { SyncManager, SyncType } from '~/platform';
import { type PoolName, schema, sentPools } from '~/schema';
import { accessOf } from '~host/cloud/access';
import { PASSWORD } from '~tests/device';
import { startWithOrder } from '~tests/order';
import { registerDialogs } from '../../dialogs';
import { GlobalContext } from '../../globalContext';
import { logIn } from '../../login';
import { downloadRecords } from '../../sync/download';
import { Api, editRecord, getStored, isDeleted, uploadRecords } from '..';
import { describeRefused } from './describeRefused';

const PUMP = 'pump-ada';
const [ADA, BOB] = ['ada@example.com', 'bob@example.com'];

/**
 * Both are shared by all tests here. Each test has to assign the app, by start() or by itself,
 * because it is stopped after each one.
 */
let app: Awaited<ReturnType<typeof startWithOrder>>;
let told: string[];
afterEach(() => app.stop());

/**
 * A function and not a constant, since every test has a new device with a cloud of its own.
 */
const cloud = () => app.device.cloud.records;

/** The order, its assignment and its status are changed as on the screens. Of all other kinds each has three records. */
const others = sentPools.filter(
  pool => !['WorkOrder', 'WorkOrderSchedulingAssignment', 'Status'].includes(pool),
) as 'Comment'[];
/**
 * Carries the order's id under several field names, so that one object will do for kinds that
 * refer to their order in different ways.
 */
const ofPump = {
  OrderId: 'pump',
  ObjectId: 'pump',
  FromObjectId: 'pump',
  WorkOrderSchedulingAssignmentId: PUMP,
  AssetId: 'meter',
};
const byOffice = (Status = '') => ({ Status, UserId: BOB, TimeStamp: 5 });
/**
 * The key comes after the shared ids and so wins if a kind has one of those fields as its key. The
 * extra fields come last and win over both.
 */
const toRecord = (pool: PoolName, use: string, more = {}) =>
  ({ ...ofPump, [schema[pool].key]: `${pool} ${use}`, ...more }) as never;

/**
 * Puts an "edited" and a "deleted" record of each kind into the cloud before the app starts, so
 * that the device can have them from the beginning. A dialog can tell of several refusals at once,
 * hence the split into lines: the tests compare them one by one.
 */
async function start() {
  const ChangeControl = byOffice();
  const records = others.map(pool => [pool, uses.map(use => toRecord(pool, use, { ChangeControl }))]);
  app = await startWithOrder({ Asset: [{ AssetId: 'meter' }], ...Object.fromEntries(records) });
  told = [];
  registerDialogs({ showModal: ({ children }) => void told.push(...children.split('\n')) });
}

/** The records that differ from what the cloud has for the user. It doesn't matter whether a deleted one is still there. */
async function findDifferent() {
  // Access is worked out anew for each comparison, because the office's acts change who may see
  // what.
  const sees = accessOf(ADA, cloud());
  const found = sentPools.map(async pool => {
    const held: Map<string, object> = await getStored(pool, { deleted: true });
    const theirs = new Map([...cloud().byKey(pool)].filter(([key, record]) => sees(pool, key, record)));
    // The keys of both sides are joined, so that a record is found whether it is missing on the
    // device, missing in the cloud, or different.
    return [...new Set([...held.keys(), ...theirs.keys()])].filter(key => {
      // A missing record and a deleted one both become "[]" and count as equal. Only the outer
      // fields are sorted: the order of fields within a nested object such as ChangeControl still
      // makes a difference.
      const sorted = (record: object = {}) =>
        JSON.stringify(Object.entries(isDeleted(record) ? {} : record).sort());
      return sorted(held.get(key)) !== sorted(theirs.get(key));
    });
  });
  return (await Promise.all(found)).flat();
}

/**
 * The third record of a kind, "new", isn't listed, as the cloud doesn't have it at the start. The
 * test creates it on the device.
 */
const uses = ['edited', 'deleted'];
/**
 * Merges only the outer fields: giving just a UserId keeps the rest of the record, but a given
 * ChangeControl replaces the whole old one.
 */
const put = (pool: PoolName, key: string, more: object) =>
  cloud().put(pool, { ...cloud().get(pool, key), ...more } as never, key);
const change = (more: object) => {
  for (const pool of others) for (const use of uses) put(pool, `${pool} ${use}`, more);
};
/**
 * Unlike remove(), this leaves the record in the cloud with a mark on it. Its time stamp, 6, is
 * above the 5 of the office's other changes.
 */
const deleted = { ChangeControl: { Deleted: 'X', TimeStamp: 6 } };
/**
 * The copy keeps Ada as its user, so the order stays hers under another assignment.
 */
const replaceAssignment = () =>
  put('WorkOrderSchedulingAssignment', 'new', {
    ...cloud().get('WorkOrderSchedulingAssignment', PUMP),
    WorkOrderSchedulingAssignmentId: 'new',
  });

const TAKEN = expect.stringContaining('The office has taken this order back');
const GIVEN = 'This was given to somebody else.';
const DELETED = 'This has been deleted.';
/**
 * For example, line('Comments', DELETED) gives "pump - Mend the pump (Comments): This has been
 * deleted."
 */
const line = (kinds: string, reason: string) => `pump - Mend the pump (${kinds}): ${reason}`;
/** Records of others that the office takes away with the order. Those with pictures are sent later. */
const ALL =
  'Asset, Comments, Spare Parts, Follow-Up-Tasks, Reading, Request, Time Capturing, Tasks, Device Installation';
const WITH_PICTURES = line('Images, Smart Form, Smart Forms', GIVEN);

/** What the office does, and what the user hears of it while the order is open, and after leaving it. */
const acts: Record<string, [act: () => unknown, open: unknown[], left?: unknown[]]> = {
  'gives the order to somebody else': [
    () => put('WorkOrderSchedulingAssignment', PUMP, { UserId: BOB }),
    [TAKEN, line(`${ALL}, Work Order`, GIVEN), WITH_PICTURES],
    [line(`${ALL}, Work Order, Status`, GIVEN), WITH_PICTURES],
  ],
  'deletes the order': [
    () => {
      // Only the assignment and the order go. The records on the order stay in the cloud, which is
      // why most refusals still say that they were given to somebody else.
      cloud().remove('WorkOrderSchedulingAssignment', PUMP);
      cloud().remove('WorkOrder', 'pump');
    },
    [TAKEN, line(ALL, GIVEN), line('Work Order', DELETED), WITH_PICTURES],
    [line(ALL, GIVEN), line('Work Order, Tasks', DELETED), WITH_PICTURES],
  ],
  'marks the order deleted': [
    () => {
      put('WorkOrderSchedulingAssignment', PUMP, deleted);
      put('WorkOrder', 'pump', deleted);
    },
    [TAKEN, line('Work Order', DELETED)],
    [line('Work Order, Tasks', DELETED)],
  ],
  'replaces the assignment': [
    () => {
      // The new assignment is copied from the old one, so this has to come before the removal.
      replaceAssignment();
      cloud().remove('WorkOrderSchedulingAssignment', PUMP);
    },
    [TAKEN],
    [line('Tasks', DELETED)],
  ],
  'marks a replaced assignment deleted': [
    () => {
      // If the old assignment were marked first, the copy would carry the mark, too.
      replaceAssignment();
      put('WorkOrderSchedulingAssignment', PUMP, deleted);
    },
    [TAKEN],
    [line('Tasks', DELETED)],
  ],
  'finishes the order': [
    () =>
      put('Status', PUMP, { ...ofPump, ObjectId: PUMP, MobileStatus: 'FINISHED', ChangeControl: byOffice() }),
    [],
  ],
  'deletes the records': [
    () => {
      for (const pool of others) for (const use of uses) cloud().remove(pool, `${pool} ${use}`);
    },
    [line('Request', DELETED)],
  ],
  'marks the records deleted': [() => change(deleted), [line('Request', DELETED)]],
  'approves the records': [
    () => change({ Remark: 'Checked', ChangeControl: byOffice('APPROVED') }),
    [line('Time Capturing', 'The office has already closed this time.')],
  ],
};

// An act with a single list expects the same lines whether the order is open or was left.
describe.each(Object.entries(acts))('if the office %s', (_, [act, open, left = open]) => {
  it.each([
    ['is open', open],
    ['was left', left],
  ])(
    'while the order %s, the user hears of each refused change once, and the device has what the cloud has',
    async (when, expected) => {
      await start();
      // Offline, the changes wait on the device, so the office's act comes before all of them in
      // the cloud.
      app.device.goOffline();
      const Remark = 'Mine';
      for (const pool of others) {
        await editRecord(pool, `${pool} edited`, { Remark } as never);
        await Api.delete(pool, `${pool} deleted`);
        await Api.patch(pool, toRecord(pool, 'new', { Remark }), `${pool} new`);
      }
      const { orders, status, tasks } = app.store.dispatch;
      await orders.editOrder({ Description: 'Mine' });
      await status.storeStatus({ id: PUMP, status: 'PAUSED' });
      await tasks.createTaskForOrder({ Duration: 0, Title: 'Paint' });
      act();
      // The order has to be left before the device is online again, or the refusals would still
      // meet an open order.
      if (when === 'was left') setSelection();
      app.device.goOnline();
      await app.sync();
      // From here on the order is left in both cases, so the comparison below doesn't depend on
      // what is open.
      setSelection();
      await app.sync();
      expect([told, await findDifferent(), await hasUnsentRecords()]).toEqual([expected, [], false]);
      // The list of lines isn't emptied here: a refusal that is told once more after a restart
      // would make it longer.
      await app.restart();
      await app.sync();
      expect([told, await findDifferent(), await hasUnsentRecords()]).toEqual([expected, [], false]);
    },
  );
});

it('tells only what to do if the refused status is that of an open order', async () => {
  await start();
  acts['gives the order to somebody else']?.[0]();
  await app.store.dispatch.status.storeStatus({ id: PUMP, status: 'PAUSED' });
  // The message is polled for, since it needn't be there yet when the status has been stored. The
  // sync after it shows that nothing follows.
  await expect.poll(() => told).toEqual([TAKEN]);
  await app.sync();
  expect(told).toEqual([TAKEN]);
});

it('tells nothing more if the user adds a task after hearing that the order was taken away', async () => {
  await start();
  acts['replaces the assignment']?.[0]();
  await app.sync();
  await app.store.dispatch.tasks.createTaskForOrder({ Duration: 0, Title: 'Paint' });
  setSelection();
  for (let i = 0; i < 2; i++) await app.sync();
  expect([told, await findDifferent(), await hasUnsentRecords()]).toEqual([[TAKEN], [], false]);
});

it.each([
  ['a change', () => Api.uploadBosToCloud()],
  ['a sync', () => app.store.dispatch.app.syncApp()],
])(
  'an order that left the device after %s leaves the list, too, however long the next upload takes',
  async (_, send) => {
    await start();
    app.device.goOffline();
    await editRecord('TimeConfirmation', 'TimeConfirmation edited', { Text: 'Mine' });
    setSelection();
    acts['gives the order to somebody else']?.[0]();
    app.device.goOnline();
    // Within this test, "line" is the cloud's connection and hides the helper that builds
    // messages.
    const { cloud: line } = app.device;
    let uploads = 0;
    let answer = () => {};
    // Uploads are counted only if the request is one, and only from the second on do they wait:
    // the first gives 1 > 1 and passes, the second gives 2 > 1 and hangs until answer() is called.
    line.delayRequest = request =>
      JSON.stringify(request).includes('create-update-bo') &&
      ++uploads > 1 &&
      new Promise<void>(resolve => {
        answer = resolve;
      });
    const sending = send();
    // The list has to be empty while a second upload is still held up.
    await expect.poll(() => app.store.getState().orders.byId).toEqual({});
    // Removed before the answer, so that no later upload hangs with nobody to release it.
    line.delayRequest = undefined;
    answer();
    await sending;
    await app.sync();
  },
);

it("a refused edit of an order doesn't come back with the order", async () => {
  await start();
  acts['gives the order to somebody else']?.[0]();
  await app.store.dispatch.orders.editOrder({ Description: 'Mine' });
  await expect.poll(() => told).toEqual([TAKEN, line('Work Order', GIVEN)]);
  // The edit must no longer be waiting when the order returns to Ada. Otherwise "Mine" could be
  // sent again and then be accepted.
  await expect.poll(hasUnsentRecords).toBe(false);
  put('WorkOrder', 'pump', { Description: 'Theirs' });
  put('WorkOrderSchedulingAssignment', PUMP, { UserId: ADA });
  await app.sync();
  await app.sync();
  const shown = selectOrder(app.store.getState()).Description;
  expect([cloud().get('WorkOrder', 'pump')?.Description, shown]).toEqual(['Theirs', 'Theirs']);
});

it.each<[PoolName, object]>([
  ['Attachment', { ObjectId: 'pump', ObjectType: 'Ticket' }],
  ['Ticket', { Title: 'Dark hall' }],
])(
  'names the request in whose %s a change was refused, and not the order with the same id',
  async (poolname, record) => {
    // The request gets the id of the order on purpose. A mix-up would show as "pump - Mend the
    // pump" instead of "pump - Dark hall".
    app = await startWithOrder({
      Ticket: [{ TicketId: 'pump', Title: 'Dark hall', OrganizationId: 'north' }],
    });
    const refused = { poolname, key: 'pump', record, reason: DELETED, isOver: true };
    expect(await describeRefused([refused as never])).toEqual([expect.stringMatching(/^pump - Dark hall /)]);
  },
);

it.each([
  ['tells also later of another part', ['Part 11 is locked.', 'Part 11 is locked.', 'Part 12 is locked.'], 1],
  ['tells of a closed order only once', ['Closed at 10:01.', 'Closed at 10:02.', 'Closed at 10:02.'], 0],
])('%s if the cloud names nothing', async (_, [reason, again, other], lines) => {
  app = await startWithOrder();
  const toRefused = (key: string, reason = '') => ({
    poolname: 'ProductConfirmation' as const,
    key,
    stamp: 1,
    record: { OrderId: 'pump' },
    reason,
    isOver: false,
    isUnnamed: true,
  });
  // This first call has to come before the next, which depends on what was told here.
  expect(await describeRefused([toRefused('a', reason)])).toHaveLength(1);
  const news = [toRefused('b', other)];
  // In the first case b speaks of part 12 while a still says part 11, so one line is told. In the
  // second both say 10:02, and nothing is, although a was told with 10:01.
  expect(await describeRefused(news, [toRefused('a', again), ...news])).toHaveLength(lines);
});

it('sends a new record again that the cloud has refused for now', async () => {
  await start();
  app.device.cloud.refuse.note = 422;
  await Api.patch('Comment', toRecord('Comment', 'new'), 'note');
  for (let i = 0; i < 3; i++) await app.sync();
  // Three syncs give one line only, and the comment still waits to be sent.
  expect([told, await hasUnsentRecords()]).toEqual([[line('Comments', 'The office refuses this.')], true]);
  app.device.cloud.refuse = {};
  await app.sync();
  expect([cloud().get('Comment', 'note')?.ObjectId, await hasUnsentRecords()]).toEqual(['pump', false]);
});

it('a refused new order stays until its user rejects it, and all else that was recorded on it is sent', async () => {
  await start();
  const Permissions = [{ Name: 'REJECT_WORKORDER', Level: 2 }] as const;
  put('RoleAssignment', 'anything', { IsAdmin: false, Permissions });
  const { dispatch, getState } = app.store;
  app.device.goOffline();
  const asked = { Title: 'Leak', OrderTypeId: 'REPAIR', StartDate: 1, images: [], hasDirectProcessing: true };
  const { OrderId = '' } = (await dispatch.orders.createWorkOrder(asked)) as { OrderId?: string };
  const assignments = Object.values(getState().workOrderSchedulingAssignment.byId);
  // The new order's assignment is found through its OrderId, as its own id is needed for the
  // selection and for the rejection.
  const id = assignments.find(held => held.OrderId === OrderId)?.WorkOrderSchedulingAssignmentId ?? '';
  dispatch.orders.setSelectedId(OrderId);
  dispatch.workOrderSchedulingAssignment.setSelectedId(id);
  app.device.goOnline();
  for (let i = 0; i < 3; i++) await app.sync();
  expect([Object.keys(getState().orders.byId), told.length]).toEqual([['pump', OrderId], 1]);

  // Offline again, so that the comment and the rejection are both recorded, and the order left,
  // before anything is sent.
  app.device.goOffline();
  await dispatch.comments.addComment({ comment: 'Wet', CommentType: 'NOTE' });
  await dispatch.status.storeStatus({ id, status: 'REJECTED' });
  setSelection();
  app.device.goOnline();
  for (let i = 0; i < 2; i++) await app.sync();
  expect([Object.keys(getState().orders.byId), told.length, await hasUnsentRecords()]).toEqual([
    ['pump'],
    1,
    false,
  ]);
  // The comment has reached the cloud although its order was refused.
  expect(
    cloud()
      .list('Comment')
      .map(({ Text }) => Text),
  ).toContain('Wet');
  expect([await Api.count('WorkOrder'), await Api.count('WorkOrderSchedulingAssignment')]).toEqual([1, 1]);
});

describe('a time that the office has approved before the user has changed it', () => {
  const TIME = 'TimeConfirmation edited';
  const CLOSED = line('Time Capturing', 'The office has already closed this time.');
  const edit = (Text: string) => editRecord('TimeConfirmation', TIME, { Text });
  const approve = () =>
    put('TimeConfirmation', TIME, { Text: 'Theirs', ChangeControl: byOffice('APPROVED') });
  const held = async () => (await Api.getOrThrow('TimeConfirmation', TIME))?.Text;

  // Uploads without a download. The user has then heard of the refusal, but the device still holds
  // the refused text, which is where the tests below begin.
  async function startRefused() {
    await start();
    await edit('Mine');
    approve();
    expect(await uploadRecords()).toMatchObject({ hasOver: true });
    expect([told, await held()]).toEqual([[CLOSED], 'Mine']);
  }
  // With a download passed in, the same run can also fetch the office's version in place of the
  // refused one.
  const upload = () => uploadRecords(undefined, false, downloadRecords);

  it('is sent again if the user has changed it once more, and the user hears of that, too', async () => {
    await startRefused();
    const { cloud: line } = app.device;
    // The user types while the cloud answers.
    line.delay = async ({ path }) => {
      // Cleared first, so that the edit happens once and its own requests aren't caught here.
      line.delay = undefined;
      if (path === 'integrations') await edit('Mine again');
    };
    await upload();
    // The download of this run must not replace the newer edit. The next upload sends that edit
    // and has it refused, which makes the second line, and only the third brings the office's
    // text.
    expect([told.length, await held()]).toEqual([1, 'Mine again']);
    await upload();
    expect([told.length, await held()]).toEqual([2, 'Mine again']);
    await upload();
    expect([told.length, await held()]).toEqual([2, 'Theirs']);
  });

  it('stays on the screen until a download brings it, and is not sent meanwhile', async () => {
    await startRefused();
    app.device.broken.add('startSync');
    await upload();
    await app.restart();
    // The refused text is still shown after the restart, but no longer counts as unsent.
    expect([await held(), await hasUnsentRecords()]).toEqual(['Mine', false]);
    app.device.broken.clear();
    await app.sync();
    expect([await held(), told]).toEqual(['Theirs', [CLOSED]]);
  });

  it('comes with the next sync if another download has passed it by', async () => {
    await startRefused();
    // The download comes between the two pieces of the upload.
    await Api.patch('Comment', toRecord('Comment', 'long', { Text: '.'.repeat(300_000) }), 'Comment long');
    const { cloud: line } = app.device;
    let download: Promise<void> | undefined;
    line.delay = () => {
      // Starts one download however many requests pass, and doesn't return it, so the upload isn't
      // held up by it.
      download ??= SyncManager.startSync(SyncType.DownloadBusinessObjectsOnly);
    };
    await upload();
    await download;
    expect(await held()).toBe('Mine');
    await app.sync();
    await app.sync();
    expect([await held(), await hasUnsentRecords(), told]).toEqual(['Theirs', false, [CLOSED]]);
  });

  it('comes at last, whenever the app is closed, and the user always hears of it', async () => {
    await start();
    let isAlive = false;
    // Each round lets the app make one more write before it is killed, beginning with 0, until a
    // sync ends with the app alive. So the app is closed once at each write on the way.
    for (let writes = 0; !isAlive; writes++) {
      // Takes back the approval of the round before, so that the device begins again with a time
      // that can be edited.
      put('TimeConfirmation', TIME, { ChangeControl: byOffice() });
      await app.sync();
      told = [];
      await edit('Mine');
      approve();
      app.device.killAfter(writes);
      await app.sync().catch(() => undefined);
      // Has to be read before the restart, which brings the app back.
      isAlive = app.device.isAlive();
      await app.restart();
      await app.sync();
      await app.sync();
      // Only the first line is compared: if the app was killed after telling but before noting it,
      // the user can hear the same again.
      expect([await held(), await hasUnsentRecords(), told[0]]).toEqual(['Theirs', false, CLOSED]);
    }
  });

  it('is told after the next login if the cloud refuses it during a logout', async () => {
    await start();
    await edit('Mine');
    approve();
    const login = { email: ADA, password: PASSWORD };
    await app.store.dispatch.app.logoutUser();
    // Nothing is told during the logout itself. The line has to come after the next login.
    expect(told).toEqual([]);
    await logIn(login);
    await app.sync();
    expect([await held(), told]).toEqual(['Theirs', [CLOSED]]);
  });

  it('comes at once if the user has heard of it before the app was closed', async () => {
    await start();
    await edit('Mine');
    approve();
    // Read after the edit, since the note has to match the time stamp of the change that gets
    // refused.
    const stamp = (await Api.getOrThrow('TimeConfirmation', TIME))?.ChangeControl?.TimeStamp;
    const known = { [`TimeConfirmation ${TIME}`]: `${stamp} The office has already closed this time.` };
    // Stands for an app that was closed right after telling: the note holds the time stamp and the
    // reason under the kind and key of the record. One sync then brings the office's text without
    // another message.
    await GlobalContext.write(`refused~${ADA}`, known);
    await app.sync();
    expect([await held(), told]).toEqual(['Theirs', []]);
  });
});
