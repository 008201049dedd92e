import { afterEach, describe, expect, it } from 'vitest';
import { Api } from '~/core/api';
import { registerDialogs } from '~/core/dialogs';
import { GlobalContext } from '~/core/globalContext';
import { logIn } from '~/core/login';
import { ESync, Sync } from '~/core/sync';
import { loadSynced } from '~/core/sync/synced';
import { SyncManager, SyncType } from '~/platform';
import type { MobileStatuses } from '~/schema';
import { startApp } from '~tests/app';
import { PASSWORD } from '~tests/device';
import { startWithOrder } from '~tests/order';
import { isOn } from '../../settings/workOrderSettings';
import { selectWosaOrders } from '../list/orderList';
import { setSelection } from '../selection';
import { registerBookingOffer } from './time';

const PUMP = 'pump-ada';
const [ADA, BOB] = ['ada@example.com', 'bob@example.com'];
const HOUR = 3_600_000;

const withTimer = {
  MobileSettings: [
    {
      MobileSettingsId: 'all',
      Organizations: ['north'],
      AutoTimeConfirmationCreation: { IsVisible: true },
    },
  ],
};

let app: Awaited<ReturnType<typeof startWithOrder>>;
afterEach(() => app.stop());

const state = () => app.store.getState();
const dispatch = () => app.store.dispatch;
const cloud = () => app.device.cloud.records;

const begin = () =>
  dispatch().status.storeStatus({ id: PUMP, status: 'IN_PROGRESS', startedAt: Date.now() - HOUR });

async function leave(status: MobileStatuses) {
  await dispatch().time.holdTime();
  await dispatch().status.storeStatus({ id: PUMP, status });
  setSelection();
}

/** Somebody changes the status on another device. */
function setElsewhere(MobileStatus: MobileStatuses, UserId: string, TimeStamp = Date.now() + 1000) {
  const ids = { StatusId: PUMP, ObjectId: PUMP, WorkOrderSchedulingAssignmentId: PUMP };
  const ChangeControl = { UserId, TimeStamp };
  cloud().put('Status', { ...ids, ObjectType: 'WorkOrderSchedulingAssignment', MobileStatus, ChangeControl });
}

const write = (comment: string) => dispatch().comments.addComment({ comment, CommentType: 'NOTE' });
const tasks = ['Clean up', 'Paint'];
/** The new tasks and comments in the cloud. A task needs the assignment, so that the next owner sees it. */
const found = () => {
  const assignment = cloud().get('WorkOrderSchedulingAssignment', PUMP);
  return [
    ...cloud()
      .list('WorkOrderTask')
      .filter(({ TaskId = '' }) => !assignment || assignment.TaskIds?.includes(TaskId))
      .flatMap(({ Title = '' }) => (tasks.includes(Title) ? Title : [])),
    ...cloud()
      .list('Comment')
      .flatMap(({ Text, ChangeControl }) => (ChangeControl?.Deleted ? [] : Text)),
  ];
};

interface Activity {
  isInWork: boolean;
  before?: () => unknown;
  /** What the user does since the last sync, and while the order is taken away. */
  since?: () => unknown;
  /** What has to reach the cloud. */
  sent?: string[];
}

const activities: Record<string, Activity> = {
  'measures time': { isInWork: true, before: begin },
  'has just begun it': { isInWork: true, since: begin },
  'works on it without a timer': {
    isInWork: true,
    async before() {
      await begin();
      await dispatch().time.stopTime();
    },
  },
  'writes a comment': { isInWork: true, before: begin, since: () => write('Leaks'), sent: ['Leaks'] },
  'deletes a comment': {
    isInWork: true,
    async before() {
      await begin();
      await write('Leaks');
    },
    since: () => dispatch().comments.removeComment(Object.keys(state().comments.data.pump ?? {})[0] ?? ''),
  },
  'adds tasks': {
    isInWork: true,
    before: begin,
    async since() {
      for (const Title of tasks) await dispatch().tasks.createTaskForOrder({ Duration: HOUR, Title });
    },
    sent: tasks,
  },
  'has paused it': { isInWork: false, before: begin, since: () => leave('PAUSED') },
  'has finished it': { isInWork: false, before: begin, since: () => leave('FINISHED') },
  // On a tablet it is still open beside the list.
  'has rejected it': {
    isInWork: false,
    since: () => dispatch().status.storeStatus({ id: PUMP, status: 'REJECTED' }),
  },
  'works on it on another device': {
    isInWork: false,
    before() {
      setSelection();
      setElsewhere('IN_PROGRESS', ADA);
    },
  },
};

const isThere = () => Boolean(state().orders.byId.pump && state().workOrderSchedulingAssignment.byId[PUMP]);

/** Begins a sync with several pictures, which come one by one. Other downloads can run between them. */
async function beginSync() {
  const held: (() => void)[] = [];
  for (const DocumentId of ['one', 'two', 'three'])
    cloud().put('Attachment', { DocumentId, ObjectId: ADA, Data: '.'.repeat(200_000) });
  app.device.cloud.delayRequest = ({ body }) =>
    (body as { pictures?: boolean } | null)?.pictures && new Promise<void>(resolve => held.push(resolve));
  const sync = app.sync();
  await expect.poll(() => held).toHaveLength(1);
  return {
    async bringNext() {
      await expect.poll(() => held).not.toHaveLength(0);
      held.shift()?.();
    },
    async end() {
      app.device.cloud.delayRequest = undefined;
      for (const release of held) release();
      await sync;
    },
  };
}

async function restart() {
  await app.restart();
  await loadSynced(ADA);
  await dispatch().app.syncAppData(ESync.FULL);
}

const takeAway = {
  'gives to somebody else'() {
    const held = cloud().get('WorkOrderSchedulingAssignment', PUMP);
    cloud().put('WorkOrderSchedulingAssignment', { ...held, UserId: BOB });
  },
  deletes() {
    cloud().remove('WorkOrderSchedulingAssignment', PUMP);
    cloud().remove('WorkOrder', 'pump');
  },
};

describe.each(Object.entries(takeAway))('an order that the office %s', (_, take) => {
  describe.each(['between two syncs', 'during a sync', 'before a restart during a sync'])('%s', when => {
    it.each(Object.entries(activities))(
      'while the user %s',
      async (_, { isInWork, before, since, sent = [] }) => {
        app = await startWithOrder(withTimer);
        const told: string[] = [];
        registerDialogs({ showModal: ({ title }) => void told.push(title) });
        await before?.();
        await app.sync();
        const earlier = when === 'between two syncs' ? undefined : await beginSync();
        await since?.();
        const timer = state().time.timestamp;
        take();
        const download = Sync.download();
        earlier?.bringNext();
        await download;
        await dispatch().app.syncAppData(ESync.FULL);
        expect(isThere()).toBe(isInWork);
        if (when === 'during a sync') await earlier?.end();
        app.device.cloud.delayRequest = undefined;

        await restart();
        await app.sync();
        await app.sync();
        expect([isThere(), state().time.timestamp, found()]).toEqual([isInWork, timer, sent]);
        expect(told.filter(title => title === 'Mend the pump')).toHaveLength(Number(isInWork));
        if (!isInWork) return;

        app.select();
        await dispatch().orders.loadOpen();
        await write('Done');
        await leave('FINISHED');
        await app.sync();
        await app.sync();
        expect([isThere(), state().time, found()]).toEqual([false, {}, [...sent, 'Done']]);
        expect([await Api.count('WorkOrder'), await Api.count('WorkOrderSchedulingAssignment')]).toEqual([
          0, 0,
        ]);
        // Nothing was refused.
        expect(told).toEqual(['Mend the pump']);
      },
    );
  });
});

const pause = (TimeStamp?: number) => setElsewhere('PAUSED', ADA, TimeStamp);
const begun = () => GlobalContext.read('begun~ada@example.com');

async function enter(email: string) {
  await logIn({ email, password: PASSWORD });
  await dispatch().app.syncAppData(ESync.FULL);
}

async function logInAs(email: string) {
  await dispatch().app.logoutUser();
  await enter(email);
}

it.each<[string, boolean, () => unknown]>([
  ['paused it on another device', false, () => pause()],
  [
    'paused and continued it on another device',
    false,
    () => {
      pause();
      setElsewhere('IN_PROGRESS', ADA);
    },
  ],
  [
    'begun it before damage to the device has cost the list',
    true,
    async () => {
      await GlobalContext.clear('begun~ada@example.com');
      await restart();
    },
  ],
  [
    'begun it before such damage, and the app was closed when a download had taken it away',
    true,
    async () => {
      takeAway['gives to somebody else']();
      await dispatch().orders.noteWork();
      await SyncManager.startSync(SyncType.DownloadBusinessObjectsOnly);
      await GlobalContext.clear('begun~ada@example.com');
      await restart();
    },
  ],
  [
    'begun it before a colleague has used the device',
    true,
    async () => {
      await logInAs(BOB);
      expect(isThere()).toBe(false);
      await logInAs(ADA);
    },
  ],
])('if the user has %s, an order that is taken away stays: %s', async (_, stays, change) => {
  app = await startWithOrder({ User: [{ Email: BOB, Settings: { IsUserActive: true } }] });
  await begin();
  setSelection();
  await app.sync();
  await change();
  await app.sync();
  takeAway['gives to somebody else']();
  await app.sync();
  expect(isThere()).toBe(stays);
});

it.each<[string, () => unknown]>([
  [
    'while its user is logged out',
    async () => {
      await dispatch().app.logoutUser();
      takeAway['gives to somebody else']();
    },
  ],
  [
    'after the cloud has refused the session, and a colleague uses the device',
    async () => {
      app.device.cloud.endSessions();
      // A logout ends this sync, so it is never answered.
      void app.sync();
      await expect.poll(() => state().app.user).toEqual({});
      takeAway['gives to somebody else']();
      await enter(BOB);
      await dispatch().app.logoutUser();
    },
  ],
  [
    'during the last sync before a logout',
    async () => {
      takeAway['gives to somebody else']();
      await dispatch().app.logoutUser();
      await app.restart();
    },
  ],
])('an order in work stays if the office takes it away %s', async (_, takeWhileAway) => {
  app = await startWithOrder({
    ...withTimer,
    User: [{ Email: BOB, Settings: { IsUserActive: true } }],
    Attachment: [{ DocumentId: 'leak', ObjectId: 'pump' }],
  });
  // As on a device, nobody sees what was shown before a logout.
  let shown: string[] = [];
  registerDialogs({
    showModal: ({ title }) => void shown.push(title),
    closeAll() {
      shown = [];
    },
  });
  await begin();
  await write('Leaks');
  await app.sync();
  const timer = state().time;
  await takeWhileAway();
  await enter(ADA);
  expect([isThere(), state().time, shown]).toEqual([true, timer, ['Mend the pump']]);
  await restart();
  await app.sync();
  await app.sync();
  const count = () => Promise.all([Api.count('Comment'), Api.count('Attachment')]);
  expect([isThere(), await count()]).toEqual([true, [1, 1]]);
  app.select();
  await leave('FINISHED');
  await app.sync();
  await app.sync();
  expect([isThere(), await count(), shown]).toEqual([false, [0, 0], ['Mend the pump']]);
  expect(cloud().get('Status', PUMP)?.MobileStatus).toBe('IN_PROGRESS');
});

it('nothing of an order that was taken away stays after the user has left it, even if an earlier one has got lost', async () => {
  const lamp = { OrderId: 'lamp', OrganizationId: 'north' };
  const assignment = { WorkOrderSchedulingAssignmentId: 'lamp-ada', ...lamp, UserId: ADA };
  app = await startWithOrder({
    WorkOrder: [{ ...lamp, OrderTypeId: 'REPAIR' }],
    WorkOrderSchedulingAssignment: [assignment],
    Attachment: [{ DocumentId: 'bulb', ObjectId: 'lamp' }],
  });
  await begin();
  await dispatch().app.logoutUser();
  // As if the disk had been too full for the note.
  await GlobalContext.clear('work~ada@example.com');
  takeAway['gives to somebody else']();
  await enter(ADA);
  expect(isThere()).toBe(false);

  const setStatus = (status: MobileStatuses) => dispatch().status.storeStatus({ id: 'lamp-ada', status });
  setSelection('lamp-ada');
  await setStatus('IN_PROGRESS');
  await app.sync();
  cloud().put('WorkOrderSchedulingAssignment', { ...assignment, UserId: BOB });
  await app.sync();
  await app.sync();
  expect(await Api.count('Attachment')).toBe(1);
  await setStatus('FINISHED');
  setSelection();
  await app.sync();
  await app.sync();
  expect([await Api.count('WorkOrder'), await Api.count('Attachment')]).toEqual([0, 0]);
});

it('an order that was begun on the phone is not in work on a new tablet', async () => {
  app = await startWithOrder();
  await begin();
  await app.sync();
  const tablet = await startApp({ user: null, cloud: app.device.cloud });
  await logIn({ email: ADA, password: PASSWORD });
  expect([(await Api.get('Status', PUMP))?.MobileStatus, await begun()]).toEqual(['IN_PROGRESS', {}]);
  await tablet.stop();
});

it('what the user writes stays if a download has just taken the order away, and a second one begins', async () => {
  app = await startWithOrder();
  await begin();
  await app.sync();
  // The last part of the sync takes the order away, and goes on with pictures.
  app.device.cloud.delay = ({ path }) => {
    if (path !== 'changes') return;
    app.device.cloud.delay = undefined;
    takeAway['gives to somebody else']();
  };
  const earlier = await beginSync();
  expect(await Api.get('WorkOrder', 'pump')).toBeUndefined();
  await write('Leaks');
  for (const next of [() => Api.uploadBosToCloud(), () => Sync.download()]) {
    const end = next();
    await earlier.bringNext();
    await end;
  }
  await earlier.end();
  await dispatch().app.syncAppData(ESync.FULL);
  expect(Object.values(state().comments.data.pump ?? {})).toMatchObject([{ Text: 'Leaks' }]);
});

it('after an order was taken away, pictures that are added or deleted during a sync stay so', async () => {
  const ofPump = { ObjectType: 'WorkOrder', ObjectId: 'pump', WorkOrderSchedulingAssignmentId: PUMP };
  app = await startWithOrder({ Attachment: [{ ...ofPump, DocumentId: 'leak' }] });
  await begin();
  await app.sync();
  takeAway['gives to somebody else']();
  await app.sync();
  const earlier = await beginSync();
  await Api.delete('Attachment', 'leak');
  await Api.patch('Attachment', { ...ofPump, DocumentId: 'seal' }, 'seal');
  const upload = Api.uploadBosToCloud();
  earlier.bringNext();
  await upload;
  await earlier.end();
  await app.sync();
  const pictures = await Api.getOrThrow('Attachment', { selection: 'ObjectId = ?', selectionArgs: ['pump'] });
  expect([...pictures.keys()]).toEqual(['seal']);
});

it.each([
  ['an hour before', -HOUR],
  ['seconds after', 20_000],
])(
  'asks about all of the time if somebody else has finished the order %s the user began',
  async (_, after) => {
    app = await startWithOrder(withTimer);
    const offers: unknown[] = [];
    registerBookingOffer(() => offers.push(state().time));
    await begin();
    const { timestamp = 0 } = state().time;
    const before = Date.now();
    setElsewhere('FINISHED', BOB, timestamp + after);
    await app.sync();
    expect(offers[0]).toMatchObject({ timestamp, endedAt: expect.any(Number) });
    expect(state().time.endedAt).toBeGreaterThanOrEqual(before);
  },
);

it('keeps the settings of an order in work whose type the office takes out of them, until the user leaves', async () => {
  const [id, settings] = ['pumps', { Organizations: ['north'], Comment: { IsVisible: true } }];
  app = await startWithOrder({
    ...withTimer,
    WorkOrder: [{ OrderId: 'other', OrderTypeId: 'PUMP', OrganizationId: 'north' }],
    WorkOrderSchedulingAssignment: [
      { WorkOrderSchedulingAssignmentId: 'other-ada', OrderId: 'other', UserId: ADA },
    ],
  });
  const put = (...RelevantOrderTypes: string[]) =>
    cloud().put('WorkOrderSettings', { WorkOrderSettingsId: id, ...settings, RelevantOrderTypes });
  cloud().put('WorkOrder', { ...cloud().get('WorkOrder', 'pump'), OrderTypeId: 'PUMP' });
  put('PUMP');
  await app.sync();
  const listed = () => selectWosaOrders(state()).map(({ OrderId }) => OrderId);
  expect(listed()).toEqual(['pump', 'other']);
  await begin();
  const { time } = state();

  put('LIFT');
  await app.sync();
  await write('Leaks');
  expect([listed(), state().time, isOn(state(), 'Comment.IsVisible')]).toEqual([['pump'], time, true]);
  await restart();
  expect([listed(), isOn(state(), 'Comment.IsVisible', 'pump')]).toEqual([['pump'], true]);

  await leave('PAUSED');
  await app.sync();
  expect([listed(), isThere()]).toEqual([[], false]);
});
