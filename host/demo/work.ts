/*
 * Holds what has been recorded around the orders: used parts, follow-up tasks, measurements,
 * messages, events and shifts. Entries for an order spread `onOrder` first and then add their own
 * fields, so their own values win. Dates are relative to today through `at`, while `StartTime` and
 * `Duration` are written as minutes: `7 * 60 + 30` is 450, or half past seven. A shift may run
 * past midnight, as the one that starts at 1200 and lasts 600 minutes does.
 */
import { LinkTypes } from '~/schema';
import type { Records } from '../cloud';
import { onOrder, orderId } from './jobs';
import { AYLIN, JONAS, LENA, MARTA, NORTH, OFFICE } from './people';
import { at } from './words';

/**
 * The sign of `day` decides the state of a message. The one from two days ago becomes `CONFIRMED`,
 * sent at 16:10 and confirmed at 17:00 of the same day; those of today stay `PENDING` with no
 * confirmation time. Give past messages a time before 17:00, or they would be confirmed before
 * they were sent. The ids follow the position, so put new messages at the end to keep the existing
 * ones.
 */
const messages: [by: string, to: string, day: number, time: string, message: string][] = [
  [OFFICE, LENA, 0, '06:45', 'The ring road is closed today. Take the bridge to reach the town hall.'],
  [MARTA, LENA, -2, '16:10', 'Thanks for staying late at the waterworks!'],
  [MARTA, AYLIN, 0, '07:30', 'The clinic asks for a call before you start.'],
];

/** What the technicians have recorded so far, and their messages, events and shifts. */
export const work: Records = {
  ProductConfirmation: [
    {
      ...onOrder(4698),
      OrderId: orderId(4698),
      ProductConfirmationId: 'USED-1',
      ProductId: 'GASKET-SET',
      Quantity: '1',
      Unit: 'pc',
      Type: '',
      StorageLocation: 'VAN-7',
      Status: 'PENDING',
    },
  ],
  FollowUpTask: [
    {
      ...onOrder(4698),
      FollowUpTaskId: 'LATER-1',
      Code: 'ORDER-PART',
      Text: 'Two bearings 6204 are missing in the main store.',
      ChangeControl: { UserId: LENA, TimeStamp: at(-1, '11:50') },
    },
  ],
  MeasuringDocument: [
    {
      ...onOrder(4698),
      MeasuringDocumentId: 'SHAFT-PLAY',
      MeasuringDefinitionId: 'WW-PUMP-1-PLAY',
      CapturedValue: '0.1',
      CloudStatusControl: { SentToBackend: 'X' },
      ChangeControl: { UserId: LENA, TimeStamp: at(-1, '11:30') },
    },
  ],
  Link: [{ LinkId: 'PUMP-PARTS', Title: 'Spare parts of the pump', Url: 'https://norrflow.example/cp32' }],
  ObjectRelation: [
    {
      ObjectRelationId: 'LINK-4711',
      LinkType: LinkTypes.LINK,
      FromObjectId: orderId(4711),
      FromObjectType: 'WorkOrder',
      ToObjectId: 'PUMP-PARTS',
      ToObjectType: 'Link',
    },
  ],
  NotificationMessage: messages.map(([SentBy, SentTo, day, time, Message], index) => ({
    NotificationMessageId: `MESSAGE-${index + 1}`,
    Message,
    SentBy,
    SentTo,
    SentOn: at(day, time),
    Status: day < 0 ? 'CONFIRMED' : 'PENDING',
    IsConfirmed: day < 0,
    ConfirmedOn: day < 0 ? at(day, '17:00') : undefined,
  })),
  UserEvent: [LENA, JONAS, MARTA].map(UserId => ({
    UserEventId: `TEAM-MEETING~${UserId}`,
    UserId,
    UserEventTypeId: 'MEETING',
    Comment: 'Team meeting',
    StartDate: at(-60),
    RecurrenceEndDate: at(300),
    StartTime: 7 * 60 + 30,
    Duration: 60,
    WorkingDays: [0],
    RepeatEvery: 2,
  })),
  UserShift: [
    // It began last month, and comes back every other weekend.
    {
      UserShiftId: 'ON-CALL-0',
      UserId: LENA,
      OrganizationId: NORTH,
      ShiftTypeId: 'on-call',
      StartDate: at(-40),
      EndDate: at(120),
      StartTime: 20 * 60,
      Duration: 10 * 60,
      WorkingDays: [4, 5],
      RepeatEvery: 2,
    },
    {
      UserShiftId: 'ON-CALL-1',
      UserId: LENA,
      OrganizationId: NORTH,
      ShiftTypeId: 'on-call',
      StartDate: at(1),
      EndDate: at(3),
      RecurrenceEndDate: at(3),
      StartTime: 18 * 60,
      Duration: 12 * 60,
      WorkingDays: [0, 1, 2, 3, 4, 5, 6],
    },
  ],
};
