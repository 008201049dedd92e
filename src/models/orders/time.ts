import { upToDate } from '~/core/api';
import { orReport, report } from '~/core/report';
import { createModel, type RootState, store } from '~/core/store';
import { ActivityTypes, MobileStatuses } from '~/schema';
import { selectMobileSettings } from '../settings/mobileSettings';
import { clearTimer, readTimer, storeTimer } from './storedTimer';
import { type Capture, noteCapture, takeUpTimer } from './timeCapture';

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

interface State extends Partial<Timer> {
  /**
   * The timer that stands still while the status changes. The host's variable holds it as running all the while: if the
   * app is killed, the time goes on.
   */
  held?: Timer;
}

const initialState: State = {};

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
    setTime: (_, timer: State) => timer,
  },

  effects: dispatch => ({
    /** Starts the timer for the selected assignment. Answers false when one runs already, or the status needs none. */
    async startTime(status: MobileStatuses, { time }): Promise<boolean> {
      const activityType = activityTypes[status];
      if (time.timestamp || !activityType) return false;
      // After a restart the stored timer may not have been read yet.
      await dispatch.time.syncTime();
      const state = store.getState();
      if (state.time.timestamp) return false;
      await begin(toTimer(state, { wosaId: state.workOrderSchedulingAssignment.selectedId, status }));
      return true;
    },

    async stopTime(): Promise<void> {
      // One that is still stored would come back with the next reload.
      await orReport(clearTimer());
      dispatch.time.setTime({});
    },

    /**
     * Lets the timer stand still while the status changes. Whoever has booked its time says until when: from there it
     * goes on if the change comes to nothing.
     */
    async holdTime(bookedUntil: number | undefined, state): Promise<void> {
      const { time } = state;
      if (!isTimer(time)) return;
      const held = bookedUntil ? { ...time, timestamp: bookedUntil } : time;
      if (bookedUntil) await storeTimer(held).catch(() => undefined);
      dispatch.time.setTime({ held });
    },

    /** Notes what is about to be booked of the running time, so that a killed app doesn't book it again. */
    async noteCapture(capture: Capture, state): Promise<void> {
      const { time } = state;
      if (isTimer(time)) await noteCapture(time, capture);
    },

    async resumeTime(_: undefined, state): Promise<void> {
      if (state.time.held) dispatch.time.setTime(state.time.held);
    },

    /**
     * After a status change: the time of the new activity begins where the settings say so, and the one that stood still
     * has ended. Answers whether a restart will find it so.
     */
    async followStatus(activity: Activity, state): Promise<boolean> {
      const { held } = state.time;
      // Another order's time, or that of a colleague's order, is no business of this change.
      if (isTimer(state.time)) return true;
      if (activityTypes[activity.status] && selectIsTimeAutomatic(state))
        return begin(held?.status === activity.status ? held : toTimer(state, activity));
      if (!held) return true;
      dispatch.time.setTime({});
      return clearTimer();
    },

    /**
     * After a reload: takes up the stored timer, or drops one that nobody can end any more. A status change within which
     * the app was killed is finished.
     */
    async syncTime(): Promise<boolean> {
      const stored = await upToDate(['timer'], () => readTimer().catch(() => undefined));
      const state = store.getState();
      if (state.time.held) return true;
      const isUsable = Boolean(stored?.orderId && stored.wosaId);
      if (stored && isUsable) {
        if (isOver(state, stored)) await dispatch.time.stopTime();
        else if (!state.time.wosaId) {
          const timer = await takeUpTimer();
          const { time } = store.getState();
          if (timer && !time.wosaId) dispatch.time.setTime(timer);
        }
      }
      await dispatch.status.finishChange();
      return isUsable;
    },
  }),
});

/** What somebody does for an assignment, and since when. */
interface Activity {
  wosaId: string;
  status: MobileStatuses;
  timestamp?: number;
}

const isTimer = (time: State): time is Timer => Boolean(time.timestamp);

function toTimer(state: RootState, { wosaId, status, timestamp = Date.now() }: Activity): Timer {
  const { app, orders, workOrderSchedulingAssignment } = state;
  const orderId = workOrderSchedulingAssignment.byId[wosaId]?.OrderId ?? orders.selectedId;
  return {
    status,
    activityType: activityTypes[status] ?? ActivityTypes.WORK,
    timestamp,
    userId: app.user.Email ?? '',
    orderId,
    externalId: orders.byId[orderId]?.ExternalId,
    wosaId,
  };
}

async function begin(timer: Timer): Promise<boolean> {
  store.dispatch.time.setTime(timer);
  const isStored = await storeTimer(timer).then(
    () => true,
    () => false,
  );
  // It runs all the same, but would not outlive a restart.
  if (!isStored) report('error', 'screens:Error.description');
  return isStored;
}

function isOver(state: RootState, { orderId, wosaId }: Timer): boolean {
  const { appError, status } = state;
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

/** Whether the settings have the time run by itself, from one status to the next. */
export const selectIsTimeAutomatic = (state: RootState) =>
  selectMobileSettings(state, 'AutoTimeConfirmationCreation.IsVisible') === true;
