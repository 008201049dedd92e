import { inTime } from '~/core/async';
import { isAuthenticationError } from '~/core/helpers/errors';
import { Integration, IntegrationError } from '~/core/integration';
import { store } from '~/core/store';
import { type Login, rememberLogin } from '~/core/storedLogin';
import { Sync } from '~/core/sync';
import { getGlobalT } from '~/i18n';
import { BundleManager } from '~/platform';
import { AuthTypes, BundleName, type RecordOf } from '~/schema';

/** Asks the server for the user, and answers whether they sign in with the identity provider. */
export async function checkUser(email: string): Promise<boolean> {
  const { Settings, authType } = await Integration.call<{
    Settings?: RecordOf<'User'>['Settings'];
    authType?: AuthTypes;
  }>('read-user-mobile', { key: email.toLowerCase() });
  if (!Settings?.IsUserActive) throw new Error(getGlobalT()('screens:Login.inactiveUserError'));
  return authType === AuthTypes.OAUTH || authType === AuthTypes.OIDC;
}

/** How many seconds a weak connection may keep somebody from the orders on the device. */
const PATIENCE = 20;

/**
 * Signs in and opens the app. A typed login needs the server's yes; a remembered one goes on while the server can't be
 * asked.
 */
export async function performLogin(login: Login, isRemembered: boolean): Promise<void> {
  const { email, password } = login;
  await Sync.setSyncTimeout({ readTimeout: 180, syncTimeout: 20 });
  const answer = Integration.call('login-user', { email, password }, true);
  try {
    await (isRemembered ? inTime(PATIENCE, answer) : answer);
  } catch (failure) {
    if (!isRemembered || isRefusal(failure)) throw failure;
  }
  await openApp(login);
}

/** Makes the user the current one, by which the app opens, and remembers the login. */
export async function openApp(login: Login): Promise<void> {
  await rememberLogin(login);
  const user = await store.dispatch.app.getUser(login.email);
  if (!user) throw new Error(getGlobalT()('screens:Login.missingUserError'));

  const { AutoStart } = user.Settings?.MobileApplications ?? {};
  if (AutoStart && AutoStart !== BundleName.Lumenfold) await BundleManager.callBundle(AutoStart);
}

/** Whether the server said no. A time-out or an overload says nothing about the login. */
export function isRefusal(failure: unknown): boolean {
  if (!(failure instanceof IntegrationError)) return isAuthenticationError(failure);
  const { status = 0 } = failure;
  return status >= 400 && status < 500 && status !== 408 && status !== 429;
}
