/*
 * Tests `performLogin` and its helpers against an app with a simulated device and cloud. Each case
 * first disturbs the connection or the server, then logs in and compares the current user, the
 * stored password and the kind of failure.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { getUserContext } from '~/core/storedLogin';
import { startApp } from '~tests/app';
import { PASSWORD } from '~tests/device';
import { checkUser, isRefusal, performLogin } from './performLogin';

const email = 'ada@example.com';

let app: Awaited<ReturnType<typeof startApp>>;
// The reset leaves no current user, so a user found later was set by the login under test.
beforeEach(async () => {
  app = await startApp();
  app.store.dispatch.app.reset();
});
afterEach(() => app.stop());

const getUser = () => app.store.getState().app.user.Email;

it.each<[string, boolean, boolean, () => unknown]>([
  ['a typed login', false, true, () => undefined],
  ['a typed login offline', false, false, () => app.device.goOffline()],
  ['a typed login while the server is down', false, false, () => refuse(500)],
  ['a remembered login offline', true, true, () => app.device.goOffline()],
  ['a remembered login while the cloud is out of reach', true, true, () => loseCloud()],
  ['a remembered login while the server is down', true, true, () => refuse(500)],
  ['a remembered login that the server refuses', true, false, () => refuse(403)],
])('%s (remembered: %s) opens the app: %s', async (_, isRemembered, opens, prepare) => {
  prepare();
  // A failure becomes a value here, so that the state can be checked after it. Success gives
  // undefined.
  const failure = await performLogin({ email, password: PASSWORD }, isRemembered).catch(cause => cause);
  expect(getUser()).toBe(opens ? email : undefined);
  expect((await getUserContext()).password).toBe(opens ? PASSWORD : undefined);
  // Only the remembered login with status 403 counts as a refusal. The typed ones fail by a lost
  // connection or status 500, which say nothing about the login.
  expect(isRefusal(failure)).toBe(isRemembered && !opens);
});

const refuse = (status: number) => {
  app.device.cloud.refuse['login-user'] = status;
};
const loseCloud = () => {
  app.device.cloud.offline = true;
};

it('says so when the device has no record of the user', async () => {
  // The login must be a remembered one: it gets past the unreachable server and fails only when
  // the user is looked up on the device.
  app.device.goOffline();
  const login = { email: 'eve@example.com', password: PASSWORD };
  await expect(performLogin(login, true)).rejects.toThrow('Your user data has not reached this device.');
});

it('checks the user whatever the letter case, and knows who is inactive', async () => {
  expect(await checkUser('Ada@Example.com')).toBe(false);
  await expect(checkUser('nobody@example.com')).rejects.toThrow('User does not exist');
});
