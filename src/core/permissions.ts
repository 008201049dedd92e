import { createSelector } from 'reselect';
import type { EPERMISSIONS_MOBILE } from '~/schema';
import { type RootState, store } from './store';

/** The highest level of each permission among the user's roles. `IsAdmin` is 1 for users who may do everything. */
export type UserPermissions = { [Permission in EPERMISSIONS_MOBILE]?: number } & { IsAdmin: 0 | 1 };

export const selectUserPermissions = createSelector(
  [(state: RootState) => state.app.user.Roles, (state: RootState) => state.roleAssignment],
  (roles, roleAssignments): UserPermissions => {
    const held = (roles ?? []).flatMap(
      ({ RoleAssignmentId = '' }) => roleAssignments[RoleAssignmentId] ?? [],
    );
    const levels: Record<string, number> = {};
    for (const { Name = '', Level } of held.flatMap(({ Permissions }) => Permissions ?? [])) {
      levels[Name] = Math.max(levels[Name] ?? 0, Number.parseInt(String(Level), 10) || 0);
    }
    return { ...levels, IsAdmin: held.some(({ IsAdmin }) => IsAdmin) ? 1 : 0 };
  },
);

/** Whether the current user has the permission at that level, or a higher one. */
export function canPerformAction(permission: EPERMISSIONS_MOBILE, level: number): boolean {
  const permissions = selectUserPermissions(store.getState());
  return permissions.IsAdmin === 1 || (permissions[permission] ?? -1) >= level;
}
