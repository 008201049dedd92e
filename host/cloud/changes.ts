import { Pool, type PoolName } from '~/schema';
import type { ChangeMarks, ChangePage } from '../protocol';
import { accessOf, isPersonal } from './access';
import type { RecordStore, StoredRecord } from './records';

/** What one user has been told of a pool: the keys in the order of their changes, each valid at its last place. */
interface Feed {
  keys: string[];
  told: Map<string, { record: StoredRecord | null; place: number }>;
  /** Up to which change of the records it is complete. */
  seen: number;
}

/** Finds what changed for a user since a device last asked, and what no longer concerns the user. */
export function createChanges(records: RecordStore, now: () => number) {
  // Marks given by an earlier cloud lie below this one's first.
  const firstMark = now() * 1000;
  const feeds = new Map<string, Feed>();

  function feedOf(user: string, pool: PoolName): Feed {
    const name = `${pool} ${user}`;
    const feed = feeds.get(name) ?? { keys: [], told: new Map(), seen: -1 };
    feeds.set(name, feed);
    return feed;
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
          follow(feed, pool, records.byKey(pool), concerns);
          feed.seen = changes;
        }

        const mark = since[pool] ?? 0;
        const isKnown = mark >= firstMark && mark <= firstMark + feed.keys.length;
        if (mark && !isKnown) page.restarted.push(pool);
        let place = isKnown ? mark - firstMark : 0;
        for (; place < feed.keys.length && page.changes.length < limit; place++) {
          const key = feed.keys[place] as string;
          const told = feed.told.get(key);
          if (told?.place === place) page.changes.push({ pool, key, record: told.record });
        }
        if (firstMark + place !== mark) page.next[pool] = firstMark + place;
        page.more ||= place < feed.keys.length;
      }
      return page;
    },

    /** Has the user's devices told once more how a record stands, be it unchanged. */
    repeat(user: string, pool: PoolName, key: string) {
      const feed = feedOf(user, pool);
      feed.told.set(key, { record: {}, place: -1 });
      feed.seen = -1;
    },
  };
}

/** Adds what is new in the pool for the feed's user. */
function follow(
  feed: Feed,
  pool: PoolName,
  held: ReadonlyMap<string, StoredRecord>,
  concerns: ReturnType<typeof accessOf>,
) {
  const tell = (key: string, record: StoredRecord | null) =>
    feed.told.set(key, { record, place: feed.keys.push(key) - 1 });

  for (const [key, record] of held) {
    if (feed.told.get(key)?.record !== record && concerns(pool, key, record)) tell(key, record);
  }
  for (const [key, told] of feed.told) {
    const record = held.get(key);
    if (told.record && !(record && concerns(pool, key, record))) tell(key, null);
  }
}
