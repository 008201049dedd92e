import type { RecordOf } from '~/schema';
import { getOccurrences, toDay, toNumber, toTime } from './occurrences';

type UserEvent = RecordOf<'UserEvent'>;
type UserShift = RecordOf<'UserShift'>;
type Assignment = RecordOf<'WorkOrderSchedulingAssignment'>;

/** An entry of the agenda. `start` is when an event or a shift begins on this day, and `end` when the event is over. */
export type CalendarItem =
  | { type: 'on-call'; shift: UserShift; start: number }
  | { type: 'Assignment'; assignmentId: string }
  | { type: 'Event'; event: UserEvent; start: number; end: number }
  | { type: 'EMPTY' };

interface Agenda {
  sections: { title: string; data: CalendarItem[] }[];
  /** The types of the entries that begin on a day, by day. The weeks at the edges also have days of other months. */
  marks: Record<string, Set<CalendarItem['type']>>;
}

const toKey = (day: number) => new Date(day * 86_400_000).toISOString().slice(0, 10);

/**
 * All days of a month with their entries: first the shifts, then the assignments, then the events. An assignment stands
 * on each day that it lasts.
 */
export function getAgenda(
  shown: number,
  { shifts, assignments, events }: { shifts: UserShift[]; assignments: Assignment[]; events: UserEvent[] },
): Agenda {
  const { year, month } = toDay(shown);
  const first = toNumber({ year, month, date: 1 });
  const last = toNumber({ year, month: month + 1, date: 0 });
  const days: CalendarItem[][] = Array.from({ length: last - first + 1 }, () => []);
  const [firstMarked, lastMarked] = [first - 6, last + 6];
  const marks: Agenda['marks'] = {};

  function add(day: number, item: CalendarItem) {
    days[day - first]?.push(item);
  }
  function mark(day: number, type: CalendarItem['type']) {
    const key = toKey(day);
    marks[key] ??= new Set();
    marks[key].add(type);
  }

  for (const shift of shifts) {
    for (const day of getShiftDays(firstMarked, lastMarked, shift)) {
      add(day, { type: 'on-call', shift, start: toTime(day, shift.StartTime) });
      mark(day, 'on-call');
    }
  }
  for (const { WorkOrderSchedulingAssignmentId: assignmentId = '', StartDate, EndDate } of assignments) {
    if (!StartDate) continue;
    const [start, end] = getSpan(StartDate, EndDate);
    // Some back ends send nanoseconds. They are beyond the last date that there is.
    if (Number.isNaN(start)) continue;
    for (let day = Math.max(start, first); day <= Math.min(end, last); day++)
      add(day, { type: 'Assignment', assignmentId });
    mark(start, 'Assignment');
  }
  for (const event of events) {
    const { StartTime = 0, Duration = 0 } = event;
    for (const day of getOccurrences(firstMarked, lastMarked, event)) {
      add(day, {
        type: 'Event',
        event,
        start: toTime(day, StartTime),
        end: toTime(day, StartTime + Duration),
      });
      mark(day, 'Event');
    }
  }
  const sections = days.map((data, place) => ({
    title: toKey(first + place),
    data: data.length ? data : [{ type: 'EMPTY' } as const],
  }));
  return { sections, marks };
}

/** The first and the last day. What ends before its start, or has no end, stands on its first day. */
function getSpan(from: number, until = 0): [start: number, end: number] {
  const start = toNumber(toDay(from));
  return [start, Math.max(start, toNumber(toDay(until)) || 0)];
}

/** A night on call stands on the day on which it begins. Without working days a shift lasts until its end. */
function getShiftDays(first: number, last: number, shift: UserShift): number[] {
  const found = getOccurrences(first, last, shift);
  const { StartDate, EndDate, WorkingDays } = shift;
  if (WorkingDays?.length || !StartDate || !EndDate) return found;
  const days = new Set(found);
  const [start, end] = getSpan(StartDate, EndDate);
  for (let day = Math.max(start, first); day <= Math.min(end, last); day++) days.add(day);
  return [...days].sort((one, other) => one - other);
}
