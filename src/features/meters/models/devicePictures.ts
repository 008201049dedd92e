import { stripBase64 } from '~/core/helpers/files';
import { store } from '~/core/store';
import type { UploadFile } from '~/kit/media/uploadFiles';
import type { CustomAttachment } from '~/models/attachments/attachmentRecords';
import { selectAssetAttachments } from '~/models/attachments/attachments';
import { UtilsManager } from '~/platform';

/** The ids of the pictures in forms. A picture keeps its id, so that storing it again overwrites it. */
const ids = new WeakMap<UploadFile, string>();

/** A stored picture as the form takes it. */
export function toUploadFile({
  key,
  Data = '',
  Extension = '',
  MetaInformation,
}: CustomAttachment): UploadFile {
  const file = {
    base64: stripBase64(Data) || Data,
    extension: Extension,
    name: key,
    mimetype: MetaInformation?.MimeType ?? '',
    size: Number(MetaInformation?.Size ?? 0),
  };
  ids.set(file, key);
  return file;
}

/** Stores the new pictures of a device, and then removes those that the user has taken out. */
export async function storePictures(
  assetId: string,
  images: UploadFile[],
  removed: UploadFile[],
): Promise<void> {
  const { attachments } = store.dispatch;
  const isStored = (id?: string) =>
    selectAssetAttachments(store.getState(), assetId).some(({ key }) => key === id);
  const added = images.filter(file => !isStored(ids.get(file)));
  for (const file of added) if (!ids.has(file)) ids.set(file, await UtilsManager.generateUUID());
  await attachments.addAttachments(
    added.map(file => ({
      DocumentId: ids.get(file),
      Data: file.base64,
      Extension: file.extension,
      Description: file.name,
      MetaInformation: { MimeType: file.mimetype, Size: String(file.size) },
      ObjectId: assetId,
      ObjectType: 'Asset',
    })),
  );
  for (const id of removed.map(file => ids.get(file)))
    if (id && isStored(id)) await attachments.removeAttachmentById(id);
}
