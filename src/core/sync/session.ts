import { closeAccount } from '~/device/account';
import { getGlobalT, getLocaleOverrides } from '~/i18n';
import { endSession, startSession } from '~/platform';
import type { PoolName } from '~/schema';
import { Api } from '../api';
import { inTime, oneAtATime } from '../async';
import { GlobalContext } from '../globalContext';
import { Integration } from '../integration';
import { logFailure } from '../log';
import { refillPools } from '../migrations';
import { isOnline } from '../network';
import { endProviderSession } from '../providerSession';
import { type Dispatch, persistor } from '../store';
import { forgetCredentials, getUserContext } from '../storedLogin';
import { bringPictures } from './download';
import { restart, Sync } from './sync';
import { handOverWork } from './work';

/**
 * How many seconds a logout waits for its sync. Nobody can work meanwhile, and an upload to a cloud that has gone silent
 * takes minutes to fail.
 */
const PATIENCE = 30;

/** The effects of the model `app` for syncs and logouts. */
export const sessionEffects = (dispatch: Dispatch) => {
  const leave = oneAtATime(async () => {
    // From here on, late answers to this user's calls can't change the store or the next user's records.
    await endSession();
    await handOverWork().catch(cause => logFailure('Cannot keep unsent work aside: ', cause));
    await closeAccount().catch(cause => logFailure('Cannot close the account: ', cause));
    // The entries of `useConfig` are removed before the credentials. If the app is killed in between, its next start
    // logs out again.
    await GlobalContext.clear('config');
    endProviderSession((await getUserContext()).identityProviderAuth);
    await forgetCredentials();
    startSession();
    dispatch.app.reset();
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
     * Syncs first, unless `syncFirst` is false. If the sync fails or takes too long, the user stays logged in. In the
     * second case the sync goes on beside the work.
     */
    async logoutUser(syncFirst = true): Promise<void> {
      if (syncFirst) {
        const t = getGlobalT();
        const giveUp = () => Sync.showError(t('commons:error'), t('appError:SyncError.title'));
        await inTime(PATIENCE, dispatch.app.syncApp(true), giveUp);
      }
      await leave();
    },

    /**
     * Sends pictures outside a sync, with the records that belong to them. It is an effect so that it has a busy flag. Nothing
     * may wait for it.
     */
    async sendPictures(pools: readonly PoolName[] = ['Attachment']): Promise<void> {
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

const updateTexts = oneAtATime(() => getLocaleOverrides(fetchTexts));

/** The back end's own texts for a language; undefined while the device is offline. */
const fetchTexts = async (language: string) =>
  (await isOnline())
    ? Integration.call('read-translations-mobile', { locales: [language], type: 'mobile' })
    : undefined;
