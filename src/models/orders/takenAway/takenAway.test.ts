/*
 * Plays the office and the user against each other: the office changes records directly in the
 * simulated cloud, the user acts through the app's store, and a sync lets the two meet. The tests
 * compare three places that can disagree, namely the store, the database on the device behind
 * `Api`, and the cloud's records. What they pin down is that work on an order survives its loss
 * until the user leaves it with `setSelection()`, and that a status set after the loss waits until
 * the order is given back. The order of steps matters throughout, since a status stored before the
 * change of owner counts differently from one stored after it.
 */
import { afterEach, expect, it } from 'vitest';
import { Api, save } from '~/core/api';
import { registerDialogs } from '~/core/dialogs';
import { GlobalContext } from '~/core/globalContext';
import { ESync } from '~/core/sync';
import { loadSynced } from '~/core/sync/synced';
import { type MobileStatuses, type RecordOf, schema, sentPools } from '~/schema';
import { startWithOrder } from '~tests/order';
import { ownerColumns } from '../inWork/noted';
import { takePoolOrder } from '../poolOrder';
import { setSelection } from '../selection';

/**
 * This is the id of the assignment and also of its status record, while the order itself is
 * "pump". Statuses and the selection take the assignment's id, whereas `orders.selectedId` and the
 * comments go by the order's.
 */
const PUMP = 'pump-ada';
const ada = 'ada@example.com';

let app: Awaited<ReturnType<typeof startWithOrder>>;
afterEach(() => app.stop());

/**
 * Reads the store anew at each call, since a state kept from before a dispatch or sync would still
 * show the old values.
 */
const state = () => app.store.getState();
const texts = () => Object.values(state().comments.data.pump ?? {}).map(({ Text }) => Text);
const inCloud = (pool: 'Comment' | 'FollowUpTask') =>
  app.device.cloud.records.list(pool).map(({ Text }) => Text);

/**
 * Replaces only the owner and keeps the other fields, such as the tasks, as the cloud has them at
 * that moment. The sync is part of it, so the device has heard of the new owner once the promise
 * resolves.
 */
const giveTo = (UserId: string) => {
  const { records } = app.device.cloud;
  const held = records.get('WorkOrderSchedulingAssignment', PUMP);
  records.put('WorkOrderSchedulingAssignment', { ...held, UserId });
  return app.sync();
};

/**
 * Neither way syncs by itself, so each test decides when the device learns of it. The first leaves
 * the order and the assignment in the cloud, the second removes both, so a test that wants to give
 * the order back must copy them beforehand.
 */
const takeAway: [string, () => unknown][] = [
  [
    'gives to somebody else',
    () => {
      const { records } = app.device.cloud;
      const held = records.get('WorkOrderSchedulingAssignment', PUMP);
      records.put('WorkOrderSchedulingAssignment', { ...held, UserId: 'bob@example.com' });
    },
  ],
  [
    'deletes',
    () => {
      const { records } = app.device.cloud;
      records.remove('WorkOrderSchedulingAssignment', PUMP);
      records.remove('WorkOrder', 'pump');
    },
  ],
];

it.each(takeAway)(
  'an order that the office %s stays until the user has left it, and all work on it is sent',
  async (_, take) => {
    app = await startWithOrder({
      MobileSettings: [
        {
          MobileSettingsId: 'all',
          Organizations: ['north'],
          AutoTimeConfirmationCreation: { IsVisible: true },
        },
      ],
    });
    // Collects the title of each dialog, so that comparing the whole list also shows that none
    // came twice. `void` keeps the callback from returning the new length of the list.
    const shown: string[] = [];
    registerDialogs({ showModal: ({ title }) => void shown.push(title) });
    await app.store.dispatch.status.storeStatus({ id: PUMP, status: 'IN_PROGRESS' });
    await app.store.dispatch.comments.addComment({ comment: 'Opened it', CommentType: 'NOTE' });
    // Brings the first status to the cloud while the order is still the user's. The last two
    // checks of this test rely on it, as they expect to find exactly this status there.
    await app.sync();
    const { time: timer } = state();

    take();
    await app.sync();
    expect([state().orders.selectedId, texts(), state().time]).toEqual(['pump', ['Opened it'], timer]);
    expect(state().tasks.byId).toHaveProperty('pump-0010');
    // Written when the order is no longer the user's in the cloud, and still expected to arrive
    // there beside the first comment.
    await app.store.dispatch.comments.addComment({ comment: 'Closed it', CommentType: 'NOTE' });

    // Neither a restart nor further syncs take anything away, nor damage that has cost the list of such orders.
    await GlobalContext.clear(`taken~${ada}`);
    await app.restart();
    await app.store.dispatch.app.syncAppData(ESync.FULL);
    await app.sync();
    await app.sync();
    setSelection(PUMP);
    await app.store.dispatch.orders.loadOpen();
    // Sorted, because the order of the comments is not what is tested here. The time must be the
    // very one noted before the order was taken away.
    expect([state().time, texts().sort()]).toEqual([timer, ['Closed it', 'Opened it']]);
    expect(inCloud('Comment').sort()).toEqual(['Closed it', 'Opened it']);
    expect(shown).toEqual(['Mend the pump']);

    // The status is the new owner's. Here it only ends the work.
    await app.store.dispatch.time.holdTime();
    await app.store.dispatch.status.storeStatus({ id: PUMP, status: 'FINISHED' });
    // Without an argument this leaves the order. Up to here the order had to stay, and from here
    // on the next sync must clear it away.
    setSelection();
    await app.sync();
    expect([state().time, state().orders.byId]).toEqual([{}, {}]);
    // An empty store is not enough: tasks left in the database on the device could be loaded again
    // later.
    expect(await Api.count('WorkOrderTask')).toBe(0);
    // FINISHED was stored on the device only. The cloud keeps IN_PROGRESS with the user as its
    // last writer, so nothing has been sent under the new owner.
    expect(app.device.cloud.records.get('Status', PUMP)?.MobileStatus).toBe('IN_PROGRESS');
    expect(app.device.cloud.records.get('Status', PUMP)?.ChangeControl?.UserId).toBe(ada);
  },
);

it.each(takeAway)(
  'an order that the office %s while it is only open goes when the user leaves it',
  async (_, take) => {
    app = await startWithOrder();
    registerDialogs({ showModal: () => undefined });
    take();
    await app.sync();
    // The user has set no status, but the order is still selected, and that alone keeps it through
    // the sync.
    expect(Object.keys(state().orders.byId)).toEqual(['pump']);
    // Offline from before the order is left, so the clearing must manage without the cloud. It
    // goes on after `setSelection` has returned, hence the polling.
    app.device.goOffline();
    setSelection();
    await expect.poll(() => state().orders.byId).toEqual({});
    expect(await Api.count('WorkOrderSchedulingAssignment')).toBe(0);
  },
);

it.each(takeAway)(
  'what the user does with an order that the office %s counts if it is given back, unless somebody else has gone on with it',
  async (_, take) => {
    app = await startWithOrder({ Comment: [{ CommentId: 'theirs', ObjectId: 'pump', Text: 'Theirs' }] });
    const shown: string[] = [];
    registerDialogs({ showModal: ({ title }) => void shown.push(title) });
    const { records } = app.device.cloud;
    // Copied before the first `take()`, because the deleting case leaves nothing in the cloud from
    // which the order could be restored.
    const [order, assignment] = [
      records.get('WorkOrder', 'pump'),
      records.get('WorkOrderSchedulingAssignment', PUMP),
    ];
    const setStatus = (status: 'IN_PROGRESS' | 'PAUSED') =>
      app.store.dispatch.status.storeStatus({ id: PUMP, status });
    // Prefers the assignment that the cloud still has, and takes the copy from the start only if
    // it was deleted. It puts the assignment and the order before one common sync, so the device
    // gets both together.
    const giveBack = () => {
      const held = records.get('WorkOrderSchedulingAssignment', PUMP) ?? assignment;
      records.put('WorkOrderSchedulingAssignment', { ...held, UserId: ada });
      records.put('WorkOrder', { ...order });
      return app.sync();
    };
    // The status in the cloud, the status on the device, and the number of tasks in the cloud's
    // assignment.
    const found = async () => [
      records.get('Status', PUMP)?.MobileStatus,
      (await Api.get('Status', PUMP))?.MobileStatus,
      records.get('WorkOrderSchedulingAssignment', PUMP)?.TaskIds?.length,
    ];
    await setStatus('IN_PROGRESS');
    await app.sync();
    take();
    await app.sync();
    await setStatus('PAUSED');
    await app.store.dispatch.tasks.createTaskForOrder({ Duration: 0, Title: 'Paint' });
    await app.sync();
    expect(records.get('Status', PUMP)?.MobileStatus).toBe('IN_PROGRESS');
    // The office deletes its comment while the order is away, so the device must drop its own copy
    // when the order returns instead of keeping or sending it.
    records.remove('Comment', 'theirs');
    await giveBack();
    // The order starts with two tasks and "Paint" is the third. In the deleting case `giveBack`
    // puts the old copy with two task ids, so 3 shows that the task added meanwhile was merged
    // into it. The status paused during the absence arrives too.
    expect([await found(), texts()]).toEqual([['PAUSED', 'PAUSED', 3], []]);

    take();
    await app.sync();
    await setStatus('IN_PROGRESS');
    // One second ahead, so that the other owner's status is surely later than the one that the
    // user has just stored. It therefore wins in the cloud and on the device.
    const ChangeControl = { UserId: 'bob@example.com', TimeStamp: Date.now() + 1000 };
    records.put('Status', { ...records.get('Status', PUMP), MobileStatus: 'TRAVEL_TO', ChangeControl });
    await giveBack();
    expect((await found()).slice(0, 2)).toEqual(['TRAVEL_TO', 'TRAVEL_TO']);

    take();
    await app.sync();
    await setStatus('PAUSED');
    setSelection();
    await app.sync();
    // The user has left and the order is gone from the device, yet its PAUSED must outlast this.
    // It was set after the device had received TRAVEL_TO in the round before, so nobody has gone
    // on since and it counts.
    expect(await Api.count('WorkOrder')).toBe(0);
    await giveBack();
    expect((await found()).slice(0, 2)).toEqual(['PAUSED', 'PAUSED']);
    // The office has taken it away three times, and refused nothing.
    expect(shown).toEqual(Array(3).fill('Mend the pump'));
  },
);

// Each row holds the user's status, the one another owner sets afterwards, and the one expected at
// the end. FINISHED counts if nobody else went on, a later PAUSED replaces it, and REJECTED is not
// carried over, so the order comes back without a status.
it.each([
  ['FINISHED', undefined, 'FINISHED'],
  ['FINISHED', 'PAUSED', 'PAUSED'],
  ['REJECTED', undefined, undefined],
] as const)(
  'an order that was %s without a connection, and %s by another owner since, is given back as %s',
  async (own, theirs, expected) => {
    app = await startWithOrder();
    registerDialogs({ showModal: () => undefined });
    const { records } = app.device.cloud;
    const assignment = records.get('WorkOrderSchedulingAssignment', PUMP);
    // The status is stored without a connection, and the owner changes before it can be sent. On
    // going online the device thus holds a status for an order that is already somebody else's.
    app.device.goOffline();
    await app.store.dispatch.status.storeStatus({ id: PUMP, status: own });
    setSelection();
    records.put('WorkOrderSchedulingAssignment', { ...assignment, UserId: 'bob@example.com' });
    app.device.goOnline();
    for (let i = 0; i < 2; i++) await app.sync();
    expect(state().orders.byId).toEqual({});
    const ChangeControl = { UserId: 'bob@example.com', TimeStamp: Date.now() + 1000 };
    if (theirs)
      records.put('Status', {
        StatusId: PUMP,
        WorkOrderSchedulingAssignmentId: PUMP,
        MobileStatus: theirs,
        ChangeControl,
      });
    // The second round writes the same owner again and must change nothing, neither in the cloud
    // nor in the store.
    for (let i = 0; i < 2; i++) await giveTo(ada);
    const statuses = [records.get('Status', PUMP), state().status[PUMP]];
    expect(statuses.map(status => status?.MobileStatus)).toEqual([expected, expected]);
  },
);

// In each row the user sees the assignment again without being its owner: as a helper, through
// another part of the split order, or in the pool. The stored FINISHED must not be sent for that
// reason alone. The third value tells how an attempt to take it from the pool ends, and is absent
// where there is none.
it.each<[string, RecordOf<'WorkOrderSchedulingAssignment'>, ('taken' | 'refused')?]>([
  ['helps the new owner', { UserId: 'bob@example.com', AdditionalUserIds: [ada] }],
  ['gets another part of it', { UserId: 'bob@example.com', IsSplit: true, GroupId: PUMP }],
  ['takes it from the pool', { UserId: undefined }, 'taken'],
  ['asks for it in the pool in vain', { UserId: undefined }, 'refused'],
])("is only finished once it is the user's again, not already if the user %s", async (_, given, asked) => {
  app = await startWithOrder();
  registerDialogs({ showModal: () => undefined });
  const { records } = app.device.cloud;
  const order = records.get('WorkOrder', 'pump');
  const assignment = records.get('WorkOrderSchedulingAssignment', PUMP);
  app.device.goOffline();
  await app.store.dispatch.status.storeStatus({ id: PUMP, status: 'FINISHED' });
  setSelection();
  records.put('WorkOrderSchedulingAssignment', { ...assignment, UserId: 'bob@example.com' });
  app.device.goOnline();
  for (let i = 0; i < 2; i++) await app.sync();

  // A second part in the same group, put into the cloud only in the split case. It keeps the user
  // as owner from the copied assignment, while the first part belongs to somebody else.
  const later = {
    ...assignment,
    WorkOrderSchedulingAssignmentId: 'pump-later',
    IsSplit: true,
    GroupId: PUMP,
  };
  if (given.IsSplit) records.put('WorkOrderSchedulingAssignment', later);
  records.put('WorkOrderSchedulingAssignment', { ...assignment, ...given });
  records.put('WorkOrder', { ...order, IsPoolOrder: Boolean(asked) });
  for (let i = 0; i < 2; i++) await app.sync();
  // Both checks belong together: the assignment is back on the device, and still no status has
  // reached the cloud.
  expect(state().workOrderSchedulingAssignment.byId).toHaveProperty(PUMP);
  expect(records.get('Status', PUMP)).toBeUndefined();

  // Who takes it from the pool begins anew.
  if (asked === 'refused') {
    // The refused request must make `takePoolOrder` fail without discarding the stored FINISHED.
    // The order then leaves the pool and is given to the user in the usual way.
    app.device.cloud.refuse['initialize-pool-order-transactional-data'] = 409;
    await expect(takePoolOrder(PUMP)).rejects.toThrow();
    records.put('WorkOrder', { ...order });
  }
  if (asked === 'taken') await takePoolOrder(PUMP);
  else await giveTo(ada);
  await app.sync();
  // Taking it from the pool drops the old FINISHED, so the cloud has no status. In the other three
  // rows, the refused one included, FINISHED arrives once the assignment is the user's.
  expect(records.get('Status', PUMP)?.MobileStatus).toBe(asked === 'taken' ? undefined : 'FINISHED');
});

it.each<[MobileStatuses, MobileStatuses | undefined]>([
  ['PAUSED', 'PAUSED'],
  ['REJECTED', undefined],
])(
  'is given back after it was taken away and %s as %s, also if the cloud refuses an earlier status only then',
  async (last, expected) => {
    app = await startWithOrder();
    registerDialogs({ showModal: () => undefined });
    const { records } = app.device.cloud;
    const setStatus = (status: MobileStatuses) => app.store.dispatch.status.storeStatus({ id: PUMP, status });
    await giveTo('bob@example.com');
    await setStatus('IN_PROGRESS');
    // Read before the next status replaces it, since the late refusal below needs the earlier
    // record.
    const earlier = await Api.getOrThrow('Status', PUMP);
    await setStatus(last);
    // Plays the refusal of IN_PROGRESS after a newer status exists. The given-up record must not
    // take the place of the newer one: PAUSED still comes back as PAUSED, and REJECTED still
    // leaves no status.
    await save(await app.store.dispatch.orders.toGivenUpChanges({ ...earlier }));
    setSelection();
    await app.sync();
    for (let i = 0; i < 2; i++) await giveTo(ada);
    expect(records.get('Status', PUMP)?.MobileStatus).toBe(expected);
  },
);

it('is not finished for its new owner, also if the user has another assignment of the same order and adds a task', async () => {
  // With a second assignment of its own, the order stays on the device even when the first is
  // lost. What is held back must therefore be decided by assignment and not by order.
  const later = { WorkOrderSchedulingAssignmentId: 'pump-later', OrderId: 'pump', UserId: ada };
  app = await startWithOrder({ WorkOrderSchedulingAssignment: [later] });
  const shown: string[] = [];
  registerDialogs({ showModal: ({ title }) => void shown.push(title) });
  const { records } = app.device.cloud;
  const setStatus = (status: MobileStatuses, id = PUMP) =>
    app.store.dispatch.status.storeStatus({ id, status });
  const addTask = () => app.store.dispatch.tasks.createTaskForOrder({ Duration: 0, Title: 'Paint' });
  const statuses = () => [PUMP, 'pump-later'].map(id => records.get('Status', id)?.MobileStatus);
  // Shows that what is held back doesn't live in memory only. The selection comes last, because
  // adding a task needs a selected assignment.
  const restart = async () => {
    await app.restart();
    await loadSynced(ada);
    await app.store.dispatch.app.syncAppData(ESync.FULL);
    app.select();
  };
  await setStatus('IN_PROGRESS');
  await app.sync();
  await giveTo('bob@example.com');
  await addTask();
  await restart();
  await setStatus('PAUSED');
  await setStatus('TRAVEL_TO', 'pump-later');
  await app.sync();
  // The pause is withheld, as that assignment is somebody else's, while the status of the user's
  // own assignment goes through in the same sync.
  expect(statuses()).toEqual(['IN_PROGRESS', 'TRAVEL_TO']);

  // The office gives it back, and takes it away again.
  await addTask();
  await giveTo(ada);
  expect(statuses()).toEqual(['PAUSED', 'TRAVEL_TO']);
  await setStatus('IN_PROGRESS');
  await giveTo('bob@example.com');
  await addTask();
  await setStatus('FINISHED');
  setSelection();
  await app.sync();
  await app.sync();
  // IN_PROGRESS was stored before the second change of owner and so still counts. FINISHED came
  // after it and stays out of the cloud.
  expect(statuses()).toEqual(['IN_PROGRESS', 'TRAVEL_TO']);
  // Two tasks from the start and three added, each while somebody else was the owner. Unlike
  // statuses, added tasks are sent regardless of who owns the assignment.
  expect(records.get('WorkOrderSchedulingAssignment', PUMP)?.TaskIds).toHaveLength(5);
  expect(Object.keys(state().workOrderSchedulingAssignment.byId)).toEqual(['pump-later']);
  expect(shown).toEqual(['Mend the pump', 'Mend the pump']);
});

it.each([
  ['has another part', ada],
  ['gets another part later', 'bob@example.com'],
])(
  'tells the user once if a colleague gets the part of a split order on which the user works, and the user %s',
  async (_, UserId) => {
    const later = { WorkOrderSchedulingAssignmentId: 'pump-later', OrderId: 'pump', IsSplit: true };
    app = await startWithOrder({ WorkOrderSchedulingAssignment: [{ ...later, UserId }] });
    const shown: string[] = [];
    registerDialogs({ showModal: ({ title }) => void shown.push(title) });
    const { records } = app.device.cloud;
    const own = records.get('WorkOrderSchedulingAssignment', PUMP);
    // Makes the user's own assignment a part of the split order before the work begins.
    records.put('WorkOrderSchedulingAssignment', { ...own, IsSplit: true });
    await app.store.dispatch.status.storeStatus({ id: PUMP, status: 'IN_PROGRESS' });
    await app.sync();
    await giveTo('bob@example.com');
    // Gives the other part to the user. In the first row this changes nothing, in the second the
    // part arrives only now, after the user has been told.
    records.put('WorkOrderSchedulingAssignment', { ...later, UserId: ada });
    // Repeats the same owner twice and then gives the part back. None of these syncs may show the
    // dialog again.
    for (const owner of ['bob@example.com', 'bob@example.com', ada]) await giveTo(owner);
    expect(shown).toEqual(['Mend the pump']);
    expect(Object.keys(state().workOrderSchedulingAssignment.byId).sort()).toEqual([PUMP, 'pump-later']);
  },
);

it('leaves the statuses on the device that the cloud still has if the office replaces the assignment', async () => {
  app = await startWithOrder();
  const { status } = app.store.dispatch;
  const { records } = app.device.cloud;
  await status.storeStatus({ id: PUMP, status: 'IN_PROGRESS' });
  await app.sync();
  // The same order under a new assignment id. The old id disappears from the cloud in the same
  // sync, so the statuses stored next belong to an assignment that the cloud no longer has.
  records.put('WorkOrderSchedulingAssignment', {
    ...records.get('WorkOrderSchedulingAssignment', PUMP),
    WorkOrderSchedulingAssignmentId: 'new',
  });
  records.remove('WorkOrderSchedulingAssignment', PUMP);
  await app.sync();
  for (const next of ['PAUSED', 'IN_PROGRESS', 'PAUSED'] as const)
    await status.storeStatus({ id: PUMP, status: next });
  await app.sync();
  setSelection();
  await app.sync();
  const theirs = records.byKey('Status');
  expect(new Set(Array.from(theirs.values(), ({ MobileStatus }) => MobileStatus))).toEqual(
    new Set(['IN_PROGRESS']),
  );
  // Leaving the order must undo the three later statuses on the device, so that its whole pool
  // equals the cloud's again and not just the one record.
  expect(await Api.getOrThrow('Status')).toEqual(new Map(theirs));
});

it('is given back with the tasks in the same status, also if the device has a slow clock', async () => {
  const ids = [PUMP, 'pump-0010', 'pump-0020'];
  // Ten minutes ahead of the device, as if its clock were slow. The user's statuses then carry
  // earlier times than the office's, and must nevertheless not lose against them. The assignment
  // and its two tasks each have such a status.
  const ChangeControl = { TimeStamp: Date.now() + 600_000, UserId: 'office@example.com' };
  const held = {
    MobileStatus: 'DISPATCHED',
    WorkOrderSchedulingAssignmentId: PUMP,
    OrderId: 'pump',
  } as const;
  app = await startWithOrder({ Status: ids.map(StatusId => ({ ...held, StatusId, ChangeControl })) });
  await app.store.dispatch.status.storeStatus({ id: PUMP, status: 'IN_PROGRESS' });
  await app.sync();
  await giveTo('bob@example.com');
  await app.store.dispatch.status.storeStatus({ id: PUMP, status: 'PAUSED' });
  await giveTo(ada);
  const { records } = app.device.cloud;
  expect(ids.map(id => records.get('Status', id)?.MobileStatus)).toEqual(ids.map(() => 'PAUSED'));
});

it('is finished if the user finishes it while the download that gives it back is under way', async () => {
  app = await startWithOrder();
  const { cloud } = app.device;
  await app.store.dispatch.status.storeStatus({ id: PUMP, status: 'IN_PROGRESS' });
  await app.sync();
  await giveTo('bob@example.com');
  // This is so long that the order only comes with the second page, after the statuses.
  const Description = 'x'.repeat(600_000);
  cloud.records.put('Ticket', { TicketId: 'long', ObjectId: 'pump', OrganizationId: 'north', Description });
  let pages = 0;
  // Counts only the requests for changes, starting with the download that gives the order back.
  // The first passes, the second stores FINISHED before it is answered, and later ones do nothing
  // more.
  cloud.delay = async ({ path }) => {
    if (path === 'changes' && ++pages === 2)
      await app.store.dispatch.status.storeStatus({ id: PUMP, status: 'FINISHED' });
  };
  await giveTo(ada);
  expect(cloud.records.get('Status', PUMP)?.MobileStatus).toBe('FINISHED');
});

it('stays if the user has opened and begun it while the download that takes it away was under way', async () => {
  app = await startWithOrder();
  const shown: string[] = [];
  registerDialogs({ showModal: ({ title }) => void shown.push(title) });
  setSelection();
  const { cloud } = app.device;
  const held: (() => void)[] = [];
  // Holds each request for changes until the test calls its function from `held`, and lets others
  // pass at once.
  cloud.delayRequest = ({ path }) => path === 'changes' && new Promise<void>(resolve => held.push(resolve));
  const sync = app.sync();
  await expect.poll(() => held).toHaveLength(1);
  setSelection(PUMP);
  await app.store.dispatch.status.storeStatus({ id: PUMP, status: 'IN_PROGRESS' });
  const assignment = cloud.records.get('WorkOrderSchedulingAssignment', PUMP);
  cloud.records.put('WorkOrderSchedulingAssignment', { ...assignment, UserId: 'bob@example.com' });
  // Lifted before the held request is released, as further requests of the same sync would
  // otherwise wait forever. The request is answered after the owner has changed, so it takes away
  // an order that was opened and begun meanwhile.
  cloud.delayRequest = undefined;
  held[0]?.();
  await sync;
  expect([state().orders.selectedId, shown[0]]).toEqual(['pump', 'Mend the pump']);
});

it.each([
  ['while others are on their way', true],
  ['before the end of a sync that brings others', false],
])('stays with its pictures if the office takes it away %s', async (_, isPressed) => {
  const ofPump = { ObjectType: 'WorkOrder', ObjectId: 'pump', WorkOrderSchedulingAssignmentId: PUMP };
  app = await startWithOrder({ Attachment: [{ ...ofPump, DocumentId: 'leak' }] });
  const shown: string[] = [];
  registerDialogs({ showModal: ({ title }) => void shown.push(title) });
  await app.store.dispatch.status.storeStatus({ id: PUMP, status: 'IN_PROGRESS' });
  await app.sync();

  // Each picture is a page of its own. The office takes the order away between the two.
  const { cloud } = app.device;
  const Data = '.'.repeat(200_000);
  cloud.records.put('Attachment', { ...ofPump, DocumentId: 'seal', Data });
  // This picture belongs to the user and not to the order, so it must remain when the order's
  // pictures go at the end.
  cloud.records.put('Attachment', { DocumentId: 'list', ObjectId: ada, Data });
  const held: (() => void)[] = [];
  // Holds only the requests for pictures, so the other parts of a sync can run on while a picture
  // is waiting.
  cloud.delayRequest = ({ body }) =>
    (body as { pictures?: boolean } | null)?.pictures && new Promise<void>(resolve => held.push(resolve));
  const first = app.sync();
  await expect.poll(() => held).toHaveLength(1);
  held[0]?.();
  await expect.poll(() => held).toHaveLength(2);
  const assignment = cloud.records.get('WorkOrderSchedulingAssignment', PUMP);
  cloud.records.put('WorkOrderSchedulingAssignment', { ...assignment, UserId: 'bob@example.com' });
  // In the first row a second sync starts while the first still waits for a picture. In the other
  // row this is `false`, which `Promise.all` accepts as it is.
  const second = isPressed && app.sync();
  held[1]?.();
  await expect.poll(() => held).toHaveLength(3);
  // The user is told while the third picture request is still held, and need not wait for the
  // download to end.
  if (isPressed) await expect.poll(() => shown).toEqual(['Mend the pump']);
  cloud.delayRequest = undefined;
  held[2]?.();
  await Promise.all([first, second]);
  await app.sync();
  await app.sync();
  const pictures = async () => [...((await Api.get('Attachment')) ?? []).keys()].sort();
  expect([state().orders.selectedId, shown]).toEqual(['pump', ['Mend the pump']]);
  expect(await pictures()).toEqual(['leak', 'list', 'seal']);

  // The office gives it back, and takes it away again.
  cloud.records.put('WorkOrderSchedulingAssignment', { ...assignment });
  await app.sync();
  expect(await pictures()).toEqual(['leak', 'list', 'seal']);
  cloud.records.put('WorkOrderSchedulingAssignment', { ...assignment, UserId: 'bob@example.com' });
  await app.sync();
  await app.sync();
  expect([await pictures(), shown]).toEqual([
    ['leak', 'list', 'seal'],
    ['Mend the pump', 'Mend the pump'],
  ]);
  await app.store.dispatch.status.storeStatus({ id: PUMP, status: 'FINISHED' });
  setSelection();
  await app.sync();
  await app.sync();
  // Once the work is finished and the order left, "leak" and "seal" go with it.
  expect(await pictures()).toEqual(['list']);
});

it("doesn't bring back what the office has deleted from a request with the same id", async () => {
  // The comment belongs to the request, although its `ObjectId` equals the order's id. Keeping the
  // order's records by that id alone would retain a comment that the office has deleted in the
  // same sync.
  const note = { CommentId: 'note', ObjectId: 'pump', ObjectType: 'Ticket' };
  app = await startWithOrder({ Ticket: [{ TicketId: 'pump', OrganizationId: 'north' }], Comment: [note] });
  await app.store.dispatch.status.storeStatus({ id: PUMP, status: 'IN_PROGRESS' });
  await app.sync();
  expect(await Api.get('Comment', 'note')).toBeDefined();
  app.device.cloud.records.remove('Comment', 'note');
  await giveTo('bob@example.com');
  expect([Object.keys(state().orders.byId), await Api.get('Comment', 'note')]).toEqual([['pump'], undefined]);
});

it('finds the records of an order in all pools that the app writes, except those that belong to none', () => {
  // A pool that the app writes needs an owner column for its records to be found as part of an
  // order. A new pool without one makes this test fail until it is either given such a column or
  // listed here on purpose.
  const ownerless = sentPools.filter(
    pool => !schema[pool].columns.some(({ name }) => ownerColumns.includes(name)),
  );
  expect(ownerless).toEqual(['NotificationMessage', 'ObjectRelation']);
});
