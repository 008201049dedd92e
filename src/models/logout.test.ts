/*
 * Puts a stray value into the models, logs the user out and expects their initial states again.
 */
import { afterEach, expect, it } from 'vitest';
import * as models from '~/app/models';
import { startApp } from '~tests/app';

let app: Awaited<ReturnType<typeof startApp>>;
afterEach(() => app.stop());

it('resets every model', async () => {
  app = await startApp();
  const { dispatch, getState } = app.store;
  // These two aren't expected to return to their initial state. Of `app`, only the user is
  // checked.
  const { app: _network, pools: _tables, ...personal } = models;
  const names = Object.keys(personal) as (keyof typeof personal)[];
  for (const name of names) dispatch[name].dev_set({ left: 'behind' } as never);
  await dispatch.app.logoutUser(false);
  for (const name of names) expect(getState()[name], name).toEqual(personal[name].state);
  expect(getState().app.user).toEqual({});
});
