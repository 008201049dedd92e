import { Pool, type PoolName, type RecordOf, SmartFormStates, TimeConfirmationStatus } from '~/schema';
import { devicePools } from './access';
import { type Caller, Refusal } from './answer';
import type { StoredRecord } from './records';

export type Uploaded = StoredRecord & {
  ChangeControl?: { Deleted?: string; Status?: string; TimeStamp?: number; UserId?: string };
};

/** A record on its way from a device into the back end. */
export interface Change {
  pool: PoolName;
  key: string;
  record: Uploaded;
  /** The version in the back end; undefined for a new record. */
  stored?: Uploaded;
  /** The version that the user saw when changing the record. */
  known?: StoredRecord;
}

const { APPROVED, CANCELED } = TimeConfirmationStatus;

/** Refuses a change that the user may not make. The app shows the reason to the user. */
export function check({ pool, key, record, stored, known }: Change, { user, records, sees, may }: Caller) {
  const refuseUnless = (isFine: boolean, reason: string) => {
    if (!isFine) throw new Refusal(403, reason);
  };
  const isAssignment = pool === Pool.WorkOrderSchedulingAssignment;
  const isWriter = (held?: Uploaded) => held?.ChangeControl?.UserId === user;

  refuseUnless(devicePools.includes(pool), 'Only the office can change this.');
  refuseUnless(!record.ChangeControl?.UserId || isWriter(record), 'Somebody else has recorded this.');

  if (stored) {
    // If the user added a task before the assignment went to somebody else, the task still counts.
    const isMeant = isWriter(stored) || sees(pool, key) || (isAssignment && !!known);
    refuseUnless(isMeant, 'This was given to somebody else.');
    // The technician may have changed it before the device heard of that.
    const isClosed = [APPROVED, CANCELED].some(status => status === stored.ChangeControl?.Status);
    refuseUnless(pool !== Pool.TimeConfirmation || !isClosed, 'The office has already closed this time.');
  } else if (isAssignment || pool === Pool.WorkOrder) {
    refuseUnless(may('CREATE_WORKORDER'), 'You may not create orders.');
    const order = records.get(Pool.WorkOrder, String(record.OrderId));
    const isMeant = !order || isWriter(order as Uploaded) || sees(Pool.WorkOrder, String(record.OrderId));
    refuseUnless(isMeant, 'This order was given to somebody else.');
  }
  if (pool === Pool.Status) {
    // The first status of an assignment also changes the assignment, so the user must see that, or have just made it:
    // what a user sees is worked out before the records of the same upload are stored.
    const assignment = records.get(Pool.WorkOrderSchedulingAssignment, key);
    const isMeant =
      stored || !assignment || isWriter(assignment) || sees(Pool.WorkOrderSchedulingAssignment, key);
    refuseUnless(Boolean(isMeant), 'This was given to somebody else.');
    refuseUnless(record.MobileStatus !== 'REJECTED' || may('REJECT_WORKORDER'), 'You may not reject orders.');
  }
}

/** Records that the office edits, too. */
const shared: readonly PoolName[] = [Pool.WorkOrder, Pool.Ticket, Pool.WorkOrderSchedulingAssignment];

/** Forms, which several people or devices can fill in at the same time. */
const forms: readonly PoolName[] = [Pool.CheckListData, Pool.SmartFormData, Pool.AssetUpdate];

/** Whether only that is taken from an upload which the user has changed. Other records are replaced as a whole. */
export const isJoined = (pool: PoolName) => shared.includes(pool) || forms.includes(pool);

/** The record as the back end stores it. */
export function accept({ pool, record, stored, known = {} }: Change, user: string): StoredRecord {
  const stamp = { ...record.ChangeControl, Source: 'BAC', UserId: user };
  // A colleague may correct a comment, but doesn't become its author.
  if (stored && pool === Pool.Comment) stamp.UserId = stored.ChangeControl?.UserId || user;
  if (!stored || !isJoined(pool)) return { ...record, ChangeControl: stamp };

  const changed = Object.entries(record)
    .filter(([field, value]) => !isSame(value, known[field]))
    .map(([field, value]) => [
      field,
      forms.includes(pool) ? join(value, stored[field], known[field]) : value,
    ]);
  const joined = { ...stored, ...Object.fromEntries(changed) };
  if (forms.includes(pool)) {
    // A submitted form stays so, also when somebody who hasn't heard of that sends a draft.
    const Status = stored.Status === SmartFormStates.COMPLETED ? stored.Status : joined.Status;
    return { ...joined, Status, ChangeControl: stamp };
  }

  // A record's author can also delete it.
  const { Deleted, UserId } = stored.ChangeControl ?? {};
  const ChangeControl = { ...stamp, UserId, Deleted: UserId === user ? stamp.Deleted : Deleted };
  if (pool !== Pool.WorkOrderSchedulingAssignment) return { ...joined, ChangeControl };
  const added = tasksOf(record).filter(id => !tasksOf(known).includes(id) && !tasksOf(stored).includes(id));
  return { ...stored, TaskIds: [...tasksOf(stored), ...added], ChangeControl };
}

const tasksOf = ({ TaskIds }: StoredRecord) => (TaskIds ?? []) as string[];

export const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other);

/**
 * Takes over those answers of a form that the user has changed. A form holds its answers by the ids of the questions,
 * or as a list in which each names its question. The list of its requests names these instead.
 */
function join(value: unknown, stored: unknown, known: unknown) {
  if (typeof value !== 'object' || !value) return value;
  const [given, joined, seen] = [byQuestion(value), byQuestion(stored), byQuestion(known)];
  for (const id of new Set([...seen.keys(), ...given.keys()])) {
    if (isSame(given.get(id), seen.get(id)) || (!seen.has(id) && isOpen(given.get(id)))) continue;
    if (given.has(id)) joined.set(id, given.get(id));
    else joined.delete(id);
  }
  return Array.isArray(value) ? [...joined.values()] : Object.fromEntries(joined);
}

/** A smart form also lists the questions that nobody has answered yet. */
const isOpen = (answer: unknown) => {
  const { QuestionId, Values, Comment } = answer as NonNullable<RecordOf<'SmartFormData'>['Answers']>[number];
  return Boolean(QuestionId) && !Values?.length && !Comment;
};

const byQuestion = (answers: unknown) =>
  new Map<unknown, unknown>(
    Array.isArray(answers)
      ? answers.map(answer => [answer.TicketId ?? answer.QuestionId ?? answer.Key, answer])
      : Object.entries(answers ?? {}),
  );
