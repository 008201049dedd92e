import { configureStore, type Middleware, type Store as ReduxStore, Tuple } from '@reduxjs/toolkit';
import { watchNetwork } from '~/device/network';
import { until } from '../async';
import { mapValues } from '../helpers/lists';
import { addMethods, createReducer, type Effects, runEffects } from './actions';
import { flagEffects, loading } from './busy';
import { keepSlices } from './kept';
import type { Action, AnyModel, Dispatch, RootModel, RootState, Select } from './model';

export { createModel, type Dispatch, type RootModel, type RootState } from './model';

export type Store = Omit<ReduxStore<RootState>, 'dispatch'> & {
  dispatch: ReduxStore<RootState>['dispatch'] & Dispatch;
  /** The selectors that models declare: `store.select.appError.selectErrors(state)`. */
  select: Select;
};

/** The app's store, from `createStore` on. */
export let store: Store;
/** Writes the kept slices at once (`flush`), or deletes their copy on the device (`purge`). */
export let persistor: ReturnType<typeof keepSlices>;

/** What developer tools add to the store. */
export interface Extension {
  models?: Record<string, AnyModel>;
  /** Called after every action. Calls of effects are actions, too. */
  onAction?(action: Action, store: Store): void;
}

/** The app root brings the models, and perhaps extensions. */
export function createStore(appModels: RootModel, extensions: Extension[] = []): Store {
  if (import.meta.env.PROD) silenceConsole();

  const models: Record<string, AnyModel> = Object.assign(
    { loading },
    appModels,
    ...extensions.map(extension => extension.models),
  );
  const effects: Effects = new Map();
  const tellExtensions: Middleware = () => next => action => {
    const answer = next(action);
    for (const extension of extensions) extension.onAction?.(action as Action, created);
    return answer;
  };
  const bare = configureStore({
    reducer: mapValues(models, createReducer),
    middleware: () => new Tuple(tellExtensions, flagEffects, runEffects(effects)),
    devTools: import.meta.env.DEV,
  });
  addMethods(bare.dispatch, models, effects);
  const select = mapValues(models, ({ selectors = {} }, name) =>
    mapValues(selectors, selector => (state: Record<string, unknown>) => selector(state[name] as never)),
  );
  const created = Object.assign(bare, { select }) as unknown as Store;

  store = created;
  persistor = keepSlices(bare);
  watchNetwork(store.dispatch.app.setHasInternet);
  return store;
}

/** Resolves once the kept slices are restored. */
export const waitForPersistor = () =>
  until(persistor.subscribe, () => persistor.getState().bootstrapped || undefined);

/** What libraries print is lost on a technician's device. Failures go to the host's error log. */
function silenceConsole() {
  const silent = () => undefined;
  Object.assign(console, { log: silent, warn: silent, error: silent });
}
