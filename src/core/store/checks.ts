import { isPlain } from '@reduxjs/toolkit';
import type { Extension } from '.';

/**
 * For tests: whoever changes the state in place fails at once, and so does an action that brings in what can't be
 * written as JSON. Only new parts of the state are looked at, so that thousands of orders don't slow it down.
 */
export const stateChecks: Extension = {
  onAction({ type }, { getState }) {
    freeze(getState(), type);
  },
};

function freeze(value: unknown, path: string) {
  if (!isPlain(value)) throw new Error(`${path} is no plain data.`);
  if (Object.isFrozen(value)) return;
  Object.freeze(value);
  for (const [name, inner] of Object.entries(value as object)) freeze(inner, `${path}.${name}`);
}
