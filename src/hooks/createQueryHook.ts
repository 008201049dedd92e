import { useEffect, useState } from 'react';
import { Api, type ApiQuery } from '~/core/api';
import { latestOnly } from '~/core/async';
import { getErrorDescriptionByJson } from '~/core/helpers/errors';
import { logFailure } from '~/core/log';
import type { PoolName } from '~/schema';

interface Description<Arguments, Row, Answer> {
  /** The pool to read and the query for it. Whatever comes from outside is one of the `selectionArgs`. */
  query: (given: Arguments) => Promise<ApiQuery & { businessObject: PoolName }>;
  /** Makes the rows of the pool's answer; without it they are its records. */
  transformResponse?: (answer: Map<string, Answer>) => Row[];
}

interface Settings {
  /** Reads nothing for as long as it is set. */
  skip?: boolean;
  /** Reads 200 rows at a time; `nextPage` brings more. */
  usePagination?: boolean;
}

interface Shown<Row> {
  /** Names the arguments that it belongs to. */
  key: string;
  data: Row[];
  isFetching: boolean;
  /** Why the last read failed. */
  error: string;
}

/**
 * Makes a hook by which a screen reads records straight from a pool, and not from the store:
 *
 *     const useTools = createQueryHook({ query: async (search: string) => ({ businessObject: 'Tool', … }) });
 *     …
 *     const { data, isFetching, nextPage } = useTools(search, { usePagination: true });
 *
 * The pages stay as long as the screen: whoever returns to an earlier search finds them at once.
 */
export const createQueryHook =
  <Arguments, Row, Answer = Row>(description: Description<Arguments, Row, Answer>) =>
  (given: Arguments, settings?: Settings) =>
    useQuery(description, given, settings);

function useQuery<Arguments, Row, Answer>(
  description: Description<Arguments, Row, Answer>,
  given: Arguments,
  { skip = false, usePagination = false }: Settings = {},
) {
  const key = JSON.stringify(given || '');
  const [shown, setShown] = useState<Shown<Row>>();
  const [{ open, refetch, nextPage }] = useState(() => createReader(description, setShown));
  // biome-ignore lint/correctness/useExhaustiveDependencies: the key stands for the arguments
  useEffect(() => open({ key, given, skip, usePagination }), [open, key, skip, usePagination]);

  // Nothing that was read for other arguments shows under these.
  const { data, isFetching, error } = shown?.key === key ? shown : { data: [], isFetching: true, error: '' };
  return { data, isFetching, error, refetch, nextPage };
}

/** What was read for one set of arguments, and how many rows there are in all. */
interface Loaded<Row> {
  rows: Row[];
  pages: number;
  total: number;
}

const ROWS_PER_PAGE = 200;
/** Milliseconds that a request waits for a newer one: nobody needs the rows for half a word. */
const PAUSE = 500;

function createReader<Arguments, Row, Answer>(
  { query, transformResponse }: Description<Arguments, Row, Answer>,
  show: (shown: Shown<Row>) => void,
) {
  type Asked = Required<Settings> & { key: string; given: Arguments };

  const begin = latestOnly();
  const cache = new Map<string, Loaded<Row>>();
  let asked: Asked;
  let isFetching = true;
  let pause = 0;

  const tell = (data: Row[], isBusy: boolean, error = '') => {
    isFetching = isBusy;
    show({ key: asked.key, data, isFetching, error });
  };

  /** Reads the page after those that are there for the arguments. */
  async function load() {
    const isLatest = begin();
    const { key, given, skip } = asked;
    const held = cache.get(key) ?? { rows: [], pages: 0, total: 0 };
    tell(held.rows, !skip);
    if (skip) return;

    if (given) await new Promise(resolve => setTimeout(resolve, pause));
    pause = PAUSE;
    if (!isLatest()) return;
    try {
      const loaded = await readOn(asked, held);
      if (!isLatest()) return;
      cache.set(key, loaded);
      tell(loaded.rows, false);
    } catch (failure) {
      logFailure('ERROR in buildQuery: ', failure);
      const reason = failure instanceof Error ? failure.message : getErrorDescriptionByJson(failure);
      if (isLatest()) tell(held.rows, false, reason);
    }
  }

  async function readOn({ given, usePagination }: Asked, { rows, pages, total }: Loaded<Row>) {
    const { businessObject, ...rest } = await query(given);
    const { selection, selectionArgs, joins } = rest;
    const page = usePagination && { limit: `${pages * ROWS_PER_PAGE},${ROWS_PER_PAGE}` };
    const [count, answer] = await Promise.all([
      usePagination && !pages ? Api.count(businessObject, { selection, selectionArgs, joins }) : total,
      Api.getOrThrow(businessObject, { ...rest, ...page }) as Promise<Map<string, unknown>>,
    ]);
    const found = transformResponse?.(answer as Map<string, Answer>) ?? ([...answer.values()] as Row[]);
    return { rows: [...rows, ...found], pages: pages + 1, total: count };
  }

  return {
    /** Shows the rows for these arguments from now on, until the answered function is called. */
    open(next: Asked) {
      asked = next;
      const held = next.usePagination && cache.get(next.key);
      if (held) {
        tell(held.rows, false);
      } else {
        cache.delete(next.key);
        load();
      }
      return () => void begin();
    },

    /** Reads anew from the start. While a read is under way that needs force. */
    refetch(force = false) {
      if (isFetching && !force) return;
      cache.clear();
      load();
    },

    nextPage() {
      const { pages = 0, total = 0 } = cache.get(asked.key) ?? {};
      if (!isFetching && total > pages * ROWS_PER_PAGE) load();
    },
  };
}
