import { getLocaleOverrides } from '~/i18n';
import { oneAtATime } from '../async';
import { Integration } from '../integration';
import { logFailure } from '../log';
import { isOnline } from '../network';
import { type Dispatch, persistor, store } from '../store';
import { forgetCredentials } from '../storedLogin';
import { Sync } from './sync';
import { handOverWork } from './work';

/** The effects of the model `app` that sync and log out. */
export const sessionEffects = (dispatch: Dispatch) => {
  const endSession = oneAtATime(async () => {
    await handOverWork().catch(cause => logFailure('Cannot keep unsent work aside: ', cause));
    await forgetCredentials();
    emptyStore(dispatch);
    await persistor.flush();
    await persistor.purge();
  });

  return {
    async syncApp(): Promise<void> {
      await getLocaleOverrides(fetchTexts);
      await Sync.full();
    },

    /** Syncs first, unless told not to; when that fails, the user stays signed in. */
    async logoutUser(syncFirst = true): Promise<void> {
      if (syncFirst) {
        const { Email } = store.getState().app.user;
        await dispatch.app.syncApp();
        // The cloud may have ended the session meanwhile, and somebody else be there.
        if (store.getState().app.user.Email !== Email) return;
      }
      await endSession();
    },
  };
};

/** Takes what the user had out of the store. */
export const emptyStore = (dispatch: Dispatch) => dispatch.app.reset();

/** The back end's own texts for a language; nothing while the device is offline. */
const fetchTexts = async (language: string) =>
  (await isOnline())
    ? Integration.call('read-translations-mobile', { locales: [language], type: 'mobile' })
    : undefined;
