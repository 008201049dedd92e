import { Api } from '~/core/api';
import { createCachedSelector, emptyRecord } from '~/core/cachedSelector';
import { getWosaGroupIds } from '~/core/helpers/assignments';
import { distinct } from '~/core/helpers/lists';
import { createModel, type RootState } from '~/core/store';
import type { RecordOf } from '~/schema';

type Assignment = RecordOf<'WorkOrderSchedulingAssignment'>;
type Assignments = Record<string, Assignment>;

interface State {
  byId: Assignments;
  selectedId: string;
}

export const initialState: State = { byId: {}, selectedId: '' };

/** Assignments: who works on which order, and when. "Wosa" is short for this. */
export const workOrderSchedulingAssignment = createModel({
  state: initialState,

  reducers: {
    setAssignments: ({ selectedId }, byId: Assignments) => ({
      byId,
      selectedId: byId[selectedId] ? selectedId : '',
    }),
    addAssignments: (state, assignments: Assignments) => ({
      ...state,
      byId: { ...state.byId, ...assignments },
    }),
    setSelectedId: (state, selectedId: string) => ({ ...state, selectedId }),
  },

  effects: dispatch => ({
    async getWorkOrderSchedulingAssignments(): Promise<void> {
      const found = await Api.get('WorkOrderSchedulingAssignment');
      if (found) dispatch.workOrderSchedulingAssignment.setAssignments(Object.fromEntries(found));
    },
  }),
});

export const selectWosa = ({ workOrderSchedulingAssignment }: RootState, id = ''): Assignment =>
  workOrderSchedulingAssignment.byId[id] ?? emptyRecord;

/** The selected assignment. */
export const selectCurrentWosa = (state: RootState) =>
  selectWosa(state, state.workOrderSchedulingAssignment.selectedId);

/**
 * The e-mail addresses of everybody who works on the assignment: its leader, the current user and the others. Empty if
 * only one person works on it.
 */
export const selectTeam = createCachedSelector(
  (state, id: string = '') => [selectWosa(state, id), state.app.user.Email],
  ({ UserId, AdditionalUserIds = [] }, email) =>
    AdditionalUserIds.length ? distinct([UserId, email, ...AdditionalUserIds]) : [],
);

/** The ids of all assignments of the selected one's split order. Only the selected id if the order isn't split. */
export const selectWosaGroupIds = ({ workOrderSchedulingAssignment }: RootState) =>
  getWosaGroupIds(workOrderSchedulingAssignment.byId, workOrderSchedulingAssignment.selectedId);

/**
 * Whether the user leads the assignment. Only the leader can change its status. Without an id this is the selected one.
 */
export function selectWosaLeader(
  { app, orders, workOrderSchedulingAssignment }: RootState,
  id = '',
): boolean {
  const { byId, selectedId } = workOrderSchedulingAssignment;
  const { OrderId, UserId, AdditionalUserIds } = byId[id || selectedId] ?? {};
  if (!OrderId) return false;
  const isFree = !UserId && !AdditionalUserIds?.length;
  return isFree || UserId === app.user.Email || Boolean(orders.byId[OrderId]?.IsPoolOrder);
}
