import type * as models from '~/app/models';
import type { BusyFlags } from './busy';

export type Action = {
  type: string;
  payload?: unknown;
};

/** The parts of a model that the store uses. */
export interface AnyModel {
  state: unknown;
  reducers: Record<string, (state: never, payload: never) => unknown>;
  effects?: (dispatch: never) => Record<string, (payload: never, state: never) => Promise<unknown>>;
  selectors?: Record<string, (slice: never) => unknown>;
}

/** All registered models, by name. */
export type RootModel = typeof models;

type Reducers<State> = Record<string, (state: State, payload: never) => State>;
type Effects = Record<string, (payload: never, state: RootState) => Promise<unknown>>;
type Selectors<State> = Record<string, (slice: State) => unknown>;

/**
 * A model consists of a slice of the state, the reducers that change it, the effects that load and store records, and
 * the selectors for `store.select`. `src/core/models/roleAssignment.ts` is a small example. Register a new model in
 * `src/app/models.ts`.
 *
 * - Declare the type that an effect answers. Effects call each other across models, and TypeScript can't infer types
 *   that depend on each other.
 * - The `state` of an effect is that of its start. After an `await` use `store.getState()`.
 * - At a logout every model returns to its initial state. A model that must not do so answers 'app/reset' itself and
 *   says why.
 * - A load always reads its pool and then replaces what the slice holds, since every reload runs it again.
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

/** The inferred type of a model without effects or selectors allows any name. This turns it into one without names. */
type Declared<Named> = string extends keyof Named ? Record<never, never> : Named;

type EffectsOf<M> = M extends { effects: (dispatch: never) => infer E } ? Declared<E> : never;

/** Lists of effects, by model. */
export type EffectLists = { [Name in keyof RootModel]?: readonly (keyof EffectsOf<RootModel[Name]>)[] };

type Calls<M extends { state: unknown; reducers: object }> = {
  /** Replaces the whole slice. For developer tools. */
  dev_set: (slice: M['state']) => void;
} & {
  // Names with a slash are actions of other models that this reducer answers, too.
  [Name in keyof M['reducers'] as Name extends `${string}/${string}` ? never : Name]: ReducerCall<
    M['reducers'][Name]
  >;
} & { [Name in keyof EffectsOf<M>]: EffectCall<EffectsOf<M>[Name]> };

/** Calls a reducer or an effect: `dispatch.app.getUser(email)`. */
export type Dispatch = { readonly [Name in keyof RootModel]: Calls<RootModel[Name]> };

export type RootState = { readonly [Name in keyof RootModel]: RootModel[Name]['state'] } & {
  readonly loading: BusyFlags;
};

type SelectorsOf<M> = M extends { selectors: infer S } ? Declared<S> : Record<never, never>;
type Selecting<S> = {
  [Name in keyof S]: S[Name] extends (slice: never) => infer Answer ? (state: RootState) => Answer : never;
};

export type Select = { readonly [Name in keyof RootModel]: Selecting<SelectorsOf<RootModel[Name]>> };
