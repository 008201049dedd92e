/*
 * Tests syncs, reloads and logouts through the store's effects, with a simulated device and cloud
 * behind them. A fresh app is started for each test, and what its dialogs show is collected in
 * `shown`, in order, so that a test can compare all that the user was told. Tests that need an
 * answer from the user register dialogs of their own, which press a button. Failures come from
 * switches on the device and its cloud: no connection, a broken method, a refused call or an
 * answer that never comes.
 */
import { setTimeout } from 'node:timers/promises';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { getItem } from '~/device/storage';
import { bridge, SyncManager, SyncType } from '~/platform';
import { startApp } from '~tests/app';
import { PASSWORD } from '~tests/device';
import { Api } from '../api';
import { registerDialogs } from '../dialogs';
import { GlobalContext } from '../globalContext';
import { Integration } from '../integration';
import { checkBundleUpdate, ESync, Sync } from '.';
import { loadSynced } from './synced';
import { handOverWork } from './work';

const ada = 'ada@example.com';

let app: Awaited<ReturnType<typeof startApp>>;
let shown: string[];

beforeEach(async () => {
  app = await startApp({
    cloud: { records: { RoleAssignment: [{ RoleAssignmentId: 'r', Type: 'MOBILE' }] } },
  });
  shown = [];
  registerDialogs({
    showModal: ({ title, children }) => void shown.push(title, children),
    showAlert: title => void shown.push(title),
  });
});
// A test that uses fake timers would otherwise leave them to the next one, and to the stopping of
// the app.
afterEach(() => {
  vi.useRealTimers();
  return app.stop();
});

const calls = () => app.device.requests.map(({ name }) => name);

describe('a sync', () => {
  // Both syncs fail in the same way and set the error mark. The flag for a user who waits decides
  // whether a dialog opens. The date stays, since nothing was downloaded.
  it('without a connection only tells a user who waits for it', async () => {
    app.device.goOffline();
    const { syncDate } = app.store.getState().app;
    await app.store.dispatch.app.syncApp();
    expect([shown, app.reports]).toEqual([[], []]);
    await app.store.dispatch.app.syncApp(true);
    expect(shown).toEqual(["You're offline", 'Please connect your device with the internet']);
    expect(app.store.getState()).toMatchObject({ app: { syncDate }, appError: { syncError: true } });
  });

  it('moves the date of the last update only if a download has ended, and a restart keeps that date', async () => {
    const getDate = () => app.store.getState().app.syncDate;
    const begin = getDate();
    await app.store.dispatch.app.syncApp();
    const date = getDate();
    expect(date).toBeGreaterThan(begin);

    // As in a guest network: there is a connection, but it leads nowhere.
    app.device.cloud.offline = true;
    await app.store.dispatch.app.syncApp(true).catch(() => undefined);
    expect([shown, getDate()]).toEqual([['Error', 'An error occured during syncronization!'], date]);
    await app.restart();
    // Changes the date in the store first, so that the last check can pass only if `loadSynced`
    // brings the stored one back.
    app.store.dispatch.app.setSyncDate();
    await loadSynced(ada);
    expect(getDate()).toBe(date);
  });

  it("that fails doesn't log the user out, even if the failure contains 401", async () => {
    // The failure comes at once and not through the time limit, so the logout passes it on and
    // ends before anything of the session is removed.
    app.device.broken.add('startSync');
    await expect(app.store.dispatch.app.logoutUser()).rejects.toContain('startSync is broken.');
    expect(shown).toEqual(['Error', 'An error occured during syncronization!']);
    expect(app.store.getState().app.user.Email).toBe(ada);
  });

  // With unsent work the user is asked, and the answer decides. Without any there is no question:
  // the empty choice matches no button, and the logout goes through although the sync hasn't
  // ended.
  it.each([
    { unsent: true, choice: 'Cancel', stays: true },
    { unsent: true, choice: 'Confirm', stays: false },
    { unsent: false, choice: '', stays: false },
  ])('that gets no answer keeps nobody in the logout for minutes: $unsent $choice', async given => {
    registerDialogs({
      showAlert(title, _text, buttons) {
        shown.push(title);
        buttons.find(({ text }) => text === given.choice)?.onPress();
      },
    });
    if (given.unsent) await Api.patch('Comment', { CommentId: 'c' }, 'c');
    // Fakes just these two functions, so that the wait of 30 seconds passes at once.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    app.device.cloud.delay = () => new Promise(() => undefined);
    app.store.dispatch.app.logoutUser().catch(() => undefined);
    // Equals `PATIENCE` in the session effects. A longer limit there would leave the logout
    // waiting here.
    await vi.advanceTimersByTimeAsync(30_000);
    // Moves the fake clock by 1 ms at each look, so that steps of the logout that wait for a short
    // timer can go on.
    const isLeaving = async () => {
      await vi.advanceTimersByTimeAsync(1);
      return app.store.getState().loading.effects.app.logoutUser;
    };
    await expect.poll(isLeaving).toBe(false);
    expect(shown).toEqual(given.unsent ? ['Unsent work'] : []);
    const { loading, app: session } = app.store.getState();
    expect(session.user.Email).toBe(given.stays ? ada : undefined);
    // For a user who stays, the sync goes on in the background and keeps its busy flag.
    expect(loading.effects.app.syncApp).toBe(given.stays);
  });

  it.each([true, false])('that fails again lets the user leave. Unsent work: %s', async isUnsent => {
    // Declared out here because the dialog reads it when it opens, while the loop below assigns it
    // anew for each pass.
    let choice: string;
    registerDialogs({
      showAlert(title, text, buttons) {
        shown.push(title, text);
        buttons.find(({ text }) => text === choice)?.onPress();
      },
    });
    /** Answers the title of what the user sees. */
    async function logOut(syncFirst?: 'ifPossible') {
      shown = [];
      await app.store.dispatch.app.logoutUser(syncFirst).catch(() => undefined);
      return shown[0];
    }
    const { cloud } = app.device;
    // "Cancel" has to come first: it keeps the user logged in for the second pass, and "Confirm"
    // ends the session.
    for (choice of ['Cancel', 'Confirm']) {
      // After a sync that works, the next failure is a first one again.
      cloud.offline = false;
      await app.store.dispatch.app.syncApp();
      cloud.offline = true;
      if (isUnsent) await Api.patch('Comment', { CommentId: choice }, choice);
      // The first failure notes the date of the last download and keeps the user logged in. The
      // plain logout after it fails in the same way, since it may not leave unsynced. The third
      // attempt finds the noted date unchanged, so it syncs without an error dialog and asks
      // instead.
      expect(await logOut('ifPossible')).toBe('Error');
      // The app logs out inactive users by itself, and doesn't ask them.
      expect(await logOut()).toBe('Error');
      expect(app.store.getState().app.user.Email).toBe(ada);
      expect(await logOut('ifPossible')).toBe('Log out without synchronizing?');
      expect(shown[1]?.includes('There is still unsynced data')).toBe(isUnsent);
    }
    expect(app.store.getState().app.user).toEqual({});
  });

  it('that waits for its turn is shared by all callers', async () => {
    const { call } = bridge();
    let runs = 0;
    // Counts the full syncs that reach the device, whoever has asked for them, and passes the
    // calls on.
    bridge().call = (asked, ...answer) => {
      if (asked.parameters?.syncType === SyncType.FullSync) runs++;
      call(asked, ...answer);
    };
    await Promise.all([Sync.full(), Sync.full(), Sync.full(true)]);
    expect(runs).toBe(1);
    const first = Sync.full();
    // The first sync must have started before the others are requested, or they would simply share
    // it. Requests during a run wait for one further run together, which makes 1 + 1 + 1 = 3.
    await expect.poll(() => runs).toBe(2);
    await Promise.all([first, Sync.full(), Sync.full()]);
    expect(runs).toBe(3);
  });

  it('asks for a restart once a new version is here and nobody is typing, and leaves no other choice', async () => {
    const { cloud, starts } = app.device;
    // The versions are still the same here, so no question may appear.
    await checkBundleUpdate(true);
    expect(shown).toEqual([]);

    let isTyping = true;
    registerDialogs({
      isTyping: () => isTyping,
      showAlert(title, _text, buttons, cancelable) {
        shown.push(title, ...buttons.map(({ text }) => text));
        expect(cancelable).toBe(false);
        buttons[0]?.onPress();
      },
    });
    cloud.bundles = cloud.bundles.map(bundle => ({ ...bundle, version: '99.0.0' }));
    await checkBundleUpdate(true);
    // Gives a question that comes too early the time to show up. After `isTyping` turns false the
    // waiting check has to go on by itself, as it isn't called again.
    await setTimeout(50);
    expect(shown).toEqual([]);
    isTyping = false;
    await expect.poll(() => starts).toHaveLength(1);
    expect(shown).toEqual(['App Update', 'Confirm']);
  });
});

describe('a reload', () => {
  // Runs after the outer hook and brings the cloud's records onto the device without filling the
  // store. What a test then finds in the store comes from its own reload.
  beforeEach(() => SyncManager.startSync(SyncType.FullSync));
  const reload = () => app.store.dispatch.app.syncAppData(ESync.FULL);
  const roles = () => Object.keys(app.store.getState().roleAssignment);

  // The held answer fixes the order: the role is in the store and no error is marked while the
  // check of the user is still pending. Once released, the call is refused with 500, and that
  // failure sets the mark after the reload has long ended.
  it('fills the store without waiting for the cloud, and marks later that the user could not be checked', async () => {
    let answer = () => {};
    const answered = new Promise<void>(resolve => {
      answer = resolve;
    });
    app.device.cloud.delay = () => answered;
    app.device.cloud.refuse['read-user-mobile'] = 500;
    await reload();
    expect(roles()).toEqual(['r']);
    expect(app.store.getState().appError.syncError).toBe(false);
    answer();
    await expect.poll(() => app.store.getState().appError.syncError).toBe(true);
  });

  it('asks for the names of the tables only once, since they stay the same', async () => {
    const { call } = bridge();
    const methods: string[] = [];
    // Put in place after the hook's sync, so that the list holds the calls of this reload alone.
    bridge().call = (asked, ...answers) => {
      methods.push(asked.method);
      call(asked, ...answers);
    };
    await reload();
    expect(methods).toContain('queryBusinessObjects');
    expect(methods).not.toContain('getBusinessObjectTablename');
  });

  it.each([
    ['the session was refused', 401, true, 'Your account could not be authenticated!'],
    ['the user is inactive', 0, false, 'User does not exist'],
  ])('ends in a logout when %s, and the user is told why', async (_, status, IsUserActive, reason) => {
    // Status 0 means that nothing is refused. The call then succeeds, and the inactive user in its
    // answer causes the logout.
    app.device.cloud.refuse = status ? { 'read-user-mobile': status } : {};
    app.device.cloud.records.put('User', { Email: ada, Settings: { IsUserActive } }, ada);
    await reload();
    // The reload doesn't wait for the check of the user, so the logout may still be running when
    // it returns.
    await expect.poll(() => app.store.getState().app.user).toEqual({});
    expect(roles()).toEqual([]);
    await expect.poll(() => shown).toEqual(['Error', reason]);
  });
});

describe('a logout', () => {
  // Skips the sync, so these tests see the steps of leaving alone, and the list of calls can stay
  // empty.
  const logout = () => app.store.dispatch.app.logoutUser(false);
  /** Work that is kept aside for users can only be read while somebody is logged in. */
  const openAccount = () => Integration.call('login-user', { email: ada, password: PASSWORD });
  const held = async () => [await GlobalContext.read('WorkOrders'), await GlobalContext.read('timer')];
  const order = (userId: string, taskId: string) => ({ userId, workOrderTasks: [{ taskId }] });

  it('forgets the login and the persisted settings without any call to the cloud', async () => {
    await GlobalContext.write('password', 'secret');
    await GlobalContext.write('config', { sorting: 'DATE' });
    await GlobalContext.write('email', ada);
    // Two logouts at once must both succeed and leave the same result as one.
    await Promise.all([logout(), logout()]);
    expect(await GlobalContext.read('password')).toBeUndefined();
    expect(await GlobalContext.read('config')).toBeUndefined();
    expect(await GlobalContext.read('email')).toBe(ada);
    expect(await getItem('persist:root')).toBeNull();
    expect(calls()).toEqual([]);
  });

  it('keeps unsent work for its owner', async () => {
    const timer = { userId: ada, wosaId: 'w' };
    await GlobalContext.write('WorkOrders', [order(ada, '1'), order('bob', '2')]);
    await GlobalContext.write('timer', timer);
    // Puts the work of both owners aside, along with the timer, so nothing is left for the next
    // user to see.
    await logout();
    expect(await held()).toEqual([undefined, undefined]);
    await openAccount();

    // Bob gets back his own order. Ada's order and her timer stay aside until her login.
    await handOverWork('bob');
    expect(await held()).toEqual([[order('bob', '2')], undefined]);
    // Without this, Bob's order would be put aside once more by the next logout.
    await GlobalContext.clear('WorkOrders');
    await logout();
    await openAccount();

    // The order is in both places, as after a login that was interrupted.
    await GlobalContext.write('WorkOrders', [order(ada, '1'), order(ada, '3')]);
    // Order 1 is both aside and in place, and must appear once in the result. The second call
    // finds nothing more to hand over and has to leave the list and the timer unchanged.
    await handOverWork(ada);
    expect(await held()).toEqual([[order(ada, '1'), order(ada, '3')], timer]);
    await handOverWork(ada);
    expect(await held()).toEqual([[order(ada, '1'), order(ada, '3')], timer]);
  });

  it('keeps the timer even if the orders cannot be kept aside', async () => {
    const timer = { userId: ada, wosaId: 'w' };
    // The null entry has no owner to read, which makes keeping the orders aside fail. They must
    // then stay where they are, while the timer is still put aside under its owner's name.
    await GlobalContext.write('WorkOrders', [null, order(ada, '1')]);
    await GlobalContext.write('timer', timer);
    await logout();
    expect(await held()).toEqual([[null, order(ada, '1')], undefined]);
    await openAccount();
    expect(await GlobalContext.read(`timer~${ada}`)).toEqual([timer]);
  });
});
