import { getPlatform } from '~/device/launch';
import type { Connected } from '~/device/network';
import { DEFAULT_LANGUAGE, setLanguage } from '~/i18n';
import { BundleManager } from '~/platform';
import type { RecordOf } from '~/schema';
import { Api } from '../api';
import { createModel, type RootState } from '../store';
import { reloadEffects, sessionEffects } from '../sync';

type User = RecordOf<'User'>;

interface State {
  /** Who is signed in; an empty record when nobody is. */
  user: User;
  /** Whether the user's work has come to this device completely, if only once. */
  isSynced: boolean;
  /** When the last successful sync ended, or the app started. */
  syncDate: number;
  /** Where the host keeps the running bundle. */
  sourcePath: string;
  /** Undefined while it isn't known yet. `isOnline()` waits for the answer. */
  hasInternet: Connected;
}

const initialState: State = {
  user: {},
  isSynced: false,
  syncDate: Date.now(),
  sourcePath: '',
  hasInternet: undefined,
};

export const app = createModel({
  state: initialState,

  reducers: {
    setUser: (state, user: User) => ({ ...state, user }),
    setSynced: (state, isSynced: boolean) => ({ ...state, isSynced }),
    setSyncDate: state => ({ ...state, syncDate: Date.now() }),
    setSourcePath: (state, sourcePath: string) => ({ ...state, sourcePath }),
    setHasInternet: (state, hasInternet: Connected) => ({ ...state, hasInternet }),
    /** At logout, when the other models return to their initial states, too. The network stays as it is. */
    reset: ({ hasInternet }) => ({ ...initialState, hasInternet }),
  },

  effects: dispatch => ({
    ...sessionEffects(dispatch),
    ...reloadEffects(dispatch),

    /** Makes the user of that address the current one; answers nothing when the device has no such user. */
    async getUser(email: string): Promise<User | undefined> {
      const user = email ? await Api.get('User', email) : undefined;
      if (!user) return undefined;

      dispatch.app.setUser(user);
      setLanguage(user.Language || DEFAULT_LANGUAGE);
      await dispatch.organization.getOrganizations();
      // Nobody waits for the picture.
      if (user.Settings?.HasImage) dispatch.users.getUsersAvatars([email]);
      return user;
    },

    async getSourcePath(_: undefined, { app }): Promise<void> {
      if (app.sourcePath) return;
      const path = await BundleManager.getCurrentBundleFilePath();
      const isWindows = getPlatform() === 'windows';
      dispatch.app.setSourcePath(
        isWindows ? path.replace(/^.*?LocalState[\\/]/, '').replaceAll('\\', '/') : path,
      );
    },
  }),
});

export const selectCurrentUser = (state: RootState) => state.app.user;
