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
 * The data of times. Use:
 *
 * - for an order's times: `dispatch.timeConfirmations` and the selectors below
 * - for "My times", with and without an order: `dispatch.times` and its selectors
 * - for the values of the form: `TimeEntry` and `fillDuration` in `rules/entry.ts`
 * - for the rules of the form: `fieldSchema` in `rules/fieldSchema.ts`
 * - for a duration in a list or a report: `getMinutes` in `rules/amounts.ts`
 * - for the activity of a booking, and how its amount is entered: `selectActivityOf` in `models/activities.ts`
 * - to find out whether a booking can still be changed: `isTimeLocked` in `models/writeTimes.ts`
 *
 * If a write fails, it tells the user and rejects. The form must then stay open.
 */

type Time = RecordOf<'TimeConfirmation'>;
type Times = WosaRecords<'TimeConfirmation'>;

interface State {
  data: Times;
  /** The booking that is open in the form. */
  selectedId: string;
}

const initialState: State = { data: {}, selectedId: '' };

/** The times of people and tools on the orders that were opened. The parts of a split order share their times. */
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
     * Stores an entry for an assignment, by default the selected one. It changes the booking with the given id, or creates
     * one for each person or tool. Answers the ids.
     */
    async addTimeConfirmation(
      { assignmentId, ...booking }: Booking & { assignmentId?: string },
      { workOrderSchedulingAssignment: { byId, selectedId } },
    ): Promise<string[]> {
      const ids = await writeTimes(booking, await orReport(byId[assignmentId ?? selectedId]));
      report('info', booking.TimeConfirmationId ? 'notifications:time.changed' : 'notifications:time.added');
      return ids;
    },

    async deleteTimeConfirmation(id: string): Promise<void> {
      await deleteTime(id);
      report('info', 'notifications:time.deleted');
    },
  }),
});

/** The times of the selected assignment, and of the other parts if the order is split. */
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
