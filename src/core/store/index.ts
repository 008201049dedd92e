import { configureStore, type Middleware, type Store as ReduxStore, Tuple } from '@reduxjs/toolkit';
import { watchNetwork } from '~/device/network';
import { until } from '../async';
import { mapValues } from '../helpers/lists';
import { addMethods, createReducer, type Effects, runEffects } from './actions';
import { flagEffects, loading } from './busy';
import { keepSlices } from './kept';
import type { Action, AnyModel, Dispatch, RootModel, RootState, Select } from './model';

export { createModel, type Dispatch, type RootState } from './model';

export type Store = Omit<ReduxStore<RootState>, 'dispatch'> & {
  dispatch: ReduxStore<RootState>['dispatch'] & Dispatch;
  /** The selectors that models declare: `store.select.appError.selectErrors(state)`. */
  select: Select;
};

/** The app's store. `createStore` sets it. */
export let store: Store;
/** `flush` writes the kept slices at once, `purge` deletes their copy on the device. */
export let persistor: ReturnType<typeof keepSlices>;

/** An addition to the store, for developer tools and tests. */
export interface Extension {
  models?: Record<string, AnyModel>;
  /** Called when the store is complete. */
  onCreate?(store: Store): void;
  /** Called after every action. The call of an effect is an action, too. */
  onAction?(action: Action, store: Store): void;
}

/** The app's root passes the models. */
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
  for (const extension of extensions) extension.onCreate?.(created);
  return store;
}

/** Resolves once the kept slices are restored. */
export const waitForPersistor = () =>
  until(persistor.subscribe, () => persistor.getState().bootstrapped || undefined);

/** Nobody sees the console on a technician's device. Failures are written to the host's error log instead. */
function silenceConsole() {
  const silent = () => undefined;
  Object.assign(console, { log: silent, warn: silent, error: silent });
}
