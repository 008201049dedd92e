import { hasElements, Pool, type PoolName, schema } from '~/schema';
import { seenPool } from '../protocol';
import { type Answer, type Caller, Refusal } from './answer';
import { applyAssetUpdate } from './assetUpdates';
import type { createChanges } from './changes';
import { closeSplitOrder } from './orders';
import type { RecordStore } from './records';
import { accept, type Change, check, isLateWork, type Uploaded } from './rules';

interface UploadEntry {
  key: string;
  poolname: PoolName;
  /** The whole record as JSON. */
  data: string;
  /** The device's mark of the `seenPool` when the user began to change the record. */
  since?: number;
}

/**
 * Stores what devices have recorded. The next download brings each record back as the back end's own. A refused entry
 * doesn't stop the others of its call: the answer names it and gives a reason for the user.
 */
export function createUploads(
  records: RecordStore,
  changes: ReturnType<typeof createChanges>,
  isRefused: (key: string) => boolean,
  now: () => number,
): Answer<UploadEntry[]> {
  /** The last version that each device sent of each record, and when. */
  const received = new Map<string, { data: string; record: Uploaded; time: number }>();

  function take({ key, poolname: pool, data, since }: UploadEntry, caller: Caller) {
    // An edited order or ticket comes as a copy under a key of its own. Its changes go into the original, and the copy
    // is not stored.
    const isCopy = key.startsWith('_') && (pool === Pool.WorkOrder || pool === Pool.Ticket);
    const ownKey = isCopy ? key.slice(1) : key;
    const record: Uploaded = JSON.parse(data);

    const sender = `${caller.user} ${caller.device} ${pool} ${ownKey}`;
    const last = received.get(sender);
    const stored: Uploaded | undefined = records.byKey(pool).get(ownKey);
    const seenKey = pool === Pool.AssetUpdate ? String(record.AssetId) : ownKey;
    const seen = changes.known(caller.user, seenPool(pool), seenKey, since);
    const isLastNewer = last && last.time > (seen?.time ?? 0);
    const isOwnVersion = seenPool(pool) === pool;
    const known: Uploaded | undefined =
      (isLastNewer ? last.record : isOwnVersion && seen?.record) || undefined;
    const change: Change = { pool, key: ownKey, record, stored, known, isEdited: isCopy || Boolean(known) };
    // A repeated upload, or an older one that was delayed, must not undo newer changes.
    const isRepeated = last?.data === data || isOlder(record, last?.record);
    // Whoever deletes a record means the version on the screen, and not what somebody else makes of it without being seen.
    // A picture that came with a ticket from a history is in no download, but was on the screen, too.
    const isRemoval = isRemoved(pool, record) && (known || caller.sees(pool, ownKey));
    // Nor must an older change from another device, if it would replace the whole record.
    const isOutdated =
      !hasElements(pool) &&
      // The user has to hear that the office has changed a time.
      (stored?.ChangeControl?.UserId === caller.user ||
        isLateWork(change, caller) ||
        (pool !== Pool.TimeConfirmation && caller.sees(pool, ownKey))) &&
      isOlder(isRemoval ? known : record, stored) &&
      !isRemoved(pool, stored) &&
      !isEnd(pool, record);
    const isGivenUp = isCopy && record.ChangeControl?.Deleted;
    if (!isRepeated && !isOutdated && !isGivenUp && !isTooLate(pool, record)) {
      check(change, caller);
      // Whatever id the record names, it can't pass for another one.
      records.put(pool, { ...accept(change, caller.user), [schema[pool].key]: ownKey }, ownKey);
      if (pool === Pool.AssetUpdate)
        applyAssetUpdate(records, ownKey, record, { update: known, asset: seen?.record });
      if (pool === Pool.Status) closeSplitOrder(records, ownKey);
      received.set(sender, { data, record, time: now() });
    }
    changes.repeat(caller.user, pool, ownKey);
    if (isCopy) changes.repeat(caller.user, pool, key);
  }

  /** A device that hasn't heard of the end of an order can't open it again. */
  function isTooLate(pool: PoolName, record: Uploaded) {
    const present = records.get(Pool.Status, String(record.WorkOrderSchedulingAssignmentId));
    return pool === Pool.Status && present?.MobileStatus === 'FINISHED' && !isEnd(pool, record);
  }

  return (entries, caller) => {
    const refused: (Pick<UploadEntry, 'poolname' | 'key'> & { message: string; isOver: boolean })[] = [];
    for (const entry of entries) {
      const { poolname, key } = entry;
      try {
        if (isRefused(key)) throw new Refusal(422, 'The office refuses this.');
        const { ObjectId }: Uploaded = poolname === Pool.Message ? JSON.parse(entry.data) : {};
        const report = refused.find(other => other.poolname === Pool.Attachment && other.key === ObjectId);
        // The customer would get the e-mail without it.
        if (report) throw new Refusal(422, report.message);
        take(entry, caller);
      } catch (failure) {
        const { message, data } = failure as Refusal;
        const { isOver = false } = (data ?? {}) as { isOver?: boolean };
        refused.push({ poolname, key, message, isOver });
        // Once the device has given its change up, it gets the office's version.
        changes.repeat(caller.user, poolname, key);
      }
    }
    if (refused.length) throw new Refusal(422, refused.map(({ message }) => message).join(' '), { refused });
  };
}

const timeOf = (record?: Uploaded) => record?.ChangeControl?.TimeStamp ?? 0;
const isOlder = (record?: Uploaded, other?: Uploaded) => timeOf(record) < timeOf(other);

/** Whether a record was deleted as a whole. About times the user has to hear what the office has changed. */
const isRemoved = (pool: PoolName, record?: Uploaded) =>
  Boolean(record?.ChangeControl?.Deleted) && !hasElements(pool) && pool !== Pool.TimeConfirmation;

/** Whether the record ends an order. That counts even if another device has paused the order later. */
const isEnd = (pool: PoolName, { MobileStatus }: Uploaded) =>
  pool === Pool.Status && MobileStatus === 'FINISHED';
