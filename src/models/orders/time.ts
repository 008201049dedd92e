import { GlobalContext } from '~/core/globalContext';
import { orReport, report } from '~/core/report';
import { createModel, type RootState, store } from '~/core/store';
import { ActivityTypes, MobileStatuses } from '~/schema';

/** What the technician began, when, and for which assignment. */
export interface Timer {
  status: MobileStatuses;
  activityType: ActivityTypes;
  timestamp: number;
  userId: string;
  orderId: string;
  externalId?: string;
  wosaId: string;
}

const initialState: Partial<Timer> = {};

/** The statuses that start the timer. */
const activityTypes: { [Status in MobileStatuses]?: ActivityTypes } = {
  IN_PROGRESS: ActivityTypes.WORK,
  TRAVEL_TO: ActivityTypes.TRAVEL_TO,
  PREPARATION: ActivityTypes.PREPARATION,
  TRAVEL_BACK: ActivityTypes.TRAVEL_BACK,
  POSTPROCESSING: ActivityTypes.POSTPROCESSING,
};

/** The one work timer, empty while none runs. It also stands in the host's variable "timer", to outlive a restart. */
export const time = createModel({
  state: initialState,

  reducers: {
    setTime: (_, timer: Partial<Timer>) => timer,
  },

  effects: dispatch => ({
    /** Starts the timer for the selected assignment. Answers false when one runs already, or the status needs none. */
    async startTime(status: MobileStatuses, { time }): Promise<boolean> {
      const activityType = activityTypes[status];
      if (time.timestamp || !activityType) return false;
      // After a restart the stored timer may not have been read yet.
      await dispatch.time.syncTime();
      const { app, orders, workOrderSchedulingAssignment, ...now } = store.getState();
      if (now.time.timestamp) return false;

      const timer: Timer = {
        status,
        activityType,
        timestamp: Date.now(),
        userId: app.user.Email ?? '',
        orderId: orders.selectedId,
        externalId: orders.byId[orders.selectedId]?.ExternalId,
        wosaId: workOrderSchedulingAssignment.selectedId,
      };
      dispatch.time.setTime(timer);
      // It runs all the same, but would not outlive a restart.
      if (!(await GlobalContext.write('timer', timer))) report('error', 'screens:Error.description');
      return true;
    },

    async stopTime(): Promise<void> {
      // One that is still stored would come back with the next reload.
      await orReport(GlobalContext.clear('timer'));
      dispatch.time.setTime({});
    },

    /** After a reload: takes up the stored timer, or drops one that nobody can end any more. */
    async syncTime(): Promise<boolean> {
      const stored = await GlobalContext.read<Timer>('timer');
      if (!stored?.orderId || !stored.wosaId) return false;
      const state = store.getState();
      if (isOver(state, stored)) await dispatch.time.stopTime();
      else if (!state.time.wosaId) dispatch.time.setTime(stored);
      return true;
    },
  }),
});

function isOver(state: RootState, { userId, orderId, wosaId }: Timer): boolean {
  const { app, appError, status } = state;
  if (userId !== (app.user.Email ?? '')) return true;
  if (status[wosaId]?.MobileStatus === MobileStatuses.FINISHED) return true;
  const orders = state.orders.byId;
  const assignments = state.workOrderSchedulingAssignment.byId;
  if (assignments[wosaId] && orders[orderId]) return false;
  // Some are missing after a failed sync or for want of settings, and all of them when they couldn't be read.
  const isComplete = !appError.syncError && !appError.errors.length;
  return isComplete && [orders, assignments].every(held => Object.keys(held).length);
}

/** Whether the timer runs for the selected assignment. */
export const selectIsCurrentWorkingTime = ({ time, workOrderSchedulingAssignment }: RootState) =>
  Boolean(time.wosaId) && time.wosaId === workOrderSchedulingAssignment.selectedId;
