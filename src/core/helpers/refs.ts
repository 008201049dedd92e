/** Hosts that show something for everyone. They register when mounted; the latest one still there is asked. */
export type Refs<T> = { current: T | null }[];

export const addNewRef = <T>(refs: Refs<T>, host: T): Refs<T> => [...refs, { current: host }];

export const removeOldRef = <T>(refs: Refs<T>, host: T): Refs<T> =>
  refs.filter(({ current }) => current !== host);

export const getRef = <T>(refs: Refs<T>): T | null =>
  refs.findLast(({ current }) => current !== null)?.current ?? null;
