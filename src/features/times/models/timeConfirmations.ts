import { createCachedSelector } from '~/core/cachedSelector';
import { getWosaData } from '~/core/helpers/assignments';
import { orReport, report } from '~/core/report';
import { createModel, type RootState } from '~/core/store';
import { selectWosaGroupIds } from '~/models/orders/workOrderSchedulingAssignment';
import { readWosaRecords, type WosaRecords } from '~/models/orders/wosaRecords';
import type { RecordOf } from '~/schema';
import { groupForReport, toSections } from '../rules/days';
import { type Booking, deleteTime, writeTimes } from './writeTimes';

/*
 * Times, without their screens. What to call for what:
 *
 * - an order's times: `dispatch.timeConfirmations` and the selectors below
 * - "My times", of all orders and outside of them: `dispatch.times` and the selectors beside it
 * - the values that the form hands over: `TimeEntry` in `rules/entry.ts`, with `fillDuration` to show a stored one in it
 * - what the form accepts: `fieldSchema` in `rules/fieldSchema.ts`
 * - a duration in a list or a report: `getMinutes` in `rules/amounts.ts`
 * - whether a booking can still be changed: `isTimeLocked` in `models/writeTimes.ts`
 *
 * A write that failed has told the user and rejects: the form stays open then, and keeps its `formId`.
 */

type Time = RecordOf<'TimeConfirmation'>;
type Times = WosaRecords<'TimeConfirmation'>;

interface State {
  data: Times;
  /** The booking that is open in the form. */
  selectedId: string;
}

const initialState: State = { data: {}, selectedId: '' };

/** What people and tools have spent on the orders that were opened. The parts of a split order share theirs. */
export const timeConfirmations = createModel({
  state: initialState,

  reducers: {
    setTimeConfirmations: (state, times: Times) => ({ ...state, data: { ...state.data, ...times } }),
    setSelected: (state, selectedId: string) => ({ ...state, selectedId }),
  },

  effects: dispatch => ({
    async getTimeConfirmations(_: undefined, state): Promise<void> {
      const found = await readWosaRecords('TimeConfirmation', selectWosaGroupIds(state));
      if (found) dispatch.timeConfirmations.setTimeConfirmations(found);
    },

    /**
     * Stores the form's entry for the selected assignment: as a change of the booking that it names, else as a new one for
     * each person or tool. Answers the ids. After a capture tell the status change `capturedUntil`.
     */
    async addTimeConfirmation(
      booking: Booking,
      { workOrderSchedulingAssignment: { byId, selectedId } },
    ): Promise<string[]> {
      const ids = await writeTimes(booking, await orReport(byId[selectedId]));
      report('info', booking.TimeConfirmationId ? 'notifications:time.changed' : 'notifications:time.added');
      return ids;
    },

    async deleteTimeConfirmation(id: string): Promise<void> {
      await deleteTime(id);
      report('info', 'notifications:time.deleted');
    },
  }),
});

/** All of the selected assignment and of the other parts of its split order. */
const selectGroupTimes = createCachedSelector(
  state => [state.timeConfirmations.data, ...selectWosaGroupIds(state)],
  (data, ...ids) => getWosaData<Time>(data, ids),
);

export const selectTimeById = (state: RootState, id: string): Time | undefined =>
  selectGroupTimes(state).find(({ TimeConfirmationId }) => TimeConfirmationId === id);

/** The days on which people, or tools, have worked, with their minutes and bookings. The newest day comes first. */
export const selectTimeConfirmationsSections = createCachedSelector(
  (state, isTool: boolean) => [selectGroupTimes(state), isTool, state.app.user.Settings?.DateFormat],
  (times, isTool, _dateFormat) =>
    toSections(times.filter(({ ToolId }) => Boolean(ToolId) === isTool)).reverse(),
);

/** For reports: the same bookings by the day in the user's date format, there by person, and there by task. */
export const selectTimeConfirmation = createCachedSelector(
  (state, isTool: boolean) => [selectTimeConfirmationsSections(state, isTool)],
  sections => new Map(sections.map(({ title, data }) => [title, groupForReport(data)])),
);

/** Whether the current user has booked time, for anybody, on the selected assignment. */
export const selectHasTimeConfirmations = (state: RootState): boolean => {
  const { Email } = state.app.user;
  return selectGroupTimes(state).some(
    ({ UserId, ChangeControl }) => Email && [UserId, ChangeControl?.UserId].includes(Email),
  );
};
