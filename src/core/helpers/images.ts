import { getImageSize } from '~/device/imageSize';
import type { BlobEntry } from '~/platform';
import { logFailure } from '../log';
import { getFullBase64 } from './files';

type Size = { width: number; height: number };

/** The size of the picture in a blob; undefined if the blob holds no picture. */
export async function getImageDimensions(blob: Partial<BlobEntry> | undefined): Promise<Size | undefined> {
  if (!blob?.base64Data) return undefined;
  try {
    return await getImageSize(getFullBase64(blob.base64Data, blob.mimeType ?? ''));
  } catch (failure) {
    logFailure('Error getting image size: ', failure);
    return undefined;
  }
}

export const getIsLongImage = (size: Size | undefined) => Boolean(size && size.width / size.height > 2);
