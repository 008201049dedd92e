import { useCallback, useEffect, useState } from 'react';
import { useSelector } from 'react-redux';
import { latestOnly } from '~/core/async';
import { logFailure } from '~/core/log';
import { type RootState, store } from '~/core/store';
import { selectTeamBacklogDetails } from '../models/teamBacklog';

/** Reads the details of an order when the screen opens, and when there is a connection again. */
export function useBacklogDetails(orderId: string) {
  const details = useSelector((state: RootState) => selectTeamBacklogDetails(state, orderId));
  const isOnline = useSelector(({ app }: RootState) => app.hasInternet !== false);
  const [isReading, setReading] = useState(true);
  /** Whether the details are those of the cloud, and not only what the store had from earlier. */
  const [isFresh, setFresh] = useState(false);

  const [startRead] = useState(latestOnly);
  const read = useCallback(async () => {
    const isLatest = startRead();
    setReading(true);
    try {
      if (await store.dispatch.teamBacklog.getBacklogDetails(orderId)) setFresh(true);
    } catch (failure) {
      logFailure('Cannot read an order of the backlog: ', failure);
    }
    // Another order may have been chosen meanwhile.
    if (isLatest()) setReading(false);
  }, [orderId, startRead]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new connection is a reason to read, too
  useEffect(() => void read(), [read, isOnline]);

  return { details, isFresh, isReading, read };
}
