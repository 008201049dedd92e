import type { Middleware } from '@reduxjs/toolkit';
import { keepEqualParts } from '../helpers/keepEqualParts';
import { mapValues } from '../helpers/lists';
import type { Action, AnyModel } from './model';

type Reducer = (state: unknown, payload: unknown) => unknown;
type Effect = (payload: unknown, state: unknown) => Promise<unknown>;

/**
 * The reducer of a model's slice. All models also answer 'app/reset' and 'dev_set'. What an action replaces by an equal
 * copy stays the same object, so that a reload only draws what has changed.
 */
export function createReducer({ state: initialState, reducers }: AnyModel, name: string) {
  const answers = new Map<string, Reducer>([
    ['app/reset', () => initialState],
    [`${name}/dev_set`, (_, slice) => slice],
  ]);
  for (const [key, reducer] of Object.entries(reducers))
    answers.set(key.includes('/') ? key : `${name}/${key}`, reducer as Reducer);

  return (state = initialState, { type, payload }: Action) => {
    const answer = answers.get(type);
    return answer ? keepEqualParts(state, answer(state, payload), initialState) : state;
  };
}

/** Effects, by the type of the action that runs them. */
export type Effects = Map<string, Effect>;

/** Runs the effect of an action. Such an action doesn't reach the reducers. */
export const runEffects =
  (effects: Effects): Middleware =>
  ({ getState }) =>
  next =>
  action => {
    const { type, payload } = action as Action;
    const effect = effects.get(type);
    return effect ? effect(payload, getState()) : next(action);
  };

/**
 * Gives `dispatch` a method for each reducer and effect of the models, such as `dispatch.app.getUser(email)`. In an effect,
 * `this` holds the methods of its own model. Only that of `createPoolModel` needs it, since it doesn't know its model's name.
 */
export function addMethods(
  dispatch: (action: Action) => unknown,
  models: Record<string, AnyModel>,
  effects: Effects,
) {
  for (const [name, model] of Object.entries(models)) {
    const own = model.effects?.(dispatch as never) ?? {};
    const methods = mapValues(
      { ...model.reducers, ...own, dev_set: undefined },
      (_, key) => (payload?: unknown) => dispatch({ type: `${name}/${key}`, payload }),
    );
    for (const [key, effect] of Object.entries(own))
      effects.set(`${name}/${key}`, effect.bind(methods) as Effect);
    Object.assign(dispatch, { [name]: methods });
  }
}
