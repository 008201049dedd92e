import { type Change, changeOf, removalOf } from '~/core/api';
import { logFailure } from '~/core/log';
import { type RootState, store } from '~/core/store';
import { deleteFile } from '~/device/files';
import type { RecordOf } from '~/schema';
import { copyToCache, type NewAttachment, toRecord } from './attachmentRecords';
import { findHeld } from './attachments';

/** The changes with which a save adds pictures. The store shows them afterwards. */
export const toPictureChanges = (images: NewAttachment[], state: RootState): Promise<Change[]> =>
  Promise.all(images.map(async image => pictureChangeOf(await toRecord(image, state))));

export function pictureChangeOf(record: RecordOf<'Attachment'>): Change {
  const { ChangeControl, CloudStatusControl, ...picture } = record;
  return changeOf('Attachment', record.DocumentId ?? '', picture, {}, hold);
}

/**
 * The change with which a save removes a picture. One that came with a ticket from a history has no record on the device:
 * it gets one, so that the cloud hears of the deletion.
 */
export function pictureRemovalOf(id: string): Change {
  const held = findHeld(store.getState(), id);
  const { key, uri, isStaged, ...record } = held ?? { key: id };
  return removalOf('Attachment', id, () => discard(id, uri), held && record);
}

const hold = (record: RecordOf<'Attachment'>) => showPicture(record, false);

/** Shows a picture in the store, with a copy in the cache. */
export async function showPicture(record: RecordOf<'Attachment'>, isStaged: boolean) {
  store.dispatch.attachments.setAttachments([{ ...(await copyToCache(record)), isStaged }]);
}

/** Takes a picture out of the store and the cache. */
export async function discard(key: string, uri?: string) {
  store.dispatch.attachments.dropAttachment(key);
  if (uri) await deleteFile(uri).catch(failure => logFailure('Cannot delete a cached picture: ', failure));
}
