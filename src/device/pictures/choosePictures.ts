import { openChoice } from '../chooseFiles';
import { type Picture, type PictureSettings, preparePicture } from './preparePicture';

export interface ChosenPicture extends Picture {
  /** The name of the file. */
  name: string;
}

/** Lets the user choose pictures on the device. Call it right after a press, since the browser doesn't allow it later. */
export const choosePictures = (multiple = true): Promise<File[]> => openChoice(['image/*'], multiple);

/** Prepares chosen pictures, which can take seconds. Files that are no pictures are only counted. */
export async function readPictures(files: File[], settings: PictureSettings) {
  const pictures: ChosenPicture[] = [];
  let refused = 0;
  // One after the other, since each needs a lot of memory.
  for (const file of files) {
    try {
      pictures.push({ name: file.name, ...(await preparePicture(file, settings)) });
    } catch {
      refused++;
    }
  }
  return { pictures, refused };
}
