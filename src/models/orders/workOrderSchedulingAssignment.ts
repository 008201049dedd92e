import { Api } from '~/core/api';
import { createCachedSelector, emptyRecord } from '~/core/cachedSelector';
import { getWosaGroupIds } from '~/core/helpers/assignments';
import { distinct } from '~/core/helpers/lists';
import { orReport } from '~/core/report';
import { createModel, type RootState } from '~/core/store';
import { UtilsManager } from '~/platform';
import type { MobileStatuses, RecordOf } from '~/schema';

type Assignment = RecordOf<'WorkOrderSchedulingAssignment'>;
type Assignments = Record<string, Assignment>;

interface State {
  byId: Assignments;
  selectedId: string;
}

export const initialState: State = { byId: {}, selectedId: '' };

/** Who works on which order, and when; "wosa" for short. */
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

    /** Gives an order that was created here to who created it, and answers the assignment's id. */
    async createWorkOrderAssignment(
      given: Pick<Assignment, 'OrderId' | 'StartDate' | 'EndDate' | 'TaskIds'> & {
        MobileStatus?: MobileStatuses;
      },
      { app },
    ): Promise<string> {
      const id = await UtilsManager.generateUUID();
      const assignment: Assignment = {
        MobileStatus: '',
        ...given,
        WorkOrderSchedulingAssignmentId: id,
        GroupId: id,
        OrganizationId: app.user.MainOrganizationId,
        UserId: app.user.Email,
      };
      await orReport(
        Api.patch('WorkOrderSchedulingAssignment', assignment, id),
        'notifications:workOrder.error',
      );
      dispatch.workOrderSchedulingAssignment.addAssignments({ [id]: assignment });
      return id;
    },
  }),
});

export const selectWosa = ({ workOrderSchedulingAssignment }: RootState, id = ''): Assignment =>
  workOrderSchedulingAssignment.byId[id] ?? emptyRecord;

/** The selected assignment. */
export const selectCurrentWosa = (state: RootState) =>
  selectWosa(state, state.workOrderSchedulingAssignment.selectedId);

/**
 * The e-mail addresses of all who work on the assignment together: its leader, the current user, the others. Nobody when
 * it is one person's work.
 */
export const selectTeam = createCachedSelector(
  (state, id: string = '') => [selectWosa(state, id), state.app.user.Email],
  ({ UserId, AdditionalUserIds = [] }, email) =>
    AdditionalUserIds.length ? distinct([UserId, email, ...AdditionalUserIds]) : [],
);

/** The ids of the selected assignment and of all other parts of its split order. */
export const selectWosaGroupIds = ({ workOrderSchedulingAssignment }: RootState) =>
  getWosaGroupIds(workOrderSchedulingAssignment.byId, workOrderSchedulingAssignment.selectedId);

/** Whether the user leads the assignment, by default the selected one: only the leader changes its status. */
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
