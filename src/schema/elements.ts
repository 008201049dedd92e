import { entries, fields, type Join, timed, timedAnswer, timedFormAnswer, type Versions } from './join';
import { newValues } from './newValues';
import type { PoolName } from './pools';
import type { SentPool } from './writtenPools';

/** A note about a meter has a time once somebody has corrected it. */
const Metering = fields({ Hints: entries('HintId', versions => timed(versions, {})) });

/**
 * The elements of each kind of record: what people can change without touching each other's work, and how that is told
 * apart. Records of the other kinds are replaced as a whole.
 *
 * `timed` elements can be in several records about the same thing, since everybody writes into a record of their own.
 */
const elements: Readonly<Record<SentPool, Join | undefined>> & { readonly [Pool in PoolName]?: Join } = {
  WorkOrder: fields(),
  WorkOrderSchedulingAssignment: fields({ TaskIds: entries() }),
  WorkOrderUpdate: fields({ UpdatedFields: newValues({ AssetList: entries('AssetListId', timed) }) }),

  Ticket: fields({
    DamageDetails: fields(),
    Items: entries('ItemId'),
    Tasks: entries('TaskId'),
    Actions: entries('ActionId'),
  }),

  CheckListData: fields({ Answers: entries('', timedAnswer), Tickets: entries('TicketId') }),
  SmartFormData: fields({
    Answers: entries('QuestionId', timedFormAnswer),
    Tickets: entries('TicketId'),
  }),

  DeviceReplacement: fields({ Removal: timed, Installation: timed }),
  Asset: fields({ ManufacturerDetails: fields(), Metering }),
  AssetUpdate: fields({ UpdatedFields: newValues({ Metering }) }),

  Attachment: undefined,
  Comment: undefined,
  ComponentExchange: undefined,
  FollowUpTask: undefined,
  MeasuringDocument: undefined,
  Message: undefined,
  NotificationMessage: undefined,
  ObjectRelation: undefined,
  ProductConfirmation: undefined,
  Status: undefined,
  TimeConfirmation: undefined,
  WorkOrderTask: undefined,
};

/** Whether the records of a pool are joined element by element. */
export const hasElements = (pool: PoolName) => Boolean(elements[pool]);

const timeOf = (record?: { ChangeControl?: { TimeStamp?: number } }) => record?.ChangeControl?.TimeStamp;

/**
 * Answers the present record (`held`) with those elements that the user has changed: they differ between the version that
 * the user saw (`seen`) and the one that the user has left (`given`).
 */
export function joinChange<Stored extends object>(pool: PoolName, versions: Versions<Stored>): Stored {
  const { seen, given, held } = versions;
  const times = { seen: timeOf(seen), given: timeOf(given), held: timeOf(held) };
  return (elements[pool]?.(versions, times) ?? given ?? held) as Stored;
}

/**
 * Reads all records about one thing as one, in which the latest version of each element counts. Each `timed` element then
 * has its time: one in an old record of the office has none, and gets that of its record.
 */
export const joinRecords = <Stored extends object>(pool: PoolName, records: Stored[]): Stored | undefined =>
  records
    .toSorted((one, other) => (timeOf(one) ?? 0) - (timeOf(other) ?? 0))
    .reduce<Stored | undefined>((held, given) => joinChange(pool, { given, held }), undefined);
