import { closeAccount } from '~/device/account';
import { getGlobalT } from '~/i18n';
import { BundleManager, SyncManager, SyncType, startSession } from '~/platform';
import { BundleName, type RecordOf } from '~/schema';
import { isAccountOf } from './account';
import { inTime } from './async';
import { getErrorDescriptionByJson, ToldError } from './helpers/errors';
import { beforeCalls, Integration, isRefusal } from './integration';
import { logFailure } from './log';
import { PoolMigrator } from './migrations';
import { showFailure } from './showFailure';
import { signOut } from './signOut';
import { store } from './store';
import { getUserContext, type IdentityProviderAuth, type Login, rememberLogin } from './storedLogin';
import { Sync } from './sync';
import { loadSynced, noteSynced } from './sync/synced';
import { hasUnsentWork } from './unsentWork';

/** Logs in with the data that the user has typed. The app opens once the server has accepted them. */
export async function logIn(login: Login): Promise<void> {
  const { email, password } = login;
  // A remembered login may still wait for the cloud, if its user's records could not be read at the start. Its answer
  // would switch the host to that user's account.
  startSession();
  // The start restores parts of the store before it knows the user. After an incomplete logout they are the last user's.
  store.dispatch.app.reset();
  await Sync.setSyncTimeout({ readTimeout: 180, syncTimeout: 20 });
  await Integration.call('login-user', { email, password });
  try {
    await rememberLogin(login);
    await PoolMigrator.begin(email);
    await store.dispatch.orders
      .listBegun(email)
      .catch(cause => logFailure('Cannot tell what is in work: ', cause));
    // If this fails, the records of an earlier login may be enough. The first sync tries again. After it the user can work
    // while the first sync brings the pictures.
    await SyncManager.startSync(SyncType.DownloadBusinessObjectsOnly).then(
      () => noteSynced(true, email),
      failure => logFailure('Cannot download the records: ', failure),
    );
    await openApp(email);
  } catch (failure) {
    await closeAccount();
    throw failure;
  }
}

/**
 * Opens the app at once for the remembered user, with the records on the device. The login in the cloud runs in the
 * background, and calls to the cloud wait for it.
 */
export async function resumeLogin(): Promise<void> {
  const { email, password, identityProviderAuth } = await getUserContext();
  const credential = identityProviderAuth?.id_token || password;
  if (!email || !credential) return;
  if (!(await isAccountOf(email))) return store.dispatch.app.logoutUser(false);

  beforeCalls(logInAgain({ email, password: credential, identityProviderAuth }));
  await openApp(email);
}

/** Makes this the current user, which opens the app. Then another app of the host may start in place of this one. */
async function openApp(email: string): Promise<void> {
  await loadSynced(email);
  // The first sync can take minutes. Until its end the sync button has a warning mark if something is unsent.
  store.dispatch.appError.setSyncError(await hasUnsentWork().catch(() => false));
  const user = (await isAccountOf(email)) && (await store.dispatch.app.getUser(email));
  if (!user) throw new ToldError(getGlobalT()('screens:Login.missingUserError'));
  await startOtherApp(user).catch(showFailure);
}

async function startOtherApp({ Settings }: RecordOf<'User'>) {
  const { AutoStart } = Settings?.MobileApplications ?? {};
  if (AutoStart && AutoStart !== BundleName.Lumenfold) await BundleManager.callBundle(AutoStart);
}

/** How many seconds calls wait for a login. An answer that comes later still counts. */
const PATIENCE = 20;

/** How many milliseconds before its end a token is renewed. It could otherwise run out on its way to the cloud. */
const MARGIN = 60_000;

/** Repeats a remembered login until the server accepts it. If the server refuses it, the user is logged out. */
const logInAgain = (remembered: Login) => async (done: () => void) => {
  const { email, identityProviderAuth: held } = remembered;
  const isExpired = held?.expires_in && held.expires_in - MARGIN < Date.now();
  const login = isExpired ? toLogin(email, await renewToken(email, held.id_token)) : remembered;
  async function ask() {
    try {
      await Sync.setSyncTimeout({ readTimeout: 180, syncTimeout: 20 });
      await Integration.call('login-user', { email, password: login.password });
    } catch (failure) {
      if (isRefusal(failure)) signOut(describe(failure));
      throw failure;
    }
    done();
    if (login !== remembered) await rememberLogin(login);
  }
  await inTime(PATIENCE, ask());
};

/** A login with the identity provider. Its token takes the place of the password. */
export const toLogin = (email: string, identityProviderAuth: IdentityProviderAuth): Login => ({
  email: email.toLowerCase(),
  password: identityProviderAuth.id_token,
  identityProviderAuth,
});

let renewToken = (_email: string, _token: string): Promise<IdentityProviderAuth> =>
  Promise.reject(new Error('There is no page on which the identity provider could ask.'));

/** Registers a function that shows the identity provider's page and gets a new token when the old one has expired. */
export const registerTokenRenewal = (renew: typeof renewToken) => {
  renewToken = renew;
};

const describe = (failure: unknown) =>
  failure instanceof Error ? failure.message : getErrorDescriptionByJson(failure);
