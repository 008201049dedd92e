import { useEffect, useState } from 'react';
import { watchClock } from './watchClock';

/** The current time, updated at an interval in milliseconds and when the user comes back. */
export function useNow(interval: number) {
  const [now, setNow] = useState(Date.now);
  useEffect(() => watchClock(() => setNow(Date.now()), interval), [interval]);
  return now;
}
