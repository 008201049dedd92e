import { readContent } from '../chooseFiles';
import { withoutMetadata } from './withoutMetadata';

/** How a picture is taken, or prepared once it is chosen. */
export interface PictureSettings {
  /** In pixels. Larger pictures are scaled down. */
  maxWidth: number;
  maxHeight?: number;
  /** Of a JPEG file, from 0 to 1. */
  quality: number;
}

/** The factor by which a picture of this size has to be scaled. */
export const getScale = (width: number, height: number, { maxWidth, maxHeight = height }: PictureSettings) =>
  Math.min(1, maxWidth / width, maxHeight / height);

/** A picture as the app stores it: no larger than asked for, and without the place where it was taken. */
export interface Picture {
  /** The content without the prefix of a data address. */
  base64: string;
  /** The MIME type. */
  type: string;
  /** The size in bytes. */
  size: number;
}

/** Rejects if the browser can't read the file as a picture. */
export async function preparePicture(file: Blob, settings: PictureSettings): Promise<Picture> {
  if (file.type === 'image/svg+xml') throw new TypeError('SVG files can contain scripts.');
  const image = await createImageBitmap(file);
  const factor = getScale(image.width, image.height, settings);
  const kept = factor === 1 && withoutMetadata(new Uint8Array(await file.arrayBuffer()));
  const picture = kept || (await writePicture(image, image.width * factor, file.type, settings.quality));
  image.close();
  return { base64: await readContent(picture), type: picture.type, size: picture.size };
}

/** Writes a picture upright and with the given width: as PNG if it was one, since that may be transparent, else as JPEG. */
export async function writePicture(
  image: ImageBitmap | HTMLVideoElement,
  width: number,
  type: string,
  quality: number,
): Promise<Blob> {
  const [fullWidth, fullHeight] =
    image instanceof HTMLVideoElement ? [image.videoWidth, image.videoHeight] : [image.width, image.height];
  const canvas = document.createElement('canvas');
  canvas.width = Math.round(width);
  canvas.height = Math.round((width * fullHeight) / fullWidth);
  const context = canvas.getContext('2d');
  if (!context) throw new Error('The browser has no memory left for a picture.');
  const isTransparent = type === 'image/png' || type === 'image/gif';
  if (!isTransparent) {
    context.fillStyle = 'white';
    context.fillRect(0, 0, canvas.width, canvas.height);
  }
  context.imageSmoothingQuality = 'high';
  context.drawImage(image, 0, 0, canvas.width, canvas.height);
  return new Promise((resolve, reject) =>
    canvas.toBlob(
      written => (written ? resolve(written) : reject(new Error('The picture could not be written.'))),
      isTransparent ? 'image/png' : 'image/jpeg',
      quality,
    ),
  );
}
