import { useEffect, useState } from 'react';
import { createReader, type Description, type Settings, type Shown } from './queryReader';

/**
 * Makes a hook by which a screen reads records straight from a pool, and not from the store:
 *
 *     const useTools = createQueryHook({ query: async (search: string) => ({ businessObject: 'Tool', … }) });
 *     …
 *     const { data, isFetching, nextPage } = useTools(search, { usePagination: true });
 *
 * After a write to its pools and after a sync it reads anew what it shows; until then the rows stay. The pages are
 * kept as long as the screen: whoever returns to an earlier search finds them at once.
 */
export const createQueryHook =
  <Arguments, Row, Answer = Row>(description: Description<Arguments, Row, Answer>) =>
  (given: Arguments, settings?: Settings) =>
    useQuery(description, given, settings);

function useQuery<Arguments, Row, Answer>(
  description: Description<Arguments, Row, Answer>,
  given: Arguments,
  { skip = false, usePagination = false, pageSize = 200 }: Settings = {},
) {
  const key = JSON.stringify(given || '');
  const [shown, setShown] = useState<Shown<Row>>();
  const [{ open, watch, refetch, nextPage }] = useState(() => createReader(description, setShown));
  useEffect(watch, [watch]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the key stands for the arguments
  useEffect(() => {
    return open({ key, given, skip, usePagination, pageSize });
  }, [open, key, skip, usePagination, pageSize]);

  // Nothing that was read for other arguments shows under these.
  const { data, isFetching, error } = shown?.key === key ? shown : { data: [], isFetching: true, error: '' };
  return { data, isFetching, error, refetch, nextPage };
}
