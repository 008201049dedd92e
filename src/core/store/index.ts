import { init, type Models, type Plugin } from '@rematch/core';
import loading, { type ExtraModelsFromLoading } from '@rematch/loading';
import type { Store as ReduxStore } from 'redux';
import { type Persistor, persistReducer, persistStore } from 'redux-persist';
import { watchNetwork } from '~/device/network';
import * as storage from '~/device/storage';
import { until } from '../async';
import { logFailure } from '../log';
import type { Dispatch, RootModel, RootState, Select } from './model';

export { createModel, type Dispatch, type RootModel, type RootState } from './model';

const persistence = {
  key: 'root',
  storage,
  /** What outlives a restart: the settings and types without which no order can be shown before the next sync. */
  whitelist: [
    'mobileSettings',
    'workOrderSettings',
    'serviceReportSettings',
    'priority',
    'orderTypes',
    'statusTypes',
    'commentTypes',
    'activityTypes',
    'followUpTask',
  ],
  writeFailHandler: (failure: Error) => logFailure('Cannot keep the settings: ', failure),
};

export type Store = Omit<ReduxStore<RootState>, 'dispatch'> & {
  dispatch: ReduxStore<RootState>['dispatch'] & Dispatch;
  /** The selectors that models declare: `store.select.appError.selectErrors(state)`. */
  select: Select;
};

/** The app's store, from `createStore` on. */
export let store: Store;
/** Writes the persisted slices at once (`flush`), or deletes their copy on the device (`purge`). */
export let persistor: Persistor;

interface AnyModels extends Models<AnyModels> {}
type Loading = ExtraModelsFromLoading<AnyModels>;
export type Extension = Plugin<AnyModels, Loading>;

/** The app root brings the models, and extensions that see every action. */
export function createStore(models: RootModel, extensions: Extension[] = []): Store {
  if (import.meta.env.PROD) silenceConsole();

  const created = init<AnyModels, Loading>({
    models: mapValues(models, model => ({
      ...model,
      reducers: {
        'app/reset': () => model.state,
        ...model.reducers,
        dev_set: (_: unknown, slice: unknown) => slice,
      },
    })) as unknown as AnyModels,
    plugins: [loading(), { onRootReducer: reducer => persistReducer(persistence, reducer) }, ...extensions],
  });
  const select = mapValues(models, (model, name) =>
    mapValues(
      'selectors' in model ? model.selectors : {},
      selector => (state: RootState) => selector(state[name] as never),
    ),
  );
  store = Object.assign(created, { select }) as unknown as Store;
  persistor = persistStore(store);
  watchNetwork(store.dispatch.app.setHasInternet);
  return store;
}

/** Resolves once the persisted slices are restored. */
export const waitForPersistor = () =>
  until(persistor.subscribe, () => persistor.getState().bootstrapped || undefined);

const mapValues = <Named extends object, Value>(
  named: Named,
  map: (value: Named[keyof Named], name: keyof Named) => Value,
) =>
  Object.fromEntries(
    Object.entries(named).map(([name, value]) => [name, map(value, name as keyof Named)]),
  ) as { [Name in keyof Named]: Value };

/** What libraries print is lost on a technician's device. Failures go to the host's error log. */
function silenceConsole() {
  const silent = () => undefined;
  Object.assign(console, { log: silent, warn: silent, error: silent });
}
