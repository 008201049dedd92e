import { weakMapMemoize } from 'reselect';
import { getLanguage } from '~/i18n';
import type { RootState } from './store';

/**
 * A selector that caches its results. `read` answers everything that the result depends on: parts of the state and
 * arguments. `compute` gets only these values, and each combination of them has its own result:
 *
 *     export const selectWorkTypes = createCachedSelector(
 *       (state, orderType: string) => [state.workTypes, state.orderTypes[orderType]],
 *       (workTypes, orderType) => …,
 *     );
 *
 * Selectors that only look up a record or answer a simple value need no cache. Write them as plain functions.
 */
export function createCachedSelector<Arguments extends unknown[], Inputs extends unknown[], Answer>(
  read: (state: RootState, ...given: Arguments) => readonly [...Inputs],
  compute: (...inputs: Inputs) => Answer,
) {
  // Most results contain labels, so each language has results of its own.
  const cached = weakMapMemoize((_language: string, ...inputs: Inputs) => compute(...inputs), { maxSize });
  return (state: RootState, ...given: Arguments): Answer => cached(getLanguage(), ...read(state, ...given));
}

/**
 * Results are dropped together with the part of the state that they were computed from. This limits the number that a
 * long search can create. A longer list than this would compute its rows again and again.
 */
const maxSize = 5000;

/**
 * The answer of selectors for a missing record. It is always the same object, so that components aren't rendered again
 * for it.
 */
export const emptyRecord: Record<never, never> = Object.freeze({});
