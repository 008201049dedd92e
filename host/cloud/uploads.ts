import { Pool, type PoolName } from '~/schema';
import { devicePools } from './access';
import { type Answer, Refusal } from './answer';
import type { createChanges } from './changes';
import type { RecordStore, StoredRecord } from './records';

interface UploadEntry {
  key: string;
  poolname: PoolName;
  /** The whole record as JSON. */
  data: string;
}

/**
 * Takes over what devices wrote. The next download brings each record back as the back end's own. A refused entry
 * doesn't keep back the others of its call.
 */
export function createUploads(
  records: RecordStore,
  changes: ReturnType<typeof createChanges>,
  isRefused: (key: string) => boolean,
): Answer<UploadEntry[]> {
  /** What each device sent last under a key: the same once more must not undo what others wrote since. */
  const received = new Map<string, string>();

  function take({ key, poolname, data }: UploadEntry, user: string) {
    // An edited order or ticket comes as a copy under a key of its own; the copy ends here.
    const isCopy = key.startsWith('_') && (poolname === Pool.WorkOrder || poolname === Pool.Ticket);
    const ownKey = isCopy ? key.slice(1) : key;
    const sender = `${user} ${poolname} ${key}`;
    if (received.get(sender) !== data) {
      const record = JSON.parse(data) as StoredRecord & { ChangeControl?: object };
      const stored = isCopy ? records.get(poolname, ownKey) : undefined;
      const ChangeControl = { ...record.ChangeControl, Source: 'BAC' };
      records.put(poolname, { ...stored, ...record, ChangeControl }, ownKey);
      received.set(sender, data);
    }
    changes.repeat(user, poolname, ownKey);
    if (isCopy) changes.repeat(user, poolname, key);
  }

  return (entries, { user }) => {
    const refused: Pick<UploadEntry, 'poolname' | 'key'>[] = [];
    for (const entry of entries) {
      const { poolname, key } = entry;
      if (devicePools.includes(poolname) && !isRefused(key)) take(entry, user);
      else refused.push({ poolname, key });
    }
    if (refused.length)
      throw new Refusal(422, `Refused: ${refused.map(({ key }) => key).join(', ')}`, { refused });
  };
}
