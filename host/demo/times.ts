/*
 * Produces the recorded working times, all dated relative to today. Regular past days are
 * generated in `before`, special cases are written out in `lately`, and `toTime` turns both into
 * full records. The ids follow the position in the joined list, so they can shift with the weekday
 * on which the code runs.
 */
import { ActivityTypes, type RecordOf, TimeConfirmationStatus, UnitsOfWork } from '~/schema';
import type { Records } from '../cloud';
import { onOrder, orderId } from './jobs';
import { JONAS, LENA, NORTH } from './people';
import { at } from './words';

type Time = RecordOf<'TimeConfirmation'>;

const { WORK, TRAVEL_TO, DRIVEN_TO, PAUSED, OVER_NIGHT } = ActivityTypes;
const { CREATED, RELEASED, APPROVED, REJECTED, CANCELED } = TimeConfirmationStatus;

interface Span {
  /**
   * Days from today; negative values lie in the past.
   */
  day: number;
  /** Without these the entry counts for the whole day. */
  from?: string;
  /**
   * If missing, the entry ends one millisecond after its start.
   */
  to?: string;
  /** Without an order the time was spent on something else. */
  order?: number;
  activity: string;
  user?: string;
  status?: TimeConfirmationStatus;
  /**
   * Overrides the computed fields, except that its `ChangeControl` is merged with the default one.
   */
  more?: Time;
}

/** Lena's times on earlier working days: in the morning she worked on an order, in the afternoon in the workshop. */
const before = Array.from({ length: 11 }, (_, index) => index - 13)
  .filter(day => new Date(at(day)).getDay() % 6)
  .flatMap((day, index): Span[] => {
    // The index counts the days left after weekends are dropped, so the three orders take turns
    // without gaps: the fourth working day gets 4689 again.
    const order = [4689, 4698, 4705][index % 3];
    return [
      { day, order, activity: TRAVEL_TO, from: '06:30', to: '07:00' },
      { day, order, activity: WORK, from: '07:00', to: '12:00' },
      { day, activity: PAUSED, from: '12:00', to: '12:45' },
      { day, activity: 'WORKSHOP', from: '12:45', to: '15:30' },
    ].map(span => ({ ...span, status: APPROVED, more: { CloudStatusControl: { SentToBackend: 'X' } } }));
  });

/**
 * Replaces the computed minutes, which mean nothing for an entry without times.
 */
const wholeDay = (Unit: string, Duration: string): Time => ({ Unit, Duration });

const lately: Span[] = [
  {
    day: -2,
    order: 4689,
    activity: WORK,
    from: '07:00',
    to: '16:30',
    status: REJECTED,
    more: { ChangeControl: { StatusComment: 'Where is your break?' } },
  },
  { day: -2, activity: 'TRAINING', from: '17:00', to: '18:00', status: CANCELED },

  { day: -1, order: 4698, activity: TRAVEL_TO, from: '06:30', to: '07:00', status: RELEASED },
  { day: -1, order: 4698, activity: DRIVEN_TO, status: RELEASED, more: { Duration: '18.5' } },
  { day: -1, order: 4698, activity: WORK, from: '07:00', to: '12:00' },
  // The second entry begins an hour after the first. The third overlaps with it.
  { day: -1, order: 4705, activity: WORK, from: '13:00', to: '13:40' },
  { day: -1, activity: 'WORKSHOP', from: '13:30', to: '15:30' },
  {
    day: -1,
    order: 4698,
    activity: OVER_NIGHT,
    more: { ...wholeDay(UnitsOfWork.BOOLEAN, ''), IsOverNight: true },
  },
  {
    day: -1,
    order: 4698,
    activity: 'TOOL-HOURS',
    more: { ...wholeDay(UnitsOfWork.H, '1.5'), ToolId: 'LEAK-FINDER' },
  },

  { day: 0, order: 4701, activity: WORK, from: '07:00', to: '07:40' },
  { day: 0, order: 4712, activity: WORK, from: '11:00', to: '11:30', user: JONAS },
];

function toTime(
  { day, from, to, order, activity, user = LENA, status = CREATED, more }: Span,
  index: number,
): Time {
  const StartDate = at(day, from);
  // The extra millisecond keeps the end later than the start.
  const EndDate = to ? at(day, to) : StartDate + 1;
  // Work from 07:00 to 12:00 gives a `Duration` of '300'. `ChangeControl` has to follow `...more`:
  // the rejected entry then keeps its user and status beside its `StatusComment`, where a plain
  // spread would leave the comment alone.
  return {
    TimeConfirmationId: `TIME-${index + 1}`,
    UserId: user,
    ActivityType: activity,
    StartDate,
    EndDate,
    Duration: String((EndDate - StartDate) / 60_000),
    Unit: UnitsOfWork.MIN,
    ToolId: '',
    IsNonWorkOrderTime: !order,
    ...(order ? { ...onOrder(order), OrderId: orderId(order) } : { OrganizationId: NORTH }),
    ...more,
    ChangeControl: { UserId: user, Status: status, ...more?.ChangeControl },
  };
}

/** Recorded times of two weeks, in all stages of approval. */
export const times: Records = { TimeConfirmation: [...before, ...lately].map(toTime) };
