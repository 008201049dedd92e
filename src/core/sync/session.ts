import { closeAccount } from '~/device/account';
import { getGlobalT, getLocaleOverrides } from '~/i18n';
import { endSession, perSession, startSession } from '~/platform';
import type { PoolName } from '~/schema';
import { isAccountOf } from '../account';
import { Api } from '../api';
import { inTime, oneAtATime } from '../async';
import { dialogs } from '../dialogs';
import { storeDrafts } from '../drafts';
import { GlobalContext } from '../globalContext';
import { Integration } from '../integration';
import { logFailure } from '../log';
import { refillPools } from '../migrations';
import { isOnline } from '../network';
import { endProviderSession } from '../providerSession';
import { ask } from '../questions';
import { type Dispatch, persistor, store } from '../store';
import { forgetCredentials, getUserContext } from '../storedLogin';
import { hasUnsentWork } from '../unsentWork';
import { bringPictures } from './download';
import { restart, Sync } from './sync';
import { handOverWork } from './work';

/**
 * How many seconds a logout waits for its sync before it asks the user. Nobody can work meanwhile. Many pictures take minutes,
 * and so does an upload to a cloud that has gone silent.
 */
const PATIENCE = 30;

/** The effects of the model `app` for syncs and logouts. */
export const sessionEffects = (dispatch: Dispatch) => {
  const leave = oneAtATime(async () => {
    // From here on, late answers to this user's calls can't change the store or the next user's records.
    await endSession();
    // The forms that are open get it back after the user's next login.
    await storeDrafts().catch(cause => logFailure('Cannot store the drafts: ', cause));
    await noteLastWork().catch(cause => logFailure('Cannot note the orders in work: ', cause));
    await handOverWork().catch(cause => logFailure('Cannot keep unsent work aside: ', cause));
    await closeAccount().catch(cause => logFailure('Cannot close the account: ', cause));
    // The entries of `useConfig` are removed before the credentials. If the app is killed in between, its next start
    // logs out again.
    await GlobalContext.clear('config');
    endProviderSession((await getUserContext()).identityProviderAuth);
    await forgetCredentials();
    startSession();
    dispatch.app.reset();
    // The next user must not see them.
    dialogs.closeAll();
    await persistor.flush();
    await persistor.purge();
  });

  return {
    /** Set the flag if the user has started the sync or waits for it. Then a failure is shown in a dialog. */
    async syncApp(isWatched: boolean = false): Promise<void> {
      // New texts appear whenever they arrive.
      updateTexts();
      await Sync.full(isWatched);
    },

    /**
     * Syncs first, unless `syncFirst` is false. If the sync fails, the user stays logged in. If something is still unsent
     * after it, or it takes too long, the user decides. With "ifPossible" the user also decides once the sync has failed again,
     * since the cloud may never let this user sync any more. Unsent work stays on the device until the next login.
     */
    async logoutUser(syncFirst: boolean | 'ifPossible' = true): Promise<void> {
      if (syncFirst && !(await sendLast(dispatch, syncFirst === 'ifPossible')))
        throw new Error('The user stays logged in.');
      await leave();
    },

    /**
     * Sends records outside a sync: pictures, by default, or a new request with all that belongs to it. It is an effect so that
     * it has a busy flag. Nothing may wait for it.
     */
    async sendRecords(pools: readonly PoolName[] = ['Attachment']): Promise<void> {
      if (!(await Api.uploadBosToCloud(pools))) dispatch.appError.setSyncError(true);
    },

    /** Downloads the pictures that belong to new records, and shows them. Nothing may wait for it. A full sync does it itself. */
    bringPictures: (): Promise<void> => bringPictures(),

    /** The part of a migration during which nobody can work. It is an effect so that it has a busy flag. */
    refillPools: (pools: PoolName[]): Promise<void> => refillPools(pools),

    /** Restarts the app to install an update. It is an effect so that it has a busy flag. */
    restart: (): Promise<void> => restart(),
  };
};

/**
 * The office can take an order in work away while its user is logged out. The next login then restores it and tells the user,
 * as after any download.
 */
async function noteLastWork() {
  const { Email } = store.getState().app.user;
  if (Email && (await isAccountOf(Email))) await store.dispatch.orders.noteWork();
}

/** The date of the last download when a logout couldn't sync. After another download, the next failure is a first one again. */
const failed = perSession((): { syncDate?: number } => ({}));

/** Answers whether the user can leave. If the sync takes too long, it goes on. */
async function sendLast(dispatch: Dispatch, canFail: boolean): Promise<boolean> {
  const { syncDate } = store.getState().app;
  const isSecondTry = canFail && failed().syncDate === syncDate;
  let isLate = false;
  try {
    await inTime(PATIENCE, dispatch.app.syncApp(!isSecondTry), () => {
      isLate = true;
    });
  } catch (failure) {
    failed().syncDate = syncDate;
    if (isSecondTry) return askToLeaveUnsynced();
    if (!isLate) throw failure;
  }
  const { syncError } = store.getState().appError;
  return (!isLate && !syncError) || !(await hasUnsentWork()) || askToLeave();
}

function askToLeave(): Promise<boolean> {
  const t = getGlobalT();
  return ask(t('screens:UnsentWork.title'), t('commons:syncAlert'), { text: t('commons:confirm') });
}

/** Also asks if nothing is unsent: during an outage of the cloud nobody can log in again. */
async function askToLeaveUnsynced(): Promise<boolean> {
  const t = getGlobalT();
  const texts = [(await hasUnsentWork()) && t('commons:syncAlert'), t('screens:Logout.needsCloud')];
  return ask(t('screens:Logout.title'), texts.filter(Boolean).join('\n\n'), { text: t('commons:confirm') });
}

const updateTexts = oneAtATime(() => getLocaleOverrides(fetchTexts));

/** The back end's own texts for a language; undefined while the device is offline. */
const fetchTexts = async (language: string) =>
  (await isOnline())
    ? Integration.call('read-translations-mobile', { locales: [language], type: 'mobile' })
    : undefined;
