import type { Change } from '~/core/api';
import { stripBase64 } from '~/core/helpers/files';
import type { RootState } from '~/core/store';
import type { UploadFile } from '~/kit/media/uploadFiles';
import type { CustomAttachment } from '~/models/attachments/attachmentRecords';
import { selectAssetAttachments } from '~/models/attachments/attachments';
import { pictureRemovalOf, toPictureChanges } from '~/models/attachments/pictureChanges';

/** The ids of the stored pictures in forms. An edited picture is a new file, so it has none. */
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

/** Adds the new pictures of a device, and removes those that the user has taken out. */
export async function toDevicePictureChanges(
  assetId: string,
  images: UploadFile[],
  removed: UploadFile[],
  state: RootState,
): Promise<Change[]> {
  const stored = selectAssetAttachments(state, assetId).map(({ key }) => key);
  const isStored = (file: UploadFile) => stored.includes(ids.get(file) ?? '');
  const added = images
    .filter(file => !isStored(file))
    .map(file => ({
      Data: file.base64,
      Extension: file.extension,
      Description: file.name,
      MetaInformation: { MimeType: file.mimetype, Size: String(file.size) },
      ObjectId: assetId,
      ObjectType: 'Asset',
    }));
  return [
    ...(await toPictureChanges(added, state)),
    ...removed.filter(isStored).map(file => pictureRemovalOf(ids.get(file) ?? '')),
  ];
}
