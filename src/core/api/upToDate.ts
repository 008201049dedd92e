const writes = new Map<string, number>();
const countWrites = (source: string) => writes.get(source) ?? 0;

const listeners = new Set<(source: string) => void>();

/**
 * Counts a write to a pool or to a variable of the host, and tells the listeners. Call it as soon as the write is
 * stored.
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

/**
 * Reads, and reads again if the app has written to one of the pools in the meantime. So a load never replaces the
 * user's latest work in the store with an older version. `Api.get` does this by itself. A load that takes further
 * steps before it fills the store, such as writing files, wraps all of them:
 *
 *     const pictures = await upToDate(['Attachment'], async () => copyToFiles(await Api.get('Attachment', query)));
 */
export async function upToDate<Answer>(
  sources: readonly string[],
  read: () => Promise<Answer>,
): Promise<Answer> {
  const seen = sources.map(countWrites);
  const answer = await read();
  return sources.every((source, index) => countWrites(source) === seen[index])
    ? answer
    : upToDate(sources, read);
}
