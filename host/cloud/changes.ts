import { Pool, type PoolName } from '~/schema';
import type { Change, ChangePage, ChangesWanted } from '../protocol';
import { accessOf, isPersonal } from './access';
import type { RecordStore, StoredRecord } from './records';

/** The changes of one pool that concern one user. A device's mark says how many of them the device has downloaded. */
interface Feed {
  versions: Version[];
  /** The index in `versions` of each record's latest one. A download skips the earlier ones. */
  latest: Map<string, number>;
  /** The value of `records.changes` up to which `versions` is complete. */
  seen: number;
}

/** A record as it was at that time; null if it was deleted or no longer concerned the user. */
interface Version {
  key: string;
  record: StoredRecord | null;
  time: number;
}

/** Pools with many or large records. On a slow line users, settings and orders mustn't wait for these. */
const large: readonly PoolName[] = [
  Pool.Product,
  Pool.ProductText,
  Pool.ProductStock,
  Pool.MeasuringDefinition,
  Pool.AssetModelData,
  Pool.AssetTexts,
  Pool.Asset,
  Pool.Attachment,
];
const inOrder = [
  // Without this one nobody can open the app.
  Pool.User,
  ...Object.values(Pool).filter(pool => pool !== Pool.User && !large.includes(pool)),
  ...large,
];

/** A page ends with the record that reaches this number of characters. */
const PAGE_SIZE = 500_000;
/** Between two pages of pictures the device asks for new orders. */
const PICTURES_SIZE = 200_000;

/** Finds what changed for a user since a device last asked, and what no longer concerns the user. */
export function createChanges(records: RecordStore, now: () => number) {
  // Marks from an earlier run of the cloud are smaller than this one.
  const firstMark = now() * 1000;
  const feeds = new Map<string, Feed>();

  function feedOf(user: string, pool: PoolName): Feed {
    const name = `${pool} ${user}`;
    const feed = feeds.get(name) ?? { versions: [], latest: new Map(), seen: -1 };
    feeds.set(name, feed);
    return feed;
  }

  /**
   * The index in `versions` up to which the device has downloaded; undefined for a mark from an earlier run of the
   * cloud.
   */
  function indexOf(mark: number, { versions }: Feed) {
    const index = mark - firstMark;
    return index >= 0 && index <= versions.length ? index : undefined;
  }

  return {
    page(user: string, { since, limit, pictures, sent = {} }: ChangesWanted): ChangePage {
      const page: ChangePage = { changes: [], next: {}, restarted: [], more: false };
      let size = 0;
      let concerns: ReturnType<typeof accessOf> | undefined;

      function followed(pool: PoolName): Feed {
        const feed = feedOf(user, pool);
        const changes = records.changes(isPersonal(pool) ? undefined : pool);
        if (feed.seen < changes) {
          concerns ??= accessOf(user, records);
          const sees = concerns;
          follow(feed, records.byKey(pool), (key, record) => sees(pool, key, record), now());
          feed.seen = changes;
        }
        return feed;
      }

      /** Whether the device may still have an order that has left the user. Its pictures must not leave before it. */
      function isBehind() {
        const feed = followed(Pool.WorkOrderSchedulingAssignment);
        return indexOf(since.WorkOrderSchedulingAssignment ?? 0, feed) !== feed.versions.length;
      }

      for (const pool of inOrder) {
        const isPicture = pool === Pool.Attachment;
        if (pictures !== undefined && pictures !== isPicture) continue;
        const largest = isPicture ? PICTURES_SIZE : PAGE_SIZE;
        const feed = followed(pool);
        const keepsPictures = isPicture && pictures && isBehind();
        const keptPictures: string[] = [];

        const mark = since[pool] ?? 0;
        const downloaded = indexOf(mark, feed);
        if (mark && downloaded === undefined) page.restarted.push(pool);
        let index = downloaded ?? 0;
        for (; index < feed.versions.length && page.changes.length < limit && size < largest; index++) {
          const { key, record } = feed.versions[index] as Version;
          if (feed.latest.get(key) !== index) continue;
          if (keepsPictures && !record) {
            keptPictures.push(key);
            continue;
          }
          const change = withoutSent({ pool, key, record }, sent);
          page.changes.push(change);
          size += JSON.stringify(change).length;
        }
        if (firstMark + index !== mark) page.next[pool] = firstMark + index;
        page.more ||= index < feed.versions.length;
        // A later download removes them.
        for (const key of keptPictures) add(feed, key, null, now());
      }
      return page;
    },

    /** Sends a record to the user's devices again with their next download, even if it hasn't changed. */
    repeat(user: string, pool: PoolName, key: string) {
      const feed = feedOf(user, pool);
      feed.latest.set(key, -1);
      feed.seen = -1;
    },

    /** The version of a record that a device with this mark has downloaded. */
    known(user: string, pool: PoolName, key: string, mark = 0): Version | undefined {
      const feed = feedOf(user, pool);
      const downloaded = feed.versions.slice(0, indexOf(mark, feed) ?? 0);
      return downloaded.findLast(version => version.key === key && version.record);
    },
  };
}

/** A picture that the device has sent itself doesn't travel back to it. */
function withoutSent(change: Change, sent: Record<string, number>): Change {
  const { pool, key, record } = change;
  const { TimeStamp } = (record?.ChangeControl ?? {}) as { TimeStamp?: number };
  if (pool !== Pool.Attachment || !TimeStamp || sent[key] !== TimeStamp) return change;
  return { ...change, record: { ...record, Data: undefined }, isSent: true };
}

function add({ versions, latest }: Feed, key: string, record: StoredRecord | null, time: number) {
  latest.set(key, versions.push({ key, record, time }) - 1);
}

/** Adds the pool's latest changes to the feed. */
function follow(
  feed: Feed,
  held: ReadonlyMap<string, StoredRecord>,
  concerns: (key: string, record: StoredRecord) => boolean,
  time: number,
) {
  const { versions, latest } = feed;
  for (const [key, record] of held) {
    if (versions[latest.get(key) ?? -1]?.record !== record && concerns(key, record))
      add(feed, key, record, time);
  }
  for (const [key, index] of latest) {
    const record = held.get(key);
    if (versions[index]?.record !== null && !(record && concerns(key, record))) add(feed, key, null, time);
  }
}
