/*
 * Plays through the start of work on a pool order while the simulated cloud loses, refuses or
 * never receives the request. The tests compare up to three things: the owner in the cloud's
 * records, the status on the device, and what the dialogs said. `beforeEach` starts a new app with
 * one assignment that has no owner, and empties `told` before the dialogs that fill it are
 * registered.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { registerDialogs } from '~/core/dialogs';
import { answerOddly } from '~tests/answerOddly';
import { startWithOrder } from '~tests/order';
import { takePoolOrder } from './poolOrder';
import { setSelection } from './selection';

const ADA = 'ada@example.com';
const INITIALIZE = 'initialize-pool-order-transactional-data';
const north = { OrganizationId: 'north' };
const assignment = { WorkOrderSchedulingAssignmentId: 'lamp-free', OrderId: 'lamp', ...north };

let app: Awaited<ReturnType<typeof startWithOrder>>;
/** What the app has told the user, by its first words. */
let told: string[];
beforeEach(async () => {
  app = await startWithOrder({
    WorkOrder: [{ OrderId: 'lamp', OrderTypeId: 'REPAIR', Title: 'Lamp', ...north, IsPoolOrder: true }],
    WorkOrderSchedulingAssignment: [assignment],
  });
  told = [];
  const tell = (text: unknown) => {
    const start = String(text).split(' ').slice(0, 3).join(' ');
    // An equal message takes the place of the first.
    if (told.at(-1) !== start) told.push(start);
  };
  registerDialogs({ showModal: ({ children }) => tell(children), showAlert: (_, text) => tell(text) });
});
afterEach(() => app.stop());

const start = () => app.store.dispatch.status.changeStatus({ id: 'lamp-free', status: 'IN_PROGRESS' });
const getStatus = () => app.store.getState().status['lamp-free']?.MobileStatus;
/**
 * Reads the cloud's record and not the device's, so it can name an owner of whom the app hasn't
 * heard yet.
 */
const getOwner = () => app.device.cloud.records.get('WorkOrderSchedulingAssignment', 'lamp-free')?.UserId;

/** The next answer gets lost, and the connection breaks with it if nothing else is said. */
function loseAnswer(isBroken = true) {
  const { cloud } = app.device;
  // The hook removes itself first, so only one answer is lost. The cloud has done its work by
  // then: the owner is set although the call fails.
  cloud.delay = () => {
    cloud.delay = undefined;
    cloud.offline = isBroken;
    throw new Error('There is no connection.');
  };
}

test('a start whose answer gets lost goes on if the order was assigned', async () => {
  // The connection holds, so the download after the lost answer succeeds and finds the user as
  // owner. That outweighs the failure.
  loseAnswer(false);
  await start();
  expect([getStatus(), told]).toEqual(['IN_PROGRESS', []]);
  await app.sync();
  expect(told).toEqual([]);
});

test('after a lost answer the next sync tells whose the order is, also after a restart', async () => {
  loseAnswer();
  await expect(start()).rejects.toThrow();
  // `splice(0)` also empties `told`, so the last check sees only what comes after the restart.
  expect([getOwner(), getStatus(), told.splice(0)]).toEqual([ADA, undefined, ['The connection broke']]);
  await app.restart();
  app.device.cloud.offline = false;
  await app.sync();
  await app.sync();
  expect(told).toEqual(['You have asked']);
});

test('a second try starts the order, even if the cloud refuses what it has assigned already', async () => {
  loseAnswer();
  await expect(start()).rejects.toThrow();
  app.device.cloud.offline = false;
  // The id is still in the list of asked orders from the first try. The refusal therefore doesn't
  // count as final: the records are downloaded and name the user.
  app.device.cloud.refuse[INITIALIZE] = 409;
  await start();
  expect([getStatus(), told]).toEqual(['IN_PROGRESS', ['The connection broke']]);
});

test('after an answer of `false` the work starts only if the order was assigned', async () => {
  const { cloud } = app.device;
  answerOddly(cloud, INITIALIZE, false);
  cloud.refuse[INITIALIZE] = 500;
  await expect(start()).rejects.toThrow();
  expect([getOwner(), getStatus(), told]).toEqual([undefined, undefined, ['Something is wrong,']]);
  cloud.refuse = {};
  await start();
  expect([getOwner(), getStatus()]).toEqual([ADA, 'IN_PROGRESS']);
});

test('who has given up hears that the order was assigned all the same', async () => {
  // With `isWanted` false from the start, the id stays in the list until `tellAssigned` finds that
  // the order is the user's.
  await takePoolOrder('lamp-free', () => false);
  expect([getOwner(), told]).toEqual([ADA, ['You have asked']]);
});

test('who gives up and starts again hears nothing of the first request', async () => {
  // Both requests are for the same id. If the first ends early, the second is still in `running`
  // and `tellAssigned` skips the id; if the second ends early, it has already taken the id off the
  // list.
  await Promise.all([takePoolOrder('lamp-free', () => false), start()]);
  expect([getStatus(), told]).toEqual(['IN_PROGRESS', []]);
});

test.each([true, false])(
  'a colleague has taken the order before the cloud was reached (open: %s)',
  async isOpen => {
    const { cloud } = app.device;
    if (isOpen) setSelection('lamp-free');
    // Unlike `delay`, this fails before the cloud assigns anything, so the colleague stays the
    // owner. The failure is no refusal, so the user reads that the order was taken away, not that
    // the connection failed.
    cloud.delayRequest = () => {
      cloud.delayRequest = undefined;
      cloud.records.put('WorkOrderSchedulingAssignment', { ...assignment, UserId: 'bob@example.com' });
      cloud.records.put('WorkOrder', { OrderId: 'lamp', OrderTypeId: 'REPAIR', ...north });
      throw new Error('There is no connection.');
    };
    await expect(start()).rejects.toThrow();
    expect([getOwner(), getStatus(), told.splice(0)]).toEqual([
      'bob@example.com',
      undefined,
      ['The office has'],
    ]);
    // Without a refusal the id can still be in the list. The sync then drops it silently, because
    // the owner is somebody else.
    await app.sync();
    expect(told).toEqual([]);
  },
);
