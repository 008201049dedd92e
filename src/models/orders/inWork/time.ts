import { type Change, save, upToDate, variableOf } from '~/core/api';
import { inTurns } from '~/core/async';
import { limitToDay } from '~/core/helpers/times';
import { orReport } from '~/core/report';
import { createModel, type RootState, store } from '~/core/store';
import { ActivityTypes, type MobileStatuses } from '~/schema';
import { selectMobileSettings } from '../../settings/mobileSettings';
import { activityTypes, findEnd } from './ordersInWork';
import { readTimer, timerChangeOf } from './storedTimer';
import { findUnbooked } from './unbookedTime';

/** The running activity: its kind, its start and its assignment. */
export interface Timer {
  status: MobileStatuses;
  activityType: ActivityTypes;
  timestamp: number;
  userId: string;
  orderId: string;
  externalId?: string;
  wosaId: string;
  /** The time stamp of the order's status when the timer began. The user has given it a later one on another device. */
  statusAt?: number;
  /** Set if the time before the timer's start is already booked. */
  isContinued?: boolean;
  /** Set if the order has ended elsewhere. The user still has to book the time up to then. */
  endedAt?: number;
  /** The same by the clock of the other device, if that is fast. */
  endStamp?: number;
}

/** Of a timer that has ended elsewhere this is the part that the user is asked to book. The host's variable holds all. */
interface State extends Partial<Timer> {
  /**
   * The timer while a status change interrupts it. The host's variable still holds it as running, so that the time goes
   * on if the app is closed.
   */
  interrupted?: Timer;
}

const initialState: State = {};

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
    startTime: (status: MobileStatuses): Promise<boolean> =>
      inTurn(async () => {
        if (!activityTypes[status]) return false;
        // After a restart the stored timer may not be loaded yet.
        if (!store.getState().time.timestamp) await dispatch.time.syncTime();
        const state = store.getState();
        if (state.time.timestamp) return false;
        const timer = toTimer(state, { wosaId: state.workOrderSchedulingAssignment.selectedId, status });
        await orReport(timerChangeOf(timer).then(change => save([change])));
        return true;
      }),

    async stopTime(): Promise<void> {
      await orReport(timerChangeOf().then(change => save([change])));
    },

    /** Drops the part of an ended timer's time that the user was asked about, and offers the next one. */
    async discardOffered(): Promise<void> {
      const { endedAt } = store.getState().time;
      if (!endedAt) return;
      await orReport(toBookedTimer(endedAt).then(changes => save(changes)));
      if (store.getState().time.endedAt) await dispatch.time.syncTime();
    },

    /** Interrupts the timer during a status change. */
    async holdTime(_: undefined, state): Promise<void> {
      const { time } = state;
      if (isTimer(time)) dispatch.time.setTime({ interrupted: time });
    },

    async resumeTime(_: undefined, state): Promise<void> {
      if (state.time.interrupted) dispatch.time.setTime(state.time.interrupted);
    },

    /**
     * Runs after a reload. Continues the stored timer. If its order has ended, the user can book the time up to then, unless
     * `mayOffer` is false.
     */
    async syncTime(mayOffer = true): Promise<boolean> {
      const stored = await upToDate(['timer'], () => readTimer().catch(() => undefined));
      const state = store.getState();
      if (state.time.interrupted) return true;
      const isUsable = Boolean(stored?.orderId && stored.wosaId);
      if (stored && isUsable) {
        const endedAt = stored.endedAt ?? findEnd(state, stored);
        if (endedAt) {
          if (mayOffer) await offerTime(endedAt, stored);
        } else if (!state.time.wosaId) {
          dispatch.time.setTime(stored);
        }
      }
      return isUsable;
    },
  }),
});

/** A second start finds the timer that the first one has begun. */
const inTurn = inTurns();

/** An activity for an assignment, and when it began. */
interface Activity {
  wosaId: string;
  status: MobileStatuses;
  timestamp?: number;
  statusAt?: number;
}

const isTimer = (time: State): time is Timer & State => Boolean(time.timestamp);

function toTimer(state: RootState, { wosaId, status, timestamp = Date.now(), statusAt }: Activity): Timer {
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
    statusAt: statusAt ?? state.status[wosaId]?.ChangeControl?.TimeStamp,
  };
}

/**
 * The changes of the timer that belong to the new status of an order. It starts for the new activity, if the settings say
 * so, and the interrupted one ends.
 */
export async function toTimerChanges(activity: Activity): Promise<Change[]> {
  const state = store.getState();
  const { interrupted } = state.time;
  // A timer that is still running belongs to another order, so this change doesn't affect it.
  if (isTimer(state.time)) return [];
  if (activityTypes[activity.status] && selectIsTimeAutomatic(state)) {
    const timer = toTimer(state, activity);
    const isSame = interrupted?.status === activity.status;
    return [await timerChangeOf(isSame ? { ...timer, timestamp: interrupted.timestamp } : timer)];
  }
  return interrupted ? [await timerChangeOf()] : [];
}

/**
 * The change of the timer with which its time up to this moment is booked or discarded. It goes on from there, unless it has
 * ended.
 */
export async function toBookedTimer(until: number): Promise<Change[]> {
  const { time } = store.getState();
  if (!isTimer(time)) return [];
  const timer = time.endedAt ? await readTimer() : time;
  // If the clock was set back, the form can have opened before the timer's start. Then the user has entered all of the time.
  const isOver = !timer || (timer.endedAt && (timer.endedAt <= until || until < timer.timestamp));
  return [await timerChangeOf(isOver ? undefined : { ...timer, timestamp: until, isContinued: true })];
}

let offerBooking: (() => unknown) | undefined;

/**
 * Registers a function that offers the user to book the time of a timer whose order somebody else has ended. Without it
 * the timer just ends.
 */
export const registerBookingOffer = (offer: typeof offerBooking) => {
  offerBooking = offer;
};

const MINUTE = 60_000;

/** Offers the first part of the time that isn't booked yet. After the user's answer, `syncTime` offers the next one. */
async function offerTime(end: number, timer: Timer): Promise<void> {
  const { setTime, stopTime } = store.dispatch.time;
  const endStamp = timer.endStamp ?? limitToDay(timer.timestamp, end);
  // The other device's clock can be fast, so the time has ended by now. But if this one's was set back, it shows too little.
  const isSetBack = Date.now() < timer.timestamp;
  const endedAt = timer.endedAt ?? (isSetBack ? endStamp : Math.min(endStamp, Date.now()));
  const left = offerBooking && (await findUnbooked(timer, endedAt, endStamp));
  const present = await readTimer();
  // The user may have answered an earlier question meanwhile.
  if (present?.timestamp !== timer.timestamp) return;
  if (!left) return stopTime();
  setTime({ ...timer, timestamp: left.start, endedAt: left.end });
  offerBooking?.();
  // However late the user answers, the time has ended now.
  if (present.endedAt !== endedAt)
    await save([
      variableOf<Timer | undefined>(
        'timer',
        held => held && { ...held, endedAt, ...(endStamp > endedAt && { endStamp }) },
      ),
    ]);
}

/** Whether there is time to book. A second try right after a booking has none. */
export const selectHasTimeToBook = ({ time }: RootState) =>
  isTimer(time) && !(time.isContinued && Math.abs(Date.now() - time.timestamp) < MINUTE);

/** Whether the timer runs for the selected assignment. */
export const selectIsCurrentWorkingTime = ({ time, workOrderSchedulingAssignment }: RootState) =>
  Boolean(time.wosaId) && time.wosaId === workOrderSchedulingAssignment.selectedId;

/** Whether the settings start the timer automatically with each status. */
export const selectIsTimeAutomatic = (state: RootState) =>
  selectMobileSettings(state, 'AutoTimeConfirmationCreation.IsVisible') === true;
