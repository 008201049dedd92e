/*
 * Starts the app with a user and some role assignments, loads these into the store and checks what
 * `canPerformAction` answers. Then the user gets other roles in the same store, so the answers
 * have to follow the state and can't be remembered from the first round.
 */
import { afterEach, expect, it } from 'vitest';
import { EPERMISSIONS_MOBILE } from '~/schema';
import { startApp } from '~tests/app';
import { canPerformAction } from './permissions';

let app: Awaited<ReturnType<typeof startApp>>;
afterEach(() => app.stop());

const { CREATE_TICKET, TEAM_BACKLOG, ASSET_BROWSER } = EPERMISSIONS_MOBILE;

it('gives a user the highest level of all roles, and an administrator everything', async () => {
  const grant = (Name: string, Level: number | string) => ({ Name, Level });
  app = await startApp({
    user: {
      Email: 'ada@example.com',
      Roles: [{ RoleAssignmentId: 'a' }, { RoleAssignmentId: 'b' }, { RoleAssignmentId: 'web' }],
    },
    records: {
      RoleAssignment: [
        {
          RoleAssignmentId: 'a',
          Type: 'MOBILE',
          Permissions: [grant(CREATE_TICKET, '1'), grant(TEAM_BACKLOG, 0)],
        },
        { RoleAssignmentId: 'b', Type: 'MOBILE', Permissions: [grant(CREATE_TICKET, '2')] },
        { RoleAssignmentId: 'web', Type: 'PORTAL', IsAdmin: true },
        { RoleAssignmentId: 'admin', Type: 'MOBILE', IsAdmin: true },
      ],
    },
  });
  const { dispatch, getState } = app.store;
  await dispatch.roleAssignment.getRoleAssignment();
  const can = () => [
    canPerformAction(CREATE_TICKET, 2),
    canPerformAction(CREATE_TICKET, 3),
    canPerformAction(TEAM_BACKLOG, 0),
    canPerformAction(TEAM_BACKLOG, 1),
    canPerformAction(ASSET_BROWSER, 0),
  ];
  // Level 2 is the higher one of '1' and '2', so 3 is refused. A granted level 0 is enough for 0,
  // but a permission that no role names counts as -1. The role `web` would allow everything, but
  // isn't MOBILE.
  expect(can()).toEqual([true, false, true, false, false]);

  // The user stays the same, but gets another role.
  dispatch.app.setUser({ ...getState().app.user, Roles: [{ RoleAssignmentId: 'admin' }] });
  expect(can()).toEqual([true, true, true, true, true]);
});
