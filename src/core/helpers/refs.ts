/**
 * The mounted components that can show something for the whole app. `getRef` finds the last one that is still there.
 */
export type Refs<T> = { current: T | null }[];

export const addNewRef = <T>(refs: Refs<T>, host: T): Refs<T> => [...refs, { current: host }];

export const removeOldRef = <T>(refs: Refs<T>, host: T): Refs<T> =>
  refs.filter(({ current }) => current !== host);

export const getRef = <T>(refs: Refs<T>): T | null =>
  refs.findLast(({ current }) => current !== null)?.current ?? null;
