import { Api, whereIn } from '~/core/api';
import { generatePath } from '~/core/helpers/files';
import { store } from '~/core/store';
import { deleteFile, listFiles } from '~/device/files';
import { findHeld } from './attachments';

/** Deletes the copies of pictures whose records have left the device, such as those of orders that are done. */
export async function deleteOldCopies(): Promise<void> {
  const folder = generatePath('');
  const copies = new Map(
    (await listFiles(folder))
      // Copies are named by the id of the picture. Other files lie in folders.
      .filter(path => !/[\\/]/.test(path.slice(folder.length)))
      .map(path => [decodeURIComponent(path.slice(folder.length)).replace(/\.[^.]*$/, ''), path]),
  );
  const countRecords = (ids: string[]) => Api.count('Attachment', whereIn('DocumentId', ids));
  if ((await countRecords([...copies.keys()])) === copies.size) return;
  for (const [id, path] of copies) {
    if ((await countRecords([id])) || findHeld(store.getState(), id)) continue;
    await deleteFile(path);
  }
}
