/*
 * Runs logins, restarts and logouts against a simulated device and cloud, and checks who is the
 * current user, which login is remembered and what unsent work survives. Each test starts with
 * nobody logged in, while the cloud knows ada and bob. The tests then disturb the cloud, the disk
 * or single calls to the host, and open the app through logIn or resumeLogin. What comes back
 * after a restart was stored on the device.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { getAccountUser } from '~/device/account';
import { startApp } from '~tests/app';
import { PASSWORD } from '~tests/device';
import { Api } from './api';
import { registerDialogs } from './dialogs';
import { GlobalContext } from './globalContext';
import { Integration } from './integration';
import { logIn, registerTokenRenewal, resumeLogin } from './login';
import { selectNeedsSync } from './models/appError';
import { forgetCredentials, getUserContext } from './storedLogin';
import { Sync } from './sync';
import { hasUnsentWork } from './unsentWork';

const [ada, bob] = ['ada@example.com', 'bob@example.com'];
const user = (Email: string) => ({ Email, Settings: { IsUserActive: true } });

let app: Awaited<ReturnType<typeof startApp>>;
let shown: string[];
beforeEach(async () => {
  app = await startApp({
    user: null,
    cloud: { users: { [ada]: PASSWORD, [bob]: PASSWORD }, records: { User: [user(ada), user(bob)] } },
  });
  shown = [];
  registerDialogs({
    // Both callbacks read the variable when they are called, so a test may put a new array into it
    // and they go on with that one.
    showModal: ({ children }) => void shown.push(children),
    closeAll: () => void shown.splice(0),
  });
});
afterEach(() => app.stop());

const getUser = () => app.store.getState().app.user.Email;
const getPassword = async () => (await getUserContext()).password;
const refuse = (status: number) => {
  app.device.cloud.refuse['login-user'] = status;
};

// logIn remembers the login only after the cloud has accepted it, so a failure of login-user
// leaves neither a current user nor a password.
it.each([
  ['offline', () => app.device.goOffline()],
  ['while the server is down', () => refuse(500)],
])("doesn't open the app after a typed login %s", async (_, disturb) => {
  disturb();
  await expect(logIn({ email: ada, password: PASSWORD })).rejects.toBeDefined();
  expect([getUser(), await getPassword()]).toEqual([undefined, undefined]);
});

// The second column tells whether the user stays. logInAgain signs out only if isRefusal holds,
// which among these is the case for the 403. A lost connection, a 500 or an ended session leaves
// the login in place.
it.each([
  ['offline', true, () => app.device.goOffline()],
  ['while the cloud is out of reach', true, () => Object.assign(app.device.cloud, { offline: true })],
  ['while the server is down', true, () => refuse(500)],
  ['whose session has run out', true, () => app.device.cloud.endSessions()],
  ['that the server refuses', false, () => refuse(403)],
])(
  'opens the app at once for a remembered login %s, and the user stays logged in: %s',
  async (_, stays, disturb) => {
    await logIn({ email: ada, password: PASSWORD });
    await app.restart();
    // Empties the user, so that the address found below can only come from resumeLogin.
    app.store.dispatch.app.reset();
    disturb();
    shown = ['Earlier'];
    await resumeLogin();
    expect(getUser()).toBe(ada);

    // Other calls wait for the login.
    await Integration.call('read-comments', {}).catch(() => undefined);
    if (!stays) await expect.poll(getUser).toBeUndefined();
    expect([getUser(), await getPassword()]).toEqual(stays ? [ada, PASSWORD] : [undefined, undefined]);
    // A logout drops what the user was told before, but not its reason.
    await expect.poll(() => shown).toEqual(stays ? ['Earlier'] : ['The server refuses login-user.']);
  },
);

it('opens the app with a warning mark if something is unsent, until the first sync has sent it', async () => {
  const isMarked = () => selectNeedsSync(app.store.getState());
  await logIn({ email: ada, password: PASSWORD });
  expect(isMarked()).toBe(false);
  await Api.patch('Comment', { CommentId: 'last' }, 'last');
  // Both ways end in openApp, which sets the mark from hasUnsentWork. The download inside logIn
  // doesn't send the comment, so it is marked there, too.
  for (const open of [resumeLogin, () => logIn({ email: ada, password: PASSWORD })]) {
    await app.restart();
    await open();
    expect(isMarked()).toBe(true);
  }
  await Sync.full();
  expect(isMarked()).toBe(false);
});

it('opens unsent records with a new login if the device has lost its key, and the first login comes back with that', async () => {
  const open = async () => {
    await app.restart();
    app.store.dispatch.app.reset();
    await resumeLogin();
    return getUser();
  };
  const loseKey = async () => {
    const { disk } = app.device;
    const reading = vi.spyOn(disk, 'secretKey').mockRejectedValue(new Error('Damaged'));
    // What fails on a full disk doesn't count.
    vi.spyOn(disk, 'isFull').mockResolvedValueOnce(true);
    // Of these seven starts the first meets the full disk, so six count. The eighth start, below,
    // is the seventh that counts, and it opens without a user instead of failing.
    for (let tries = 0; tries < 7; tries++) await expect(open()).rejects.toThrow('Damaged');
    expect(await open()).toBeUndefined();
    return () => reading.mockRestore();
  };
  await logIn({ email: ada, password: PASSWORD });
  await Api.patch('Comment', { CommentId: 'last' }, 'last');

  let findKey = await loseKey();
  await logIn({ email: ada, password: PASSWORD });
  expect(await hasUnsentWork()).toBe(true);
  expect(await open()).toBe(ada);
  // As after a wrong password.
  await forgetCredentials();
  findKey();
  expect(await open()).toBe(ada);

  // It doesn't come back after a logout, or if somebody else has logged in.
  for (const email of [ada, bob]) {
    findKey = await loseKey();
    await logIn({ email, password: PASSWORD });
    if (email === ada) await app.store.dispatch.app.logoutUser(false);
    findKey();
    // Nobody is logged in after either round, not even bob, who didn't log out.
    expect([await open(), await getAccountUser()]).toEqual([undefined, '']);
    await logIn({ email: ada, password: PASSWORD });
  }
});

it("forgets a remembered login whose records can't be read, as soon as somebody else signs in", async () => {
  await logIn({ email: ada, password: PASSWORD });
  await app.restart();
  app.store.dispatch.app.reset();
  const { broken, cloud } = app.device;
  // Makes resumeLogin fail in openApp, after it has handed the login to beforeCalls. So ada isn't
  // opened, but the next call to the cloud still waits for her login.
  broken.add('queryBusinessObject');
  await expect(resumeLogin()).rejects.toThrow();
  broken.clear();
  // One of its calls is still on its way.
  let answer = () => {};
  cloud.delay = () => new Promise<void>(resolve => (answer = resolve));
  Integration.call('read-comments', {}).catch(() => undefined);
  await expect.poll(() => cloud.requests.at(-1)?.name).toBe('login-user');
  // Just the request that is already on its way stays held. Bob's login must not wait.
  cloud.delay = undefined;

  await logIn({ email: bob, password: PASSWORD });
  answer();
  await Integration.call('read-comments', {}).catch(() => undefined);
  expect([getUser(), await getAccountUser(), await getPassword()]).toEqual([bob, bob, PASSWORD]);
});

it('begins with an empty store if the app was closed in the last moment of a logout', async () => {
  await logIn({ email: ada, password: PASSWORD });
  app.store.dispatch.followUpTask.setSelected('hers');
  // Removes the login but leaves the store as it is, which is the state between two steps of a
  // logout.
  await forgetCredentials();
  await app.restart();
  await resumeLogin();
  expect([getUser(), app.store.getState().followUpTask.selectedId]).toEqual([undefined, 'hers']);
  await logIn({ email: bob, password: PASSWORD });
  expect([getUser(), app.store.getState().followUpTask.selectedId]).toEqual([bob, undefined]);
  await app.restart();
  expect(app.store.getState().followUpTask.selectedId).toBeUndefined();
});

it('renews a token that runs out within a minute before it logs in, and asks again after nobody answered', async () => {
  const tokens = (id_token: string, expires_in: number) =>
    ({ id_token, expires_in, session_state: '', scope: '', token_type: 'id_token' }) as const;
  // expires_in is compared with the clock as a point in time in milliseconds. This token has 50
  // seconds left, less than the margin of 60, so logInAgain renews it before it asks the cloud.
  await logIn({ email: ada, password: PASSWORD, identityProviderAuth: tokens('old', Date.now() + 50_000) });
  await app.restart();
  await resumeLogin();
  const renewed: string[] = [];
  registerTokenRenewal(async (email, token) => {
    renewed.push(`${email} ${token}`);
    if (renewed.length === 1) throw new Error('Not now.');
    // The new token equals the password that the cloud knows, because toLogin sends the token as
    // the password.
    return tokens(PASSWORD, Date.now() + 60_000);
  });
  await expect(Sync.full()).rejects.toThrow('Not now.');
  expect(getUser()).toBe(ada);
  await Sync.full();
  await Sync.full();
  // The first sync fails with the renewal, the second renews and logs in, and the third needs no
  // new login. Both renewals get the old token, since the failed one replaced nothing.
  expect(renewed).toEqual([`${ada} old`, `${ada} old`]);
  expect((await getUserContext()).identityProviderAuth?.id_token).toBe(PASSWORD);
});

it.each([
  ["the last user's password cannot be removed", 'deleteGlobalContextData'],
  ['the new address cannot be written', 'setGlobalContextData'],
])('aborts a login if %s, since the next start would open the wrong account', async (_, call) => {
  await logIn({ email: ada, password: PASSWORD });
  app.store.dispatch.app.reset();
  app.device.broken.add(call);
  // Both failures happen in rememberLogin, inside the try block of logIn, which closes the account
  // and passes the failure on.
  await expect(logIn({ email: bob, password: PASSWORD })).rejects.toThrow('Not stored.');
  expect(getUser()).toBeUndefined();

  app.device.broken.clear();
  await app.restart();
  await resumeLogin();
  expect(getUser()).toBeUndefined();
  expect(await GlobalContext.read('email')).toBe(ada);
});
