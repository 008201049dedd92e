import { Api, changeOf, editRecord, save, stampAfter } from '~/core/api';
import { dateTime } from '~/core/dateTime';
import { mapValues } from '~/core/helpers/lists';
import { isEntryDisabled } from '~/core/helpers/records';
import { getActivityUnit } from '~/core/helpers/times';
import { logFailure } from '~/core/log';
import { orReport } from '~/core/report';
import { store } from '~/core/store';
import { serializeExtensionFields } from '~/models/assets/extensionFieldValues';
import { toBookedTimer } from '~/models/orders/inWork/time';
import { UtilsManager } from '~/platform';
import { type RecordOf, TimeConfirmationStatus, UnitsOfWork } from '~/schema';
import { changePiece, type TimeEntry, toPieces } from '../rules/entry';

type Time = RecordOf<'TimeConfirmation'>;

/** An entry, and the people or the tool whose time it is. */
export interface Booking extends TimeEntry {
  /** The current user, if nobody is named. */
  Users?: RecordOf<'User'>[];
  /** If there is a tool, the time is the tool's, and the current user is the one who has booked it. */
  Tools?: RecordOf<'Tool'>[];
}

const { CREATED, RELEASED, APPROVED, CANCELED } = TimeConfirmationStatus;
const closed: (string | undefined)[] = [RELEASED, APPROVED, CANCELED];

/** Whether a booking is still to be released. */
export const isCreated = ({ ChangeControl }: Time) =>
  ChangeControl?.Status === CREATED && !ChangeControl.Deleted;

/** Whether a booking can only be looked at: it was released, or the back end has taken it over. */
export const isTimeLocked = (time: Time) =>
  closed.includes(time.ChangeControl?.Status) || isEntryDisabled(time, 'TimeConfirmation');

/**
 * Stores an entry, for an order or without one. It changes the booking with the given id, or creates new ones for the
 * assignment. Answers their ids.
 */
export async function writeTimes(
  booking: Booking,
  assignment?: RecordOf<'WorkOrderSchedulingAssignment'>,
): Promise<string[]> {
  const { TimeConfirmationId: id } = booking;
  const ids = await orReport(id ? change(id, booking) : add(booking, assignment));
  await reloadTimes();
  return ids;
}

/** Deletes a booking, unless it was locked meanwhile. */
export async function deleteTime(id: string): Promise<void> {
  await orReport(removeUnlocked(id));
  await reloadTimes();
}

async function removeUnlocked(id: string) {
  const held = await Api.getOrThrow('TimeConfirmation', id);
  return !(held && isTimeLocked(held)) && Api.delete('TimeConfirmation', id);
}

/** Releases the times that aren't released yet. Changes that were made since they were loaded are kept. */
export async function releaseTimes(times: Time[]): Promise<void> {
  const release = (time: Time) => {
    const { TimeConfirmationId: id = '' } = time;
    return changeOf(
      'TimeConfirmation',
      id,
      held => (isCreated(held) ? { ChangeControl: stampAfter(held, id, false, RELEASED) } : held),
      time,
    );
  };
  await orReport(save(times.filter(isCreated).map(release)));
  await reloadTimes();
}

/** Loads the times again that the order and "My times" show. */
async function reloadTimes() {
  const { timeConfirmations, times } = store.dispatch;
  await Promise.all([timeConfirmations.getTimeConfirmations(), times.getTimeRange()]);
}

/** Changes a booking. Its person, tool, order and assignment can't be changed. */
async function change(id: string, entry: TimeEntry): Promise<string[]> {
  await editRecord(
    'TimeConfirmation',
    id,
    held => {
      if (!held.TimeConfirmationId || held.ChangeControl?.Deleted || isTimeLocked(held))
        throw new Error('The booking can no longer be changed.');
      const changes = toChanges(entry, held);
      const piece = changePiece(entry, getActivityUnit(entry.ActivityType, changes.Unit), held);
      const isMoved = piece?.StartDate !== held.StartDate || piece?.EndDate !== held.EndDate;
      return {
        ...changes,
        ...piece,
        TimeZone: (!isMoved && held.TimeZone) || changes.TimeZone,
        // Otherwise an emptied field would keep its old value.
        ...mapValues(entry.extensions ?? {}, () => null),
        ...serializeExtensionFields(entry.extensions),
        ChangeControl: stampAfter(held, id, false, CREATED),
      };
    },
    {},
  );
  return [id];
}

async function add(
  booking: Booking,
  assignment: RecordOf<'WorkOrderSchedulingAssignment'> = {},
): Promise<string[]> {
  const { user: self } = store.getState().app;
  const { Users = [self], Tools = [], capturedUntil } = booking;
  const { OrderId = '', OrganizationId, WorkOrderSchedulingAssignmentId = '' } = assignment;
  const fields = toChanges(booking);
  const owners = Tools.length
    ? Tools.map(({ ToolId = null }) => ({ ToolId, user: self }))
    : Users.map(user => ({ ToolId: null, user }));
  const times = owners.flatMap(({ ToolId, user }) =>
    toPieces(booking, getActivityUnit(booking.ActivityType, fields.Unit)).map(piece => ({
      ...fields,
      ...piece,
      ...serializeExtensionFields(booking.extensions),
      ToolId,
      UserId: user.Email ?? '',
      OrderId,
      ObjectId: OrderId,
      ObjectType: OrderId && 'WorkOrder',
      OrganizationId: OrganizationId ?? user.MainOrganizationId,
      WorkOrderSchedulingAssignmentId,
      IsNonWorkOrderTime: !OrderId,
    })),
  );
  const ids = await Promise.all(times.map(() => UtilsManager.generateUUID()));
  const changes = times.map((time, index) => {
    const id = ids[index] ?? '';
    const ChangeControl = Api.getChangeControlData(id, false, CREATED);
    return changeOf('TimeConfirmation', id, { ...time, TimeConfirmationId: id, ChangeControl });
  });
  await save([...changes, ...(capturedUntil ? await toBookedTimer(capturedUntil) : [])]);
  // Of a timer that has ended elsewhere, more time may be left. The booking is stored, whatever comes of that.
  if (capturedUntil && store.getState().time.endedAt)
    await store.dispatch.time
      .syncTime()
      .catch(failure => logFailure('Cannot offer the rest of the time: ', failure));
  return ids;
}

/** The fields of the record that come from the form, except for its time and the customer's own fields. */
function toChanges({ ActivityType, IsOverNight = false, TaskId = '', Text = '' }: TimeEntry, held?: Time) {
  const now = dateTime();
  return {
    ActivityType,
    IsOverNight,
    TaskId,
    Text,
    Unit: findUnit(ActivityType, held),
    TimeZone: { Offset: now.getTZOffset(), Zone: now.getTimeZone() },
  };
}

/** The unit to store: that of the activity or, if the activity has left the device, that of its booking. */
const findUnit = (ActivityType: string, held?: Time): string =>
  (store.getState().activityTypes[ActivityType] ?? held)?.Unit || UnitsOfWork.MIN;
