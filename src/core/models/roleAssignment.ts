/*
 * Loads the role assignments and keeps those of type MOBILE, by the keys of the answer, so that
 * the permissions of a user's roles can be looked up by id.
 */
import type { RecordOf } from '~/schema';
import { Api } from '../api';
import { createModel } from '../store';

type RoleAssignments = Record<string, RecordOf<'RoleAssignment'>>;

const initialState: RoleAssignments = {};

/** The role assignments that grant permissions in this app. */
export const roleAssignment = createModel({
  state: initialState,

  reducers: {
    setRoleAssignment: (_, roleAssignments: RoleAssignments) => roleAssignments,
  },

  effects: dispatch => ({
    async getRoleAssignment(): Promise<void> {
      const found = await Api.get('RoleAssignment');
      // Without an answer, the assignments that are already known stay in place.
      if (!found) return;
      const mobile = [...found].filter(([, { Type }]) => Type === 'MOBILE');
      dispatch.roleAssignment.setRoleAssignment(Object.fromEntries(mobile));
    },
  }),
});
