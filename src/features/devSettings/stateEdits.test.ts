/*
 * Checks the edits against the store of a started app, along with the rules on what can be edited
 * and how values are shown. Each test has its own app with one order in it.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import type { Path } from '~/device/StateTree';
import { startApp } from '~tests/app';
import { canEdit, deleteEntry, setEntry, toText } from './stateEdits';

let app: Awaited<ReturnType<typeof startApp>>;
beforeEach(async () => {
  app = await startApp();
  app.store.dispatch.orders.dev_set({
    byId: { 'O.1': { Tasks: ['a', 'b', 'c'] } },
    selectedId: 'O.1',
  } as never);
});
afterEach(() => app.stop());

// Index 2 changes before index 0 goes: a, b, c becomes a, b, d and then b, d. The last two edits
// change nothing, as there is no 'O2' and `['orders']` has no key after the model.
it('changes and deletes single entries, and ignores those that are gone', () => {
  setEntry(['orders', 'byId', 'O.1', 'Tasks', 2], 'd');
  deleteEntry(['orders', 'byId', 'O.1', 'Tasks', 0]);
  deleteEntry(['orders', 'selectedId']);
  setEntry(['orders', 'byId', 'O2', 'Title'], 'Pump');
  setEntry(['orders'], {});
  expect(app.store.getState().orders).toEqual({ byId: { 'O.1': { Tasks: ['b', 'd'] } } });
});

it.each<[Path, boolean]>([
  [['orders', 'selectedId'], true],
  [['loading', 'global'], false],
  [['app', 'user', 'Password'], false],
])('tells whether %j can be edited: %s', (path, expected) => expect(canEdit(path)).toBe(expected));

// The date is built in local time, so 1773061500000 fits 14:05 only in a zone one hour ahead of
// UTC.
it.each<[string, unknown, string]>([
  ['syncDate', new Date(2026, 2, 9, 14, 5).valueOf(), '1773061500000 - 09/03/2026 : 14:05'],
  ['Amount', 5, '5'],
  ['Latitude', 54.32931234567, '54.32931234567'],
  ['Comment', null, 'null'],
  ['Picture', 'x'.repeat(5000), `${'x'.repeat(300)}…`],
  ['access_token', 'abc', '***'],
])('shows %s as its text, without secrets', (key, value, text) => expect(toText(value, [key])).toBe(text));
