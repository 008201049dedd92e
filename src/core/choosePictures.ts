import * as device from '~/device/pictures/choosePictures';
import type { PictureSettings } from '~/device/pictures/preparePicture';
import { report } from './report';

/** How the pictures for orders, checklists and tickets are prepared. */
const usual: PictureSettings = { maxWidth: 720, maxHeight: 1080, quality: 0.6 };

/** Lets the user choose pictures on the device. Call it right after a press. Files that are no pictures are left out. */
export async function choosePictures({ multiple = true, settings = usual } = {}) {
  const { pictures, refused } = await device.choosePictures(settings, multiple);
  if (refused) report('error', 'screens:Error.description');
  return pictures;
}
