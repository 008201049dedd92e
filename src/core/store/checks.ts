import { isPlain } from '@reduxjs/toolkit';
import type { Extension } from '.';

/**
 * For tests: throws when code changes the state in place, and when an action puts something into it that JSON can't
 * represent. It checks only the new parts of the state, so thousands of orders don't slow it down.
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
