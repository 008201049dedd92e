import { isSaving, untilSaved } from './openSave';
import { countWrites } from './writes';

/**
 * Reads, and reads again if the app has written to one of the pools in the meantime. So a load never replaces the
 * user's latest work in the store with an older version, nor sees half a save. `Api.get` does this by itself. A load that takes further
 * steps before it fills the store, such as writing files, wraps all of them:
 *
 *     const pictures = await upToDate(['Attachment'], async () => copyToFiles(await Api.get('Attachment', query)));
 */
export async function upToDate<Answer>(
  sources: readonly string[],
  read: () => Promise<Answer>,
): Promise<Answer> {
  await untilSaved();
  const seen = sources.map(countWrites);
  const answer = await read();
  const isLatest = sources.every((source, index) => countWrites(source) === seen[index]);
  return isLatest && !isSaving() ? answer : upToDate(sources, read);
}
