import { useEffect, useState } from 'react';
import { createReader, type Description, type Settings, type Shown } from './queryReader';

/**
 * Creates a hook with which a screen reads records directly from a pool instead of the store:
 *
 *     const useTools = createQueryHook({ query: async (search: string) => ({ businessObject: 'Tool', … }) });
 *     …
 *     const { data, isFetching, nextPage } = useTools(search, { usePagination: true });
 *
 * After a write to its pools and after a sync it reads the shown rows again, and keeps showing them meanwhile. The
 * loaded pages are kept while the screen is open, so an earlier search appears again at once.
 */
export const createQueryHook =
  <Arguments, Row, Answer = Row>(description: Description<Arguments, Row, Answer>) =>
  (given: Arguments, settings?: Settings) =>
    useQuery(description, given, settings);

function useQuery<Arguments, Row, Answer>(
  description: Description<Arguments, Row, Answer>,
  given: Arguments,
  { skip = false, usePagination = false, pageSize = 200, isImmediate = false }: Settings = {},
) {
  const key = JSON.stringify(given || '');
  const [shown, setShown] = useState<Shown<Row>>();
  const [{ open, watch, refetch, nextPage }] = useState(() => createReader(description, setShown));
  useEffect(watch, [watch]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the key stands for the arguments
  useEffect(() => {
    return open({ key, given, skip, usePagination, pageSize, isImmediate });
  }, [open, key, skip, usePagination, pageSize, isImmediate]);

  // Rows that belong to other arguments are not shown.
  const { data, total, isFetching, error } =
    shown?.key === key ? shown : { data: [], total: 0, isFetching: true, error: '' };
  return { data, total, isFetching, error, refetch, nextPage };
}
