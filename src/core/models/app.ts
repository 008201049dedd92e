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
  /** The current user. Empty while nobody is logged in. */
  user: User;
  /** Whether the user has ever had a complete sync on this device. */
  isSynced: boolean;
  /** When the last download ended. Before the first one it is when the app started. */
  syncDate: number;
  /** The path of the running bundle on the device. */
  sourcePath: string;
  /** Undefined until the host has reported it; `isOnline()` waits for that. */
  hasInternet: Connected;
  /** Whether there is unsent work that the browser may delete. */
  isAtRisk: boolean;
}

const initialState: State = {
  user: {},
  isSynced: false,
  syncDate: Date.now(),
  sourcePath: '',
  hasInternet: undefined,
  isAtRisk: false,
};

export const app = createModel({
  state: initialState,

  reducers: {
    setUser: (state, user: User) => ({ ...state, user }),
    setSynced: (state, isSynced: boolean) => ({ ...state, isSynced }),
    setSyncDate: (state, syncDate: number = Date.now()) => ({ ...state, syncDate }),
    setSourcePath: (state, sourcePath: string) => ({ ...state, sourcePath }),
    setHasInternet: (state, hasInternet: Connected) => ({ ...state, hasInternet }),
    setAtRisk: (state, isAtRisk: boolean) => ({ ...state, isAtRisk }),
    /** A logout resets the other models, too. The state of the network stays as it is. */
    reset: ({ hasInternet }) => ({ ...initialState, hasInternet }),
  },

  effects: dispatch => ({
    ...sessionEffects(dispatch),
    ...reloadEffects(dispatch),

    /** Makes the user with this address the current one. Answers undefined if the device doesn't have the user. */
    async getUser(email: string): Promise<User | undefined> {
      const user = email ? await Api.get('User', email) : undefined;
      if (!user) return undefined;

      dispatch.app.setUser(user);
      setLanguage(user.Language || DEFAULT_LANGUAGE);
      await dispatch.organization.getOrganizations();
      // The picture is loaded in the background.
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
