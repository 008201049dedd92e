import { closeAccount } from '~/device/account';
import { getLocaleOverrides } from '~/i18n';
import { endSession, startSession } from '~/platform';
import type { PoolName } from '~/schema';
import { oneAtATime } from '../async';
import { Integration } from '../integration';
import { logFailure } from '../log';
import { refillPools } from '../migrations';
import { isOnline } from '../network';
import { type Dispatch, persistor } from '../store';
import { forgetCredentials } from '../storedLogin';
import { restart, Sync } from './sync';
import { handOverWork } from './work';

/** The effects of the model `app` that sync and log out. */
export const sessionEffects = (dispatch: Dispatch) => {
  const leave = oneAtATime(async () => {
    // From here on nothing that the user began can reach the store or the next user's records.
    await endSession();
    await handOverWork().catch(cause => logFailure('Cannot keep unsent work aside: ', cause));
    await closeAccount().catch(cause => logFailure('Cannot close the account: ', cause));
    await forgetCredentials();
    startSession();
    dispatch.app.reset();
    await persistor.flush();
    await persistor.purge();
  });

  return {
    /** Set the flag when the user has pressed sync or waits for it: then a failure shows in a dialog. */
    async syncApp(isWatched: boolean = false): Promise<void> {
      // Screens take up new texts whenever they come.
      updateTexts();
      await Sync.full(isWatched);
    },

    /** Syncs first, unless told not to; when that fails, the user stays signed in. */
    async logoutUser(syncFirst = true): Promise<void> {
      if (syncFirst) await dispatch.app.syncApp(true);
      await leave();
    },

    /** A part of a pool migration, and an effect of its own because nobody can work meanwhile. */
    refillPools: (pools: { poolname: PoolName }[]): Promise<void> => refillPools(pools),

    /** With what an update has brought. Nobody can work until then. */
    restart: (): Promise<void> => restart(),
  };
};

const updateTexts = oneAtATime(() => getLocaleOverrides(fetchTexts));

/** The back end's own texts for a language; nothing while the device is offline. */
const fetchTexts = async (language: string) =>
  (await isOnline())
    ? Integration.call('read-translations-mobile', { locales: [language], type: 'mobile' })
    : undefined;
