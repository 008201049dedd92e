import type * as models from '~/app/models';
import type { BusyFlags } from './busy';
import type { ComingModels, ComingState } from './coming';

export type Action = {
  type: string;
  payload?: unknown;
};

/** What the store needs to know of a model. */
export interface AnyModel {
  state: unknown;
  reducers: Record<string, (state: never, payload: never) => unknown>;
  effects?: (dispatch: never) => Record<string, (payload: never, state: never) => Promise<unknown>>;
  selectors?: Record<string, (slice: never) => unknown>;
}

/** Every registered model under its name. */
export type RootModel = typeof models;

type Reducers<State> = Record<string, (state: State, payload: never) => State>;
type Effects = Record<string, (payload: never, state: RootState) => Promise<unknown>>;
type Selectors<State> = Record<string, (slice: State) => unknown>;

/**
 * A model: one slice of the state, the reducers that renew it, the effects that load and store, and selectors that
 * `store.select` offers. `src/core/models/roleAssignment.ts` is a small one to start from; a new one gets its line in
 * `src/app/models.ts`.
 *
 * - Effects name the type of their answer. They call each other across models, and without it the types would go
 *   round in a circle.
 * - The state that an effect is given is that of its start. After an `await` ask `store.getState()`.
 * - At a logout every model returns to its initial state. One that must not answers 'app/reset' itself and says why.
 * - A load reads its pool, whatever is held, and then replaces that: every reload runs it again.
 */
export function createModel<
  State,
  R extends Reducers<State>,
  E extends (dispatch: Dispatch) => Effects,
  S extends Selectors<State>,
>(model: { state: State; reducers: R; effects?: E; selectors?: S }) {
  return model as { state: State; reducers: R; effects: E; selectors: S };
}

type ReducerCall<R> = R extends (state: never, ...payload: infer Payload) => unknown
  ? (...payload: Payload) => void
  : never;

type EffectCall<E> = E extends (...given: infer Given) => infer Answer
  ? (...payload: undefined extends Given[0] ? [payload?: Given[0]] : [payload: Given[0]]) => Answer
  : never;

/** A model that declares none has the type of all; here it has none. */
type Declared<Named> = string extends keyof Named ? Record<never, never> : Named;

type EffectsOf<M> = M extends { effects: (dispatch: never) => infer E } ? Declared<E> : never;

type Calls<M extends { state: unknown; reducers: object }> = {
  /** Replaces the whole slice; for developer tools. */
  dev_set: (slice: M['state']) => void;
} & {
  // A name with a slash is another model's action that this one answers too.
  [Name in keyof M['reducers'] as Name extends `${string}/${string}` ? never : Name]: ReducerCall<
    M['reducers'][Name]
  >;
} & { [Name in keyof EffectsOf<M>]: EffectCall<EffectsOf<M>[Name]> };

/** Runs a reducer or an effect: `dispatch.app.getUser(email)`. */
export type Dispatch = { readonly [Name in keyof RootModel]: Calls<RootModel[Name]> } & {
  readonly [Name in Exclude<keyof ComingModels, keyof RootModel>]?: ComingModels[Name];
};

export type RootState = { readonly [Name in keyof RootModel]: RootModel[Name]['state'] } & {
  readonly [Name in Exclude<keyof ComingState, keyof RootModel>]?: ComingState[Name];
} & { readonly loading: BusyFlags };

type SelectorsOf<M> = M extends { selectors: infer S } ? Declared<S> : Record<never, never>;
type Selecting<S> = {
  [Name in keyof S]: S[Name] extends (slice: never) => infer Answer ? (state: RootState) => Answer : never;
};

export type Select = { readonly [Name in keyof RootModel]: Selecting<SelectorsOf<RootModel[Name]>> };
