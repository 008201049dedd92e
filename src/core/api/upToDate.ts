const writes = new Map<string, number>();
const countWrites = (source: string) => writes.get(source) ?? 0;

const listeners = new Set<(source: string) => void>();

/** Every write to a pool, or to a variable of the host, is noted here under its name as soon as it is stored. */
export function noteWrite(source: string) {
  writes.set(source, countWrites(source) + 1);
  for (const listener of listeners) listener(source);
}

/** Tells of every write from now on, until the answered function is called. */
export function watchWrites(listener: (source: string) => void) {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

/**
 * Reads, and reads again when the app has written to one of the pools meanwhile. So whatever a load puts in the place
 * of a slice holds the user's latest work, however long the read took. `Api.get` does this by itself; a load that does
 * more before it fills the store, such as writing files, wraps all of that:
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
