import { openChoice } from '../chooseFiles';
import { type Picture, type PictureSettings, preparePicture } from './preparePicture';

export interface ChosenPicture extends Picture {
  /** The name of the file. */
  name: string;
}

/**
 * Lets the user choose pictures on the device, and prepares them. Files that are no pictures are only counted. If the user
 * cancels, both are empty. Call it right after a press, since the browser doesn't allow it later. `onChosen` is called
 * before the files are read, which can take seconds.
 */
export async function choosePictures(settings: PictureSettings, multiple = true, onChosen?: () => void) {
  const pictures: ChosenPicture[] = [];
  let refused = 0;
  const files = await openChoice(['image/*'], multiple);
  if (files.length) onChosen?.();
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
