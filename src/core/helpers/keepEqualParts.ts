import { isPlain } from '@reduxjs/toolkit';

/**
 * The new state, but with the former objects and lists wherever their content hasn't changed. An entry of a list that
 * has changed stays the given object.
 *
 * Parts of an initial state are never kept. So the app can tell a list that hasn't been read from one that is empty.
 */
export function keepEqualParts<State>(former: State, state: State, initial?: unknown): State {
  if (former === state || former === initial || !isObject(former) || !isObject(state)) return state;
  const isList = Array.isArray(state);
  if (isList !== Array.isArray(former)) return state;

  const names = Object.keys(state);
  const formerNames = Object.keys(former);
  let isEqual = names.length === formerNames.length;
  const changes: [name: string, part: unknown][] = [];
  for (const [index, name] of names.entries()) {
    const part = keepEqualParts(former[name], state[name], isObject(initial) ? initial[name] : undefined);
    const isFormer = part === former[name];
    // The order counts, too: many objects are lists of records by their ids.
    isEqual &&= isFormer && name === formerNames[index];
    if (part !== state[name] && (isFormer || !isList)) changes.push([name, part]);
  }
  if (isEqual) return former;
  if (!changes.length) return state;
  return Object.assign(isList ? [...state] : { ...state }, Object.fromEntries(changes)) as State;
}

const isObject = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && isPlain(value);
