import { afterEach, expect, it } from 'vitest';
import { startApp } from '~tests/app';

let app: Awaited<ReturnType<typeof startApp>>;
afterEach(() => app.stop());

/** Models that hold what only their user may see, or what only they have set. */
const personal = [
  'address',
  'assets',
  'assetsText',
  'businessPartner',
  'comments',
  'contacts',
  'filters',
  'followUpTask',
  'links',
  'mobileSettings',
  'notificationMessages',
  'objectRelation',
  'orders',
  'partners',
  'status',
  'tasks',
  'time',
  'users',
  'workOrderAttachments',
  'workOrderSchedulingAssignment',
  'workOrderSettings',
  'workOrderUpdate',
] as const;

it('leaves nothing of the user behind', async () => {
  app = await startApp();
  const { dispatch, getState } = app.store;
  const initial = getState();
  for (const name of personal) dispatch[name].dev_set({ left: 'behind' } as never);
  await dispatch.app.logoutUser(false);
  for (const name of personal) expect(getState()[name], name).toEqual(initial[name]);
});
