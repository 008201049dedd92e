import { Api, type ApiQuery, watchWrites } from '~/core/api';
import { latestOnly } from '~/core/async';
import { getErrorDescriptionByJson } from '~/core/helpers/errors';
import { keepEqualParts } from '~/core/helpers/keepEqualParts';
import { logFailure } from '~/core/log';
import { store } from '~/core/store';
import type { PoolName } from '~/schema';

export interface Description<Arguments, Row, Answer> {
  /** The query and its pool. Pass input from users only in `selectionArgs`. */
  query: (given: Arguments) => Promise<ApiQuery & { businessObject: PoolName }>;
  /** Converts the answer into rows, and may read more for them. Without it the rows are the records. */
  transformResponse?: (answer: Map<string, Answer>) => Row[] | Promise<Row[]>;
}

export interface Settings {
  /** Reads nothing while this is set. */
  skip?: boolean;
  /** Reads one page at a time. `nextPage` loads the next one. */
  usePagination?: boolean;
  /** The number of records in a page. */
  pageSize?: number;
  /** Reads other arguments at once, since the user hasn't typed them. */
  isImmediate?: boolean;
}

export interface Shown<Row> {
  /** Identifies the arguments for which the rows were read. */
  key: string;
  data: Row[];
  /** With pages this is the number of all matching records. */
  total: number;
  isFetching: boolean;
  /** The message of the last failure, or "". */
  error: string;
}

/** The rows that were read for one set of arguments. */
interface Loaded<Row> {
  rows: Row[];
  /** The number of requested records, and the number of all matching ones. */
  size: number;
  total: number;
  /** The number of the last change before the rows were read. */
  change: number;
}

/** While the user is typing, a request waits this many milliseconds for a newer one. */
const PAUSE = 500;

/** Reads the rows for one screen with a query hook, and passes them to `show`. */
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

  const tell = ({ rows, total }: Loaded<Row>, isBusy: boolean, error = '') => {
    isFetching = isBusy;
    show({ key: asked.key, data: rows, total, isFetching, error });
  };

  /** Reads until this many records are loaded. A quiet read shows no busy state. */
  async function load(size: number, isQuiet = false) {
    const isLatest = begin();
    const { key, given, skip, isImmediate } = asked;
    const held = findHeld();
    isReading = !skip;
    if (!isQuiet) tell(held, !skip);
    if (skip) return;

    if (given && !isQuiet && !isImmediate) await new Promise(resolve => setTimeout(resolve, pause));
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
    tell(loaded, false, error);
    if (loaded === held) return;
    cache.set(key, loaded);
    refreshOld();
  }

  /** Reads the records after the loaded ones. If the pools have changed since, it reads all of them again. */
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
    const found = transformResponse
      ? await transformResponse(answer as Map<string, Answer>)
      : ([...answer.values()] as Row[]);
    return { rows: keepEqualParts(held.rows, [...rows, ...found]), size, total: count, change };
  }

  /** Reads the shown rows again if there was a change since. If a read is under way, it does this when it has ended. */
  function refreshOld() {
    const held = cache.get(asked.key);
    if (held?.change !== lastChange && !isReading) load(held?.size ?? asked.pageSize, true);
  }

  function noteChange() {
    lastChange++;
    refreshOld();
  }

  return {
    /** Shows the rows for these arguments. The answered function ends this. */
    open(next: Asked) {
      asked = next;
      const held = next.usePagination && cache.get(next.key);
      if (held) {
        isReading = false;
        tell(held, false);
        refreshOld();
      } else {
        cache.delete(next.key);
        load(next.pageSize);
      }
      return () => void begin();
    },

    /** Reads the rows again after each change, until the answered function is called. */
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

    /** Reads the first page again. While a read is under way, this only happens with `force`. */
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
