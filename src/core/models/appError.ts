import { createModel, type RootState } from '../store';

/** `key` is the name of a title and a message in the texts of `appError`. */
interface AppError {
  key: string;
}

interface State {
  errors: AppError[];
  /** Whether the last sync has failed or wasn't possible. */
  syncError: boolean;
  /** Whether new orders still wait to be created in the cloud. */
  hasUnsentOrders: boolean;
}

const initialState: State = { errors: [], syncError: false, hasUnsentOrders: false };

/** Errors because of which the app can't be used, such as missing settings. */
export const appError = createModel({
  state: initialState,

  reducers: {
    setErrors: (state, errors: AppError[]) => ({ ...state, errors }),
    setSyncError: (state, syncError: boolean) => ({ ...state, syncError }),
    setUnsentOrders: (state, hasUnsentOrders: boolean) => ({ ...state, hasUnsentOrders }),
    resetError: state => ({ ...state, errors: [] }),
  },

  effects: dispatch => ({
    async setError(error: AppError, { appError }): Promise<void> {
      dispatch.appError.setErrors([...appError.errors, error]);
    },
  }),

  selectors: {
    selectHasError: ({ errors }) => errors.length > 0,
    selectErrors: ({ errors }) => errors,
  },
});

/** Whether the sync button has its warning mark. */
export const selectNeedsSync = ({ appError }: RootState) => appError.syncError || appError.hasUnsentOrders;
