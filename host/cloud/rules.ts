import {
  hasElements,
  joinChange,
  Pool,
  type PoolName,
  SmartFormStates,
  sentPools,
  TimeConfirmationStatus,
} from '~/schema';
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
  /** Whether the device had the record before. */
  isEdited: boolean;
}

const { APPROVED, CANCELED } = TimeConfirmationStatus;

/**
 * Refuses a change that the user may not make. The app shows the reason to the user. If the change is over, it could never be
 * accepted later, and the app gives it up.
 */
export function check(change: Change, caller: Caller) {
  const { pool, key, record, stored, known, isEdited } = change;
  const { user, records, sees, may } = caller;
  const refuseUnless = (isFine: boolean, reason: string, isOver = false) => {
    if (!isFine) throw new Refusal(403, reason, { isOver });
  };
  const isAssignment = pool === Pool.WorkOrderSchedulingAssignment;
  const isWriter = (held?: Uploaded) => held?.ChangeControl?.UserId === user;

  refuseUnless(sentPools.includes(pool), 'Only the office can change this.');
  refuseUnless(!record.ChangeControl?.UserId || isWriter(record), 'Somebody else has recorded this.');

  // Otherwise the edit would create it anew.
  const isDeleted = stored ? stored.ChangeControl?.Deleted && !record.ChangeControl?.Deleted : isEdited;
  refuseUnless(!isDeleted || !shared.includes(pool), 'This has been deleted.', true);
  if (stored) {
    // If the user added a task before the assignment went to somebody else, the task still counts.
    const isMeant =
      isWriter(stored) || sees(pool, key) || (isAssignment && !!known) || isLateWork(change, caller);
    refuseUnless(isMeant, 'This was given to somebody else.', true);
    // The technician may have changed it before the device heard of that.
    const isClosed = [APPROVED, CANCELED].some(status => status === stored.ChangeControl?.Status);
    refuseUnless(
      pool !== Pool.TimeConfirmation || !isClosed,
      'The office has already closed this time.',
      true,
    );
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
    refuseUnless(Boolean(isMeant), 'This was given to somebody else.', true);
    refuseUnless(
      record.MobileStatus !== 'REJECTED' || may('REJECT_WORKORDER'),
      'You may not reject orders.',
      true,
    );
  }
}

/**
 * Whether the user has recorded this on an order that may have gone to somebody else since. Everybody on an order writes into the
 * same records of its smart forms, their pictures and its assets. So a colleague can have begun such a record before the user's
 * device is online again. Only the stored version tells which order it belongs to, since the user's could name any.
 */
export function isLateWork({ pool, record, stored }: Change, { user, records }: Caller) {
  const isCommon =
    pool === Pool.SmartFormData ||
    pool === Pool.AssetUpdate ||
    (pool === Pool.Attachment && stored?.ObjectType === Pool.SmartFormData);
  if (!stored || !isCommon || record.ChangeControl?.Deleted) return false;
  const assignment = records.get(
    Pool.WorkOrderSchedulingAssignment,
    String(stored.WorkOrderSchedulingAssignmentId),
  );
  return records.hadOrder(user, stored.OrderId || assignment?.OrderId);
}

/** Records that the office edits, too. */
const shared: readonly PoolName[] = [Pool.WorkOrder, Pool.Ticket, Pool.WorkOrderSchedulingAssignment];

/** The record as the back end stores it. */
export function accept({ pool, record, stored, known }: Change, user: string): StoredRecord {
  const stamp = { ...record.ChangeControl, Source: 'BAC', UserId: user };
  // A colleague may correct a comment, but doesn't become its author.
  if (stored && pool === Pool.Comment) stamp.UserId = stored.ChangeControl?.UserId || user;
  if (!stored || !hasElements(pool)) return { ...record, ChangeControl: stamp };

  const [seen, given, held] = [known, record, stored].map(withoutDeleted);
  const joined = joinChange<StoredRecord>(pool, { seen, given, held });
  if (shared.includes(pool)) {
    // A record's author can also delete it.
    const { Deleted, UserId } = stored.ChangeControl ?? {};
    const ChangeControl = { ...stamp, UserId, Deleted: UserId === user ? stamp.Deleted : Deleted };
    // Technicians can add tasks to an assignment. All else about it is up to the office.
    const isAssignment = pool === Pool.WorkOrderSchedulingAssignment;
    return { ...(isAssignment ? { ...stored, TaskIds: joined.TaskIds } : joined), ChangeControl };
  }
  // A submitted form stays so, also when somebody who hasn't heard of that sends a draft.
  const isSubmitted = stored.Status === SmartFormStates.COMPLETED;
  const Deleted = Object.keys(joined.Answers ?? {}).length ? '' : stamp.Deleted;
  return { ...joined, ...(isSubmitted && { Status: stored.Status }), ChangeControl: { ...stamp, Deleted } };
}

/** A device deletes a checklist's record with its last answer. Somebody else may have added others. */
const withoutDeleted = (version?: Uploaded) =>
  version?.ChangeControl?.Deleted && version.Answers ? { ...version, Answers: {} } : version;

export const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other);
