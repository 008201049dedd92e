/*
 * Runs the steps of `workSteps` through `startWork` and `runStatusChange`, in an app with a
 * simulated device and cloud. Each test first fills `app`, on which the helpers below depend, then
 * starts or changes the work on the selected assignment. The outcome is read in up to three
 * places: `shown` for what the user gets to see, `inCloud` for the statuses that arrived, and
 * `getTime` for the timer. Faults are set on the device or the cloud between two steps.
 */
import { afterEach, beforeEach, expect, it, test } from 'vitest';
import { Api, type Change } from '~/core/api';
import { hasBegun } from '~/models/orders/inWork/ordersInWork';
import { setSelection } from '~/models/orders/selection';
import { syncWork } from '~/models/orders/syncWork';
import type { MobileStatuses, RecordOf } from '~/schema';
import { startWithOrder } from '~tests/order';
import { writeProducts } from '../../products/models/writeProducts';
import { startWork } from '../rules/startOfWork';
import { planStatusChange, runStatusChange } from '../rules/statusChange';
import * as workSteps from './workSteps';

/**
 * The user of the app. A pool order that is taken gets this id, and `BOB` stands for a colleague.
 */
const ADA = 'ada@example.com';
const BOB = 'bob@example.com';

let app: Awaited<ReturnType<typeof startWithOrder>>;
let shown: string[];
beforeEach(() => {
  // `steps` is built once for all tests, so its calls would otherwise pile up from one test to the
  // next.
  shown = [];
});
afterEach(() => app.stop());

/** The steps of the screens. This user agrees to everything. */
const steps = {
  ...workSteps,
  isWanted: () => true,
  // Adds no changes of its own and finishes at once.
  pass: (_: unknown, finish: (more: Change[]) => Promise<boolean>) => finish([]),
  check: () => true,
  confirm: async () => true,
  // Books at once, so `captureTime` goes on to hold the timer instead of answering undefined.
  captureTime: () => workSteps.captureTime(async () => true),
  writeProducts,
  closeForms: () => true,
  leave: syncWork,
  showObstacle: (obstacle: string) => void shown.push(obstacle),
  open: () => void shown.push('open'),
};
/**
 * The plan is made in a callback, so it reads the state at the moment `startWork` asks for it, not
 * the one from before.
 */
const start = (status: MobileStatuses) =>
  startWork(steps, status, () => planStatusChange(app.store.getState(), status));
const change = (status: MobileStatuses, force?: boolean) =>
  runStatusChange(steps, status, () => planStatusChange(app.store.getState(), status, force));

const getTime = () => app.store.getState().time.status;
/**
 * One text for each status, in the order in which the cloud lists them. The comparisons below
 * depend on that order.
 */
const inCloud = () =>
  app.device.cloud.records.list('Status').map(({ StatusId, MobileStatus }) => `${StatusId} ${MobileStatus}`);

const north = { OrganizationId: 'north' };
/**
 * With `IsVisible` the timer starts along with the work. One test below puts the same record with
 * false, and then no timer runs.
 */
const automaticTime: RecordOf<'MobileSettings'> = {
  MobileSettingsId: 'all',
  Organizations: ['north'],
  AutoTimeConfirmationCreation: { IsVisible: true },
};

/** Opens another order than the pump's, with an assignment for each entry. */
async function openLamp(parts: RecordOf<'WorkOrderSchedulingAssignment'>[], isPoolOrder = false) {
  // Two entries give lamp-1 and lamp-2 in the group lamp-1, both marked as split. A single entry
  // isn't split, so `findObstacle` doesn't ask the cloud about it. The entry is spread last and
  // can override these values.
  app = await startWithOrder({
    MobileSettings: [automaticTime],
    WorkOrder: [{ OrderId: 'lamp', OrderTypeId: 'REPAIR', IsPoolOrder: isPoolOrder, ...north }],
    WorkOrderSchedulingAssignment: parts.map((part, index) => ({
      WorkOrderSchedulingAssignmentId: `lamp-${index + 1}`,
      GroupId: 'lamp-1',
      IsSplit: parts.length > 1,
      OrderId: 'lamp',
      ...north,
      ...part,
    })),
  });
  // The steps take their assignment from the selection, so the tests act on the first part unless
  // they select another.
  setSelection('lamp-1');
}

it('sends each status of a day to the cloud once, and measures the time of each activity', async () => {
  app = await startWithOrder({ MobileSettings: [automaticTime] });
  // The pump has three status records, which have to change together.
  const allAre = (status: string) => ['pump-ada', 'pump-0020', 'pump-0010'].map(id => `${id} ${status}`);
  await start('TRAVEL_TO');
  await expect.poll(() => [inCloud(), getTime()]).toEqual([allAre('TRAVEL_TO'), 'TRAVEL_TO']);
  await change('IN_PROGRESS');
  await expect.poll(() => [inCloud(), getTime()]).toEqual([allAre('IN_PROGRESS'), 'IN_PROGRESS']);
  await change('PAUSED', true);
  await expect.poll(() => [inCloud(), getTime()]).toEqual([allAre('PAUSED'), undefined]);

  app.device.goOffline();
  await start('IN_PROGRESS');
  await change('FINISHED');
  // The cloud still has the status from before the connection was lost, though the work has been
  // started and finished on the device.
  await expect.poll(() => [inCloud(), getTime()]).toEqual([allAre('PAUSED'), undefined]);
  app.device.goOnline();
  await app.sync();
  expect(inCloud()).toEqual(allAre('FINISHED'));
});

it("doesn't stop the timer if the status cannot be stored", async () => {
  app = await startWithOrder({ MobileSettings: [automaticTime] });
  await start('IN_PROGRESS');
  // Lets the device's write of business objects fail, and with it the storing of the status.
  app.device.broken.add('insertOrUpdateBusinessObject');
  await expect(change('FINISHED')).rejects.toThrow();
  expect(getTime()).toBe('IN_PROGRESS');
  expect(app.reports.at(-1)?.kind).toBe('error');
});

test.each<[from: MobileStatuses, to: MobileStatuses]>([
  ['IN_PROGRESS', 'PAUSED'],
  ['TRAVEL_TO', 'IN_PROGRESS'],
])(
  'an app that is closed at any moment between %s and %s has a complete status and the right time',
  async (from, to) => {
    app = await startWithOrder({ MobileSettings: [automaticTime] });
    app.device.goOffline();
    const ends = new Set<string>();
    let isAlive = false;
    // Each round lets one more write through before the app dies: none in the first, one in the
    // second, and so on. The loop ends with the first round in which the change needs no more
    // writes than allowed.
    for (let writes = 0; !isAlive; writes++) {
      await start(from);
      // Kept to prove that a timer which survives the kill still counts from its own start.
      const { timestamp } = app.store.getState().time;
      app.device.killAfter(writes);
      // A killed device may reject the change. What counts is the state after the restart.
      await change(to).catch(() => undefined);
      isAlive = app.device.isAlive();

      await app.restart();
      await app.sync();
      const stored = [...((await Api.get('Status'))?.values() ?? [])];
      // The distinct statuses of all records. If only some had been written, this would be two
      // joined by a comma, and the checks below would fail.
      const end = [...new Set(stored.map(({ MobileStatus }) => MobileStatus))].join();
      ends.add(end);
      // A pause has no timer. Any other status must come with a timer of the same status.
      expect(getTime()).toBe(end === 'PAUSED' ? undefined : end);
      if (end === from) expect(app.store.getState().time.timestamp).toBe(timestamp);

      setSelection('pump-ada');
      // The next round has to begin without running work again.
      await change('PAUSED', true);
    }
    // A set keeps the order of insertion, so this also proves that early kills leave the old
    // status, later ones the new, and nothing in between occurs.
    expect([...ends]).toEqual([from, to]);
  },
);

test("a co-worker records time, but doesn't change the status", async () => {
  await openLamp([{ UserId: BOB, AdditionalUserIds: [ADA] }]);
  await start('TRAVEL_TO');
  // The timer of a co-worker runs as IN_PROGRESS, although TRAVEL_TO was asked for.
  expect([shown, getTime()]).toEqual([['open'], 'IN_PROGRESS']);
  await change('TRAVEL_TO', true);
  await expect.poll(() => [inCloud(), getTime()]).toEqual([[], undefined]);
});

test('a split order can only be started if the cloud agrees', async () => {
  await openLamp([{ UserId: ADA }, { UserId: BOB }]);
  const { cloud } = app.device;
  app.device.goOffline();
  await start('IN_PROGRESS');
  app.device.goOnline();
  // The device has its connection back, but the cloud doesn't answer. For the user that is the
  // same obstacle.
  cloud.offline = true;
  await start('IN_PROGRESS');
  cloud.offline = false;
  // A colleague has begun the other part, so the cloud refuses the call, and the refusal becomes
  // 'taken'.
  cloud.records.put('Status', { StatusId: 'lamp-2', MobileStatus: 'IN_PROGRESS' });
  await start('IN_PROGRESS');
  expect([shown, getTime()]).toEqual([['offline', 'offline', 'taken'], undefined]);

  cloud.records.remove('Status', 'lamp-2');
  await start('IN_PROGRESS');
  await expect.poll(() => [shown.at(-1), inCloud()]).toEqual(['open', ['lamp-1 IN_PROGRESS']]);
});

test.each([
  ['the user has no connection', ADA, true],
  ['the user has none, and measures no time', ADA, false],
  ['the office has given it away and a colleague has begun another part', BOB, true],
  ['the same is so, and the user measures no time', BOB, false],
])('after a restart, the work on a part of a split order goes on if %s', async (_, owner, isMeasured) => {
  await openLamp([{ UserId: ADA }, { UserId: BOB }]);
  const { cloud } = app.device;
  await start('IN_PROGRESS');
  await expect.poll(inCloud).toEqual(['lamp-1 IN_PROGRESS']);
  // Without a timer `findObstacle` has to rely on `hasBegun`.
  if (!isMeasured) await app.store.dispatch.time.stopTime();
  const part = cloud.records.get('WorkOrderSchedulingAssignment', 'lamp-1');
  cloud.records.put('WorkOrderSchedulingAssignment', { ...part, UserId: owner });
  // If the cloud were asked now, it would answer 'taken'. The second 'open' therefore proves that
  // `findObstacle` returns before its call.
  if (owner === BOB) cloud.records.put('Status', { StatusId: 'lamp-2', MobileStatus: 'IN_PROGRESS' });
  await app.sync();
  if (owner === ADA) app.device.goOffline();
  await app.restart();
  await app.store.dispatch.app.syncAppData('ORDER');
  setSelection('lamp-1');
  await start('IN_PROGRESS');
  expect(shown).toEqual(['open', 'open']);
});

test.each([
  ['measures time', true],
  ['measures none', false],
])(
  'an order whose lead the office gives to a colleague is in work until the user pauses, who %s',
  async (_, isMeasured) => {
    await openLamp([{ UserId: ADA }, { UserId: BOB }]);
    const { records } = app.device.cloud;
    const part = records.get('WorkOrderSchedulingAssignment', 'lamp-1');
    // With the user's id in the list the user stays on as a co-worker; with an empty list the
    // order is taken away.
    const giveToBob = (AdditionalUserIds: string[]) => {
      records.put('WorkOrderSchedulingAssignment', { ...part, UserId: BOB, AdditionalUserIds });
      return app.sync();
    };
    await start('IN_PROGRESS');
    if (!isMeasured) await app.store.dispatch.time.stopTime();
    await giveToBob([ADA]);
    const { time } = app.store.getState();

    // The first pause fails on the device, and must leave both the timer and the list of begun
    // orders as they were.
    app.device.broken.add('setGlobalContextData').add('deleteGlobalContextData');
    await expect(change('IN_PROGRESS', true)).rejects.toThrow();
    app.device.broken.clear();
    expect([app.store.getState().time, await hasBegun('lamp-1')]).toEqual([time, true]);

    await change('IN_PROGRESS', true);
    records.put('Status', { StatusId: 'lamp-2', MobileStatus: 'IN_PROGRESS' });
    await start('IN_PROGRESS');
    // After the pause nothing marks the part as begun, so the cloud is asked again and refuses
    // because of lamp-2.
    expect([shown, getTime()]).toEqual([['open', 'taken'], undefined]);
    setSelection();
    await giveToBob([]);
    // Once it is neither assigned nor selected, the order leaves the store.
    expect(Object.keys(app.store.getState().orders.byId)).toEqual(['pump']);
  },
);

test('an order that the user leads again and continues is in work, also without a timer', async () => {
  await openLamp([{ UserId: ADA }, { UserId: BOB }]);
  const { records } = app.device.cloud;
  records.put('MobileSettings', { ...automaticTime, AutoTimeConfirmationCreation: { IsVisible: false } });
  await app.sync();
  const part = records.get('WorkOrderSchedulingAssignment', 'lamp-1');
  const give = (more: RecordOf<'WorkOrderSchedulingAssignment'>) => {
    records.put('WorkOrderSchedulingAssignment', { ...part, ...more });
    return app.sync();
  };
  await start('IN_PROGRESS');
  await give({ UserId: BOB, AdditionalUserIds: [ADA] });
  await change('IN_PROGRESS', true);
  // The pause as a co-worker has taken the order off the list.
  expect(await hasBegun('lamp-1')).toBe(false);
  await give({ UserId: ADA });
  // `startTime` puts the order back on the list, since the user leads it again and there is no
  // timer to tell that it is in work.
  await start('IN_PROGRESS');
  expect([await hasBegun('lamp-1'), getTime()]).toEqual([true, undefined]);
});

test('a part that the office has moved can only be started if no colleague has begun another one', async () => {
  await openLamp([{ UserId: ADA }, { UserId: BOB }]);
  const { records } = app.device.cloud;
  records.put('WorkOrderSchedulingAssignment', {
    ...records.get('WorkOrderSchedulingAssignment', 'lamp-1'),
    UserId: BOB,
  });
  // The user has never begun lamp-1, so neither a timer nor the list lets the start pass without
  // the cloud.
  records.put('Status', { StatusId: 'lamp-2', MobileStatus: 'IN_PROGRESS' });
  await app.sync();
  await start('IN_PROGRESS');
  expect(shown).toEqual(['taken']);
});

test('a pool order is assigned to the user, and no other order can be started while its work goes on', async () => {
  // The assignment has no user yet.
  await openLamp([{}], true);
  await start('IN_PROGRESS');
  expect(app.device.cloud.records.get('WorkOrderSchedulingAssignment', 'lamp-1')?.UserId).toBe(ADA);

  setSelection('pump-ada');
  await start('IN_PROGRESS');
  // The timer belongs to the lamp, so `findObstacle` stops at 'otherOrder', and the pump gets no
  // status.
  await expect.poll(() => [shown, inCloud()]).toEqual([['open', 'otherOrder'], ['lamp-1 IN_PROGRESS']]);
});

test('the next order waits until the time of one that somebody else has ended is booked', async () => {
  await openLamp([{}]);
  setSelection('pump-ada');
  await start('IN_PROGRESS');
  const { time } = app.store.getState();
  // Marks the pump's timer as ended while its time is still there. `findObstacle` then answers
  // 'unbooked' instead of 'otherOrder'.
  app.store.dispatch.time.setTime({ ...time, endedAt: Date.now() });
  setSelection('lamp-1');
  await start('IN_PROGRESS');
  expect(shown).toEqual(['open', 'unbooked']);
});
