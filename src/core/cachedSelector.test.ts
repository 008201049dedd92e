/*
 * Counts how often a cached selector really computes while its arguments, the state and the
 * language change. The selector reads the store's live state, so each dispatch shows whether a
 * change reaches the cache.
 */
import { afterEach, expect, it } from 'vitest';
import { setLanguage } from '~/i18n';
import { startApp } from '~tests/app';
import { createCachedSelector } from './cachedSelector';

let app: Awaited<ReturnType<typeof startApp>>;
afterEach(() => app.stop());

it('computes once for each set of arguments, until its inputs or the language change', async () => {
  app = await startApp();
  const { dispatch, getState } = app.store;
  let computed = 0;
  const selectErrors = createCachedSelector(
    (state, from: number, to: number) => [state.appError.errors, from, to],
    (errors, from, to) => {
      computed++;
      return errors.slice(from, to);
    },
  );
  const select = (from: number, to: number) => selectErrors(getState(), from, to);

  const first = select(0, 1);
  expect(select(0, 2)).not.toBe(first);
  dispatch.appError.setSyncError(true);
  // The state object is new after the dispatch, but the list of errors is the same one, so the
  // first result is answered again.
  expect(select(0, 1)).toBe(first);
  expect(computed).toBe(2);

  dispatch.appError.setErrors([{ key: 'a' }, { key: 'b' }]);
  expect(select(0, 1)).toEqual([{ key: 'a' }]);
  setLanguage('DE');
  select(0, 1);
  // Two for the two ranges, one for the new errors and one for the new language.
  expect(computed).toBe(4);
});
