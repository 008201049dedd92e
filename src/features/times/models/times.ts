import { Api } from '~/core/api';
import { latestOnly } from '~/core/async';
import { createCachedSelector } from '~/core/cachedSelector';
import { dateTime } from '~/core/dateTime';
import { canPerformAction } from '~/core/permissions';
import { createModel, type RootState } from '~/core/store';
import { ESync } from '~/core/sync';
import { syncWork } from '~/models/orders/syncWork';
import { EPERMISSION_LEVEL, EPERMISSIONS_MOBILE, type RecordOf } from '~/schema';
import { sortByStart, sumMinutes, toSections } from '../rules/days';
import { findGap, findOverlaps, hasNoTime } from '../rules/review';
import { selectActivityOf } from './activities';
import { type Booking, deleteTime, isCreated, releaseTimes, writeTimes } from './writeTimes';

type Time = RecordOf<'TimeConfirmation'>;
type Times = Record<string, Time>;

interface Days {
  /** Time stamps on the first and on the last day. */
  start: number;
  end: number;
}

interface State {
  /** The user's own times in the months around `month` and on the chosen days. */
  dateRangeData: Times;
  /** A time stamp in the month that the calendar shows. Undefined until "My times" is opened. */
  month?: number;
  /** The days whose times are listed. Undefined while the user has only chosen the first one. */
  days?: Days;
  /** The time that is open in the form. */
  selectedId: string;
}

const initialState: State = { dateRangeData: {}, selectedId: '' };

const startLoading = latestOnly();

/** "My times": all times of the current user, with and without an order. */
export const times = createModel({
  state: initialState,

  reducers: {
    setTimeRange: (state, dateRangeData: Times) => ({ ...state, dateRangeData }),
    setMonth: (state, month: number) => ({ ...state, month }),
    setDays: (state, days: Days | undefined) => ({ ...state, days }),
    setSelectedId: (state, selectedId: string) => ({ ...state, selectedId }),
  },

  effects: dispatch => ({
    /** Loads the times around a date. Without a date it loads the shown times again, as after each write. */
    async getTimeRange(date: number | undefined, { app, times }): Promise<void> {
      const month = date ?? times.month;
      if (!month || !app.user.Email) return;
      if (date) dispatch.times.setMonth(date);
      const isLatest = startLoading();
      const { start = month, end = month } = times.days ?? {};
      const from = Math.min(dateTime(month).subtract(1, 'month').valueOf(), start);
      const to = Math.max(dateTime(month).add(1, 'month').valueOf(), end);
      const found = await Api.get('TimeConfirmation', {
        selection: "StartDate >= ? AND StartDate <= ? AND UserId = ? AND (ToolId = '' OR ToolId IS NULL)",
        // SQLite would have to convert texts for each row.
        selectionArgs: [
          dateTime(from).startOf('day').valueOf(),
          dateTime(to).endOf('day').valueOf(),
          app.user.Email,
        ],
      });
      if (found && isLatest()) dispatch.times.setTimeRange(Object.fromEntries(found));
    },

    /** Stores an entry. It changes the time with the given id, or creates one without an order. */
    async updateTime(booking: Booking): Promise<void> {
      await writeTimes(booking);
    },

    deleteTime: (id: string): Promise<void> => deleteTime(id),

    /** Releases the listed times for approval, and sends them. */
    async releaseTimes(_: undefined, state): Promise<void> {
      await releaseTimes(selectTimes(state));
      await syncWork(ESync.FULL);
    },
  }),
});

/** All loaded times, sorted by start. */
export const selectRangeData = createCachedSelector(
  state => [state.times.dateRangeData],
  times => sortByStart(Object.values(times)),
);

/** The times of the chosen days. */
export const selectTimes = createCachedSelector(
  state => [selectRangeData(state), state.times.days],
  (times, days) => {
    if (!days) return [];
    const first = dateTime(days.start).startOf('day').valueOf();
    const last = dateTime(days.end).endOf('day').valueOf();
    return times.filter(({ StartDate = 0 }) => first <= StartDate && StartDate <= last);
  },
);

/** The times of the chosen days, grouped by day. */
export const selectTimesSections = createCachedSelector(
  state => [selectTimes(state), state.app.user.Settings?.DateFormat],
  (times, _dateFormat) => toSections(times),
);

/** The time that is open in the form. */
export const selectTime = ({ times }: RootState): Time | undefined => times.dateRangeData[times.selectedId];

/** The ids of the listed times that overlap with others. */
export const selectOverlappingTimes = createCachedSelector(
  state => [selectTimes(state), state.activityTypes],
  (times, activityTypes) =>
    findOverlaps(times, ({ ActivityType = '' }) => activityTypes[ActivityType]?.HasCollisionCheck === true),
);

/** The minutes of the gap after each listed time, by the time's id. Times without a gap are missing. */
export const selectTimeGaps = createCachedSelector(
  state => [
    selectTimes(state),
    selectOverlappingTimes(state),
    ...selectTimes(state).map(time => selectActivityOf(state, time)?.Type),
  ],
  (times, overlapping, ...types) => {
    let latestEnd = 0;
    const reviewed = times.map((time, index) => {
      const own = {
        time,
        type: types[index],
        overlaps: Boolean(overlapping[time.TimeConfirmationId ?? '']),
      };
      // A short time can lie within a long one, and the gap only begins after both.
      const end = Math.max(latestEnd, time.EndDate ?? 0);
      // No other time lies within a night or a distance, even if the office has given it an end.
      if (!hasNoTime(own) && !time.IsOverNight) latestEnd = end;
      return { ...own, time: { ...time, EndDate: time.EndDate && end } };
    });
    const gaps = reviewed.map((one, index) => [
      one.time.TimeConfirmationId,
      findGap(one, reviewed[index + 1]),
    ]);
    return Object.fromEntries(gaps.filter(([, minutes]) => minutes)) as Record<string, number>;
  },
);

/** The total of the listed times as texts: `work` for orders, `other` for times without an order. */
export const selectTotalTimes = createCachedSelector(
  state => [selectTimes(state)],
  times => {
    const toTotal = (isOther: boolean) => {
      const own = times.filter(({ IsNonWorkOrderTime = false }) => IsNonWorkOrderTime === isOther);
      return dateTime(sumMinutes(own)).getTotalDuration();
    };
    return { work: toTotal(false), other: toTotal(true) };
  },
);

/** Whether times need an approval and the user may release them for it. */
export const selectIsTimeApprovalEnabled = ({ globalSettings }: RootState): boolean =>
  Object.values(globalSettings)[0]?.IsTcApprovalEnabled === true &&
  canPerformAction(EPERMISSIONS_MOBILE.TIMES, EPERMISSION_LEVEL.WRITE);

/** Whether there are times that the user can release. */
export const selectCanRelease = (state: RootState): boolean =>
  selectIsTimeApprovalEnabled(state) && selectRangeData(state).some(isCreated);
