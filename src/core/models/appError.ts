import { createModel } from '../store';

/** Names a title and a message in the texts of `appError`. */
export interface AppError {
  key: string;
}

interface State {
  errors: AppError[];
  /** The last sync failed or wasn't possible. */
  syncError: boolean;
}

const initialState: State = { errors: [], syncError: false };

/** What keeps the app from being used: settings that are missing, found while loading. */
export const appError = createModel({
  state: initialState,

  reducers: {
    setErrors: (state, errors: AppError[]) => ({ ...state, errors }),
    setSyncError: (state, syncError: boolean) => ({ ...state, syncError }),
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
