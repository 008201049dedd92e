/*
 * Plays whole working days of two users who share one device, against a test cloud that can
 * refuse, delay or end sessions. Each test logs users in and out in turn, and compares what the
 * cloud has received with what the app's state and the device hold. The point is that nobody's
 * work is lost, sent twice or shown to the other user. The order of steps matters: connection,
 * refusals and delays are switched just before the call that they should hit.
 */
import { setTimeout } from 'node:timers/promises';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { getAccountUser } from '~/device/account';
import { MobileStatuses } from '~/schema';
import { startApp } from '~tests/app';
import { PASSWORD, type TestDevice } from '~tests/device';
import { Api } from './api';
import { GlobalContext } from './globalContext';
import { Integration } from './integration';
import { logIn, resumeLogin } from './login';
import { selectNeedsSync } from './models/appError';
import { ESync } from './sync';

const [ada, bob] = ['ada@example.com', 'bob@example.com'];

const user = (Email: string) => ({ Email, MainOrganizationId: 'home', Settings: { IsUserActive: true } });
const order = (OrderId: string) => ({ OrderId, Title: OrderId, OrderTypeId: 'PM', OrganizationId: 'home' });
/**
 * The id follows from the order's, so the tests can select 'pump-1' or 'lift-1' without looking it
 * up.
 */
const assignment = (UserId: string, OrderId: string) => ({
  WorkOrderSchedulingAssignmentId: `${OrderId}-1`,
  OrderId,
  UserId,
});

let app: Awaited<ReturnType<typeof startApp>>;
let device: TestDevice;

// Each test gets an app and a cloud of its own, as the tests change the records of both. Ada is
// assigned to the pump and Bob to the lift, so the visible orders tell whose data is loaded.
beforeEach(async () => {
  app = await startApp({
    user: null,
    cloud: {
      users: { [ada]: PASSWORD, [bob]: PASSWORD },
      records: {
        User: [user(ada), user(bob)],
        WorkOrderSettings: [
          { WorkOrderSettingsId: 's', RelevantOrderTypes: ['PM'], Organizations: ['home'] },
        ],
        WorkOrder: [order('pump'), order('lift')],
        WorkOrderSchedulingAssignment: [assignment(ada, 'pump'), assignment(bob, 'lift')],
      },
    },
  });
  device = app.device;
});
afterEach(() => app.stop());

async function sync() {
  await app.store.dispatch.app.syncApp();
  await app.store.dispatch.app.syncAppData(ESync.FULL);
}

async function signIn(email: string) {
  await Integration.call('login-user', { email, password: PASSWORD }, true);
  await app.store.dispatch.app.getUser(email);
  await sync();
}

const state = () => app.store.getState();
const comment = (CommentId: string) => Api.patch('Comment', { CommentId, ObjectId: 'pump' }, CommentId);
/**
 * This and `titles` read the cloud's records, not the device's. They show what has really arrived,
 * and a record sent twice would appear twice.
 */
const comments = () => device.cloud.records.list('Comment').map(({ CommentId }) => CommentId);
const titles = () => device.cloud.records.list('WorkOrder').map(({ Title }) => Title);

it("all work of a day arrives once, after a restart, refusals, a logout and another user's login", async () => {
  await signIn(ada);
  expect(Object.keys(state().orders.byId)).toEqual(['pump']);

  // The technician works in a cellar.
  device.goOffline();
  await comment('first');
  await comment('second');
  app.store.dispatch.orders.setSelectedId('pump');
  app.store.dispatch.workOrderSchedulingAssignment.setSelectedId('pump-1');
  await app.store.dispatch.time.startTime(MobileStatuses.IN_PROGRESS);
  // Kept for the comparison at the end, after a restart, the end of the session and Bob's login.
  const { time: timer } = state();
  await app.store.dispatch.orders.createWorkOrder({
    Title: 'Replace the seal',
    OrderTypeId: 'PM',
    StartDate: Date.now(),
    images: [],
  });
  await sync();
  expect(state().appError.syncError).toBe(true);

  await app.restart();
  await app.store.dispatch.app.getUser(ada);

  // The cloud accepts only some of the records.
  device.cloud.refuse = { second: 422, 'write-work-orders-mobile': 500 };
  device.goOnline();
  await sync();
  // Only 'first' got through. 'second' and the new order were refused and have to stay on the
  // device.
  expect([comments(), titles()]).toEqual([['first'], ['pump', 'lift']]);
  // The new order is still to be sent.
  await expect.poll(() => selectNeedsSync(state())).toBe(true);

  // The session has run out.
  device.cloud.endSessions();
  // Not awaited: what counts is that the ended session empties the user, which the next line polls
  // for.
  sync();
  await expect.poll(() => state().app.user).toEqual({});
  expect([state().orders.byId, state().time]).toEqual([{}, {}]);

  device.cloud.refuse = {};
  await signIn(bob);
  expect(Object.keys(state().orders.byId)).toEqual(['lift']);
  // Ada's unsent comment and her running timer must not be visible to Bob.
  expect([await Api.get('Comment'), await GlobalContext.read('timer')]).toEqual([new Map(), undefined]);
  await app.store.dispatch.app.logoutUser();
  // The cloud refuses nothing any more, yet Bob's sync and logout have sent none of Ada's work. It
  // has to wait for her own login.
  expect([comments(), titles()]).toEqual([['first'], ['pump', 'lift']]);

  await signIn(ada);
  // The queued orders are sent while the reload goes on.
  await expect.poll(() => Object.values(state().orders.byId)).toHaveLength(2);
  // 'first' was accepted before the logout and isn't sent again, while the two refused records now
  // arrive once each.
  expect([comments(), titles()]).toEqual([
    ['first', 'second'],
    ['pump', 'lift', 'Replace the seal'],
  ]);
  expect(await Api.get('Comment', { selection: 'Source = ?', selectionArgs: ['MOB'] })).toEqual(new Map());
  expect(state().time).toEqual(timer);
  await expect.poll(() => selectNeedsSync(state())).toBe(false);
});

/**
 * Holds back the cloud's answers to all calls from now on, until `cloud.delay` is removed. The answered function
 * releases them.
 */
function holdAnswers() {
  // The promise runs its function at once, so `release` is already the real one when it is
  // answered.
  let release = () => {};
  const held = new Promise<void>(resolve => {
    release = resolve;
  });
  // All calls wait for the same promise, so one release answers them together. Removing `delay`
  // later frees only new calls; those already waiting stay held.
  device.cloud.delay = () => held;
  return release;
}

/** Gives late answers time to do harm. */
const settle = () => setTimeout(100);

it('late answers of the cloud to one user change nothing for the next', async () => {
  await logIn({ email: ada, password: PASSWORD });
  await app.restart();
  app.store.dispatch.app.reset();

  // The remembered login gets no answer. Ada logs out for Bob while her last comment is being stored.
  const answerAda = holdAnswers();
  await resumeLogin();
  // Neither this sync nor the comment below is awaited. The sync can't finish while the answers
  // are held, and the logout should overlap with the storing of the comment.
  sync();
  await settle();
  comment('last');
  await app.store.dispatch.app.logoutUser(false);
  device.cloud.delay = undefined;
  await logIn({ email: bob, password: PASSWORD });
  await sync();
  // Ada's answers arrive only now, when Bob is logged in and synced. They must change neither the
  // user in the state nor the account kept on the device.
  answerAda();
  await settle();
  expect([state().app.user.Email, await getAccountUser()]).toEqual([bob, bob]);
  expect([Object.keys(state().orders.byId), await Api.get('Comment')]).toEqual([['lift'], new Map()]);

  // Bob logs out before the answers arrive that his order was created and that his session has ended.
  const answerBob = holdAnswers();
  const { createWorkOrder } = app.store.dispatch.orders;
  createWorkOrder({ Title: 'Oil the lift', OrderTypeId: 'PM', StartDate: Date.now(), images: [] });
  // The order is in the cloud although its answer is still held. Without this wait, the logout
  // could come before the request.
  await expect.poll(titles).toContain('Oil the lift');
  device.cloud.endSessions();
  sync();
  await settle();
  await app.store.dispatch.app.logoutUser(false);
  device.cloud.delay = undefined;
  await logIn({ email: ada, password: PASSWORD });
  await sync();
  // Among these answers is the end of Bob's session, which must not log Ada out.
  answerBob();
  await settle();
  expect([state().app.user.Email, Object.keys(state().orders.byId)]).toEqual([ada, ['pump']]);
  expect(comments()).toEqual(['last']);

  await app.store.dispatch.app.logoutUser();
  await logIn({ email: bob, password: PASSWORD });
  await sync();
  // Bob was gone when the answer about his order came, and still the order exists only once after
  // his next sync.
  expect(titles()).toEqual(['pump', 'lift', 'Oil the lift']);
});

it('a timer that could not be kept aside at the logout is not lost', async () => {
  await signIn(ada);
  app.store.dispatch.workOrderSchedulingAssignment.setSelectedId('pump-1');
  await app.store.dispatch.time.startTime(MobileStatuses.IN_PROGRESS);
  const { time: timer } = state();

  // From here on the device fails to store such data, so Ada's timer can't be put aside at her
  // logout.
  device.broken.add('setGlobalContextData');
  await app.store.dispatch.app.logoutUser(false);
  // The login may fail on the broken device. Either way the test goes on, since only Ada's timer
  // matters.
  await signIn(bob).catch(() => undefined);
  app.store.dispatch.workOrderSchedulingAssignment.setSelectedId('lift-1');
  await expect(app.store.dispatch.time.startTime(MobileStatuses.IN_PROGRESS)).rejects.toThrow();
  // Even starting and stopping a timer for Bob must not replace or remove the one that Ada left
  // behind.
  await app.store.dispatch.time.stopTime();
  await app.store.dispatch.app.logoutUser(false);

  device.broken.clear();
  await signIn(ada);
  expect(state().time).toEqual(timer);
});
