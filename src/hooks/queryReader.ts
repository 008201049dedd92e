import { Api, type ApiQuery, watchWrites } from '~/core/api';
import { latestOnly } from '~/core/async';
import { getErrorDescriptionByJson } from '~/core/helpers/errors';
import { logFailure } from '~/core/log';
import { store } from '~/core/store';
import type { PoolName } from '~/schema';

export interface Description<Arguments, Row, Answer> {
  /** The pool to read and the query for it. Whatever comes from outside is one of the `selectionArgs`. */
  query: (given: Arguments) => Promise<ApiQuery & { businessObject: PoolName }>;
  /** Makes the rows of the pool's answer; without it they are its records. */
  transformResponse?: (answer: Map<string, Answer>) => Row[];
}

export interface Settings {
  /** Reads nothing for as long as it is set. */
  skip?: boolean;
  /** Reads one page at a time; `nextPage` brings more. */
  usePagination?: boolean;
  /** How many records make a page. */
  pageSize?: number;
}

export interface Shown<Row> {
  /** Names the arguments that it belongs to. */
  key: string;
  data: Row[];
  isFetching: boolean;
  /** Why the last read failed. */
  error: string;
}

/** What was read for one set of arguments. */
interface Loaded<Row> {
  rows: Row[];
  /** How many records were asked for, and how many there are in all. */
  size: number;
  total: number;
  /** Which change of the records came last before they were read. */
  change: number;
}

/** Milliseconds that a request waits for a newer one: nobody needs the rows for half a word. */
const PAUSE = 500;

/** Reads for one screen that a query hook serves, and has what is there shown. */
export function createReader<Arguments, Row, Answer>(
  { query, transformResponse }: Description<Arguments, Row, Answer>,
  show: (shown: Shown<Row>) => void,
) {
  type Asked = Required<Settings> & { key: string; given: Arguments };

  const begin = latestOnly();
  const cache = new Map<string, Loaded<Row>>();
  const pools = new Set<string>();
  let lastChange = 0;
  let asked: Asked;
  let isFetching = true;
  let isReading = false;
  let pause = 0;

  const findHeld = () => cache.get(asked.key) ?? { rows: [], size: 0, total: 0, change: lastChange };

  const tell = (data: Row[], isBusy: boolean, error = '') => {
    isFetching = isBusy;
    show({ key: asked.key, data, isFetching, error });
  };

  /** Reads until that many records are there. A quiet read shows nothing but its rows. */
  async function load(size: number, isQuiet = false) {
    const isLatest = begin();
    const { key, given, skip } = asked;
    const held = findHeld();
    isReading = !skip;
    if (!isQuiet) tell(held.rows, !skip);
    if (skip) return;

    if (given && !isQuiet) await new Promise(resolve => setTimeout(resolve, pause));
    pause = PAUSE;
    if (!isLatest()) return;
    let loaded = held;
    let error = '';
    try {
      loaded = await readOn(asked, held, size);
    } catch (failure) {
      logFailure('ERROR in buildQuery: ', failure);
      error = failure instanceof Error ? failure.message : getErrorDescriptionByJson(failure);
    }
    if (!isLatest()) return;
    isReading = false;
    tell(loaded.rows, false, error);
    if (loaded === held) return;
    cache.set(key, loaded);
    refreshOld();
  }

  /** Reads the records that follow the held ones or, where some may have changed, all of them anew. */
  async function readOn(
    { given, usePagination }: Asked,
    held: Loaded<Row>,
    size: number,
  ): Promise<Loaded<Row>> {
    const { businessObject, ...rest } = await query(given);
    for (const pool of [businessObject, ...(rest.relevantPoolJoins ?? [])]) pools.add(pool);
    const change = lastChange;
    const { rows, size: start, total } = held.change === change ? held : { rows: [], size: 0, total: 0 };
    const { selection, selectionArgs, joins } = rest;
    const page = usePagination && { limit: `${start},${size - start}` };
    const [count, answer] = await Promise.all([
      usePagination && !start ? Api.count(businessObject, { selection, selectionArgs, joins }) : total,
      Api.getOrThrow(businessObject, { ...rest, ...page }) as Promise<Map<string, unknown>>,
    ]);
    const found = transformResponse?.(answer as Map<string, Answer>) ?? ([...answer.values()] as Row[]);
    return { rows: [...rows, ...found], size, total: count, change };
  }

  /** Reads the shown rows anew if they are older than the last change. A read that is under way does this at its end. */
  function refreshOld() {
    const held = cache.get(asked.key);
    if (held?.change !== lastChange && !isReading) load(held?.size ?? asked.pageSize, true);
  }

  function noteChange() {
    lastChange++;
    refreshOld();
  }

  return {
    /** Shows the rows for these arguments from now on, until the answered function is called. */
    open(next: Asked) {
      asked = next;
      const held = next.usePagination && cache.get(next.key);
      if (held) {
        isReading = false;
        tell(held.rows, false);
        refreshOld();
      } else {
        cache.delete(next.key);
        load(next.pageSize);
      }
      return () => void begin();
    },

    /** Keeps the rows up to date until the answered function is called. */
    watch() {
      let { syncDate } = store.getState().app;
      const endWrites = watchWrites(pool => pools.has(pool) && noteChange());
      const endSyncs = store.subscribe(() => {
        const { app } = store.getState();
        if (app.syncDate === syncDate) return;
        syncDate = app.syncDate;
        noteChange();
      });
      return () => {
        endWrites();
        endSyncs();
      };
    },

    /** Reads anew from the start. While a read is under way that needs force. */
    refetch(force = false) {
      if (isFetching && !force) return;
      cache.clear();
      load(asked.pageSize);
    },

    nextPage() {
      const { size, total } = findHeld();
      if (!isFetching && total > size) load(size + asked.pageSize);
    },
  };
}
