import { report } from '~/core/report';
import * as device from '~/device/pictures/choosePictures';

/** Chosen pictures are scaled down to this. */
const limits = { maxWidth: 720, maxHeight: 1080, quality: 0.6 };

/** Lets the user choose pictures on the device. Call it right after a press. Files that are no pictures are left out. */
export async function choosePictures(multiple?: boolean) {
  const { pictures, refused } = await device.choosePictures(limits, multiple);
  if (refused) report('error', 'screens:Error.description');
  return pictures;
}
