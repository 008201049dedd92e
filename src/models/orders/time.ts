import { upToDate } from '~/core/api';
import { orReport, report } from '~/core/report';
import { createModel, type RootState, store } from '~/core/store';
import { ActivityTypes, MobileStatuses } from '~/schema';
import { selectMobileSettings } from '../settings/mobileSettings';
import { clearTimer, readTimer, storeTimer } from './storedTimer';
import { type Capture, noteCapture, takeUpTimer } from './timeCapture';

/** The running activity: its kind, its start and its assignment. */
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
   * The timer while a status change interrupts it. The host's variable still holds it as running, so that the time goes
   * on if the app is closed.
   */
  held?: Timer;
}

const initialState: State = {};

/** The statuses that start the timer, with the activity that it measures. */
const activityTypes: { [Status in MobileStatuses]?: ActivityTypes } = {
  IN_PROGRESS: ActivityTypes.WORK,
  TRAVEL_TO: ActivityTypes.TRAVEL_TO,
  PREPARATION: ActivityTypes.PREPARATION,
  TRAVEL_BACK: ActivityTypes.TRAVEL_BACK,
  POSTPROCESSING: ActivityTypes.POSTPROCESSING,
};

/**
 * The timer for working times. The slice is empty while none runs. The host's variable "timer" holds a copy for the
 * next start of the app.
 */
export const time = createModel({
  state: initialState,

  reducers: {
    setTime: (_, timer: State) => timer,
  },

  effects: dispatch => ({
    /**
     * Starts the timer for the selected assignment. Answers false if one is already running or the status needs none.
     */
    async startTime(status: MobileStatuses, { time }): Promise<boolean> {
      const activityType = activityTypes[status];
      if (time.timestamp || !activityType) return false;
      // After a restart the stored timer may not be loaded yet.
      await dispatch.time.syncTime();
      const state = store.getState();
      if (state.time.timestamp) return false;
      await begin(toTimer(state, { wosaId: state.workOrderSchedulingAssignment.selectedId, status }));
      return true;
    },

    async stopTime(): Promise<void> {
      // The stored timer must be removed first, or the next reload would start it again.
      await orReport(clearTimer());
      dispatch.time.setTime({});
    },

    /**
     * Interrupts the timer during a status change. If its time has been booked, pass the end of the booked time: the
     * timer continues from there if the status doesn't change after all.
     */
    async holdTime(bookedUntil: number | undefined, state): Promise<void> {
      const { time } = state;
      if (!isTimer(time)) return;
      const held = bookedUntil ? { ...time, timestamp: bookedUntil } : time;
      if (bookedUntil) await storeTimer(held).catch(() => undefined);
      dispatch.time.setTime({ held });
    },

    /**
     * Remembers the times that are about to be booked from the running timer, so that they aren't booked again if the
     * app is closed meanwhile.
     */
    async noteCapture(capture: Capture, state): Promise<void> {
      const { time } = state;
      if (isTimer(time)) await noteCapture(time, capture);
    },

    async resumeTime(_: undefined, state): Promise<void> {
      if (state.time.held) dispatch.time.setTime(state.time.held);
    },

    /**
     * Runs after a status change. Starts the timer for the new activity, if the settings say so, and ends the
     * interrupted one. Answers whether this was stored.
     */
    async followStatus(activity: Activity, state): Promise<boolean> {
      const { held } = state.time;
      // A timer that is still running belongs to another order, so this change doesn't affect it.
      if (isTimer(state.time)) return true;
      if (activityTypes[activity.status] && selectIsTimeAutomatic(state))
        return begin(held?.status === activity.status ? held : toTimer(state, activity));
      if (!held) return true;
      dispatch.time.setTime({});
      return clearTimer();
    },

    /**
     * Runs after a reload. Continues the stored timer, or drops it if its order is finished or gone. Also finishes a
     * status change during which the app was closed.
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

/** An activity for an assignment, and when it began. */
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
  // The timer runs, but it would be lost at a restart.
  if (!isStored) report('error', 'screens:Error.description');
  return isStored;
}

function isOver(state: RootState, { orderId, wosaId }: Timer): boolean {
  const { appError, status } = state;
  if (status[wosaId]?.MobileStatus === MobileStatuses.FINISHED) return true;
  const orders = state.orders.byId;
  const assignments = state.workOrderSchedulingAssignment.byId;
  if (assignments[wosaId] && orders[orderId]) return false;
  // The order may only be missing because of a failed sync, missing settings or a failed read.
  const isComplete = !appError.syncError && !appError.errors.length;
  return isComplete && [orders, assignments].every(held => Object.keys(held).length);
}

/** Whether the timer runs for the selected assignment. */
export const selectIsCurrentWorkingTime = ({ time, workOrderSchedulingAssignment }: RootState) =>
  Boolean(time.wosaId) && time.wosaId === workOrderSchedulingAssignment.selectedId;

/** Whether the settings start the timer automatically with each status. */
export const selectIsTimeAutomatic = (state: RootState) =>
  selectMobileSettings(state, 'AutoTimeConfirmationCreation.IsVisible') === true;
