import { afterEach, expect, it } from 'vitest';
import * as models from '~/app/models';
import { Api, orThrow } from '~/core/api';
import { underOneId } from '~/core/helpers/records';
import { startApp } from '~tests/app';

let app: Awaited<ReturnType<typeof startApp>>;
afterEach(() => app.stop());

it('resets every model', async () => {
  app = await startApp();
  const { dispatch, getState } = app.store;
  const { app: _network, pools: _tables, ...personal } = models;
  const names = Object.keys(personal) as (keyof typeof personal)[];
  for (const name of names) dispatch[name].dev_set({ left: 'behind' } as never);
  await dispatch.app.logoutUser(false);
  for (const name of names) expect(getState()[name], name).toEqual(personal[name].state);
  expect(getState().app.user).toEqual({});
});

it("doesn't give the ids of failed writes to the next user", async () => {
  app = await startApp();
  app.device.broken.add('insertOrUpdateBusinessObject');
  const write = () =>
    expect(underOneId('a task', id => orThrow(Api.patch('WorkOrderTask', {}, id)))).rejects.toThrow();
  await write();
  await app.store.dispatch.app.logoutUser(false);
  await write();
  const ids = app.device.errors.flatMap(text => text.match(/(?<=with key )\S+/) ?? []);
  expect([ids.length, new Set(ids).size]).toEqual([2, 2]);
});
