import { getExtension, getFullBase64 } from '~/core/helpers/files';
import type { ChosenPicture } from '~/device/pictures/choosePictures';
import type { Picture } from '~/device/pictures/preparePicture';
import { UtilsManager } from '~/platform';

/** A picture in a form, before it is stored as an attachment. */
export interface ImageRaw {
  /** A data address. */
  base64: string;
  /** No two pictures of a list have the same one. */
  name: string;
  metadata: { mimetype: string; size: number; extension: string };
}

export async function getImageRawByPicture({ base64, type }: Picture): Promise<ImageRaw> {
  const [, extension = ''] = type.split('/');
  return {
    base64: getFullBase64(base64, type),
    name: `Camera_${await UtilsManager.generateUUID()}`,
    metadata: { mimetype: type, size: 0, extension },
  };
}

export const getImageRawByDocument = ({ name, base64, type, size }: ChosenPicture): ImageRaw => ({
  base64: getFullBase64(base64, type),
  name: `Document_${name}`,
  metadata: { mimetype: type, size, extension: getExtension(name) },
});

/** The signature is a PNG file, as a data address. */
export const getImageRawBySignature = (signature: string, id: string): ImageRaw => ({
  base64: signature,
  name: `Signature_${id}`,
  metadata: { mimetype: 'image/png', size: 0, extension: 'png' },
});
