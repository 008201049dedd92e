const writes = new Map<string, number>();
export const countWrites = (source: string) => writes.get(source) ?? 0;

const listeners = new Set<(source: string) => void>();

/**
 * Counts a write to a pool or to a variable of the host, and tells the listeners. Call it as soon as the write is
 * stored, and for the writes of a save at its end.
 */
export function noteWrite(source: string) {
  writes.set(source, countWrites(source) + 1);
  for (const listener of listeners) listener(source);
}

/** Calls the listener after every write. The answered function removes the listener. */
export function watchWrites(listener: (source: string) => void) {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}
