import { Pool, type PoolName } from '~/schema';
import type { ChangeMarks, ChangePage } from '../protocol';
import { accessOf, isPersonal } from './access';
import type { RecordStore, StoredRecord } from './records';

/** The changes of one pool that concern one user. A device's mark says how many of them the device has downloaded. */
interface Feed {
  told: Telling[];
  /** The index in `told` of each key's latest entry. A download skips the earlier ones. */
  places: Map<string, number>;
  /** The value of `records.changes` up to which `told` is complete. */
  seen: number;
}

/** A record as it was at that time; null if it was deleted or no longer concerned the user. */
interface Telling {
  key: string;
  record: StoredRecord | null;
  time: number;
}

/** Finds what changed for a user since a device last asked, and what no longer concerns the user. */
export function createChanges(records: RecordStore, now: () => number) {
  // Marks from an earlier run of the cloud are smaller than this one.
  const firstMark = now() * 1000;
  const feeds = new Map<string, Feed>();

  function feedOf(user: string, pool: PoolName): Feed {
    const name = `${pool} ${user}`;
    const feed = feeds.get(name) ?? { told: [], places: new Map(), seen: -1 };
    feeds.set(name, feed);
    return feed;
  }

  /**
   * The index in `told` up to which the device has downloaded; undefined for a mark from an earlier run of the cloud.
   */
  function placeOf(mark: number, { told }: Feed) {
    const place = mark - firstMark;
    return place >= 0 && place <= told.length ? place : undefined;
  }

  return {
    page(user: string, since: ChangeMarks, limit: number): ChangePage {
      const page: ChangePage = { changes: [], next: {}, restarted: [], more: false };
      let concerns: ReturnType<typeof accessOf> | undefined;

      for (const pool of Object.values(Pool)) {
        const feed = feedOf(user, pool);
        const changes = records.changes(isPersonal(pool) ? undefined : pool);
        if (feed.seen < changes) {
          concerns ??= accessOf(user, records);
          const sees = concerns;
          follow(feed, records.byKey(pool), (key, record) => sees(pool, key, record), now());
          feed.seen = changes;
        }

        const mark = since[pool] ?? 0;
        const heard = placeOf(mark, feed);
        if (mark && heard === undefined) page.restarted.push(pool);
        let place = heard ?? 0;
        for (; place < feed.told.length && page.changes.length < limit; place++) {
          const { key, record } = feed.told[place] as Telling;
          if (feed.places.get(key) === place) page.changes.push({ pool, key, record });
        }
        if (firstMark + place !== mark) page.next[pool] = firstMark + place;
        page.more ||= place < feed.told.length;
      }
      return page;
    },

    /** Sends a record to the user's devices again with their next download, even if it hasn't changed. */
    repeat(user: string, pool: PoolName, key: string) {
      const feed = feedOf(user, pool);
      feed.places.set(key, -1);
      feed.seen = -1;
    },

    /**
     * The version of a record that the device held when the user changed it there. A version that was downloaded after
     * the change is used only if there is no earlier one: then the clocks differ.
     */
    known(user: string, pool: PoolName, key: string, mark = 0, changed = 0): Telling | undefined {
      const feed = feedOf(user, pool);
      const heard = feed.told
        .slice(0, placeOf(mark, feed) ?? 0)
        .filter(told => told.key === key && told.record);
      return heard.findLast(({ time }) => time < changed) ?? heard.at(-1);
    },
  };
}

/** Adds the pool's latest changes to the feed. */
function follow(
  { told, places }: Feed,
  held: ReadonlyMap<string, StoredRecord>,
  concerns: (key: string, record: StoredRecord) => boolean,
  time: number,
) {
  const tell = (key: string, record: StoredRecord | null) =>
    places.set(key, told.push({ key, record, time }) - 1);

  for (const [key, record] of held) {
    if (told[places.get(key) ?? -1]?.record !== record && concerns(key, record)) tell(key, record);
  }
  for (const [key, place] of places) {
    const record = held.get(key);
    if (told[place]?.record !== null && !(record && concerns(key, record))) tell(key, null);
  }
}
