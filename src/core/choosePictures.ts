import * as device from '~/device/pictures/choosePictures';
import type { PictureSettings } from '~/device/pictures/preparePicture';
import { duringSession } from '~/platform';
import { dialogs } from './dialogs';
import { report } from './report';

/** How the pictures for orders, checklists and tickets are prepared. */
const usual: PictureSettings = { maxWidth: 720, maxHeight: 1080, quality: 0.6 };

/**
 * Lets the user choose pictures on the device, and passes them to `receive`. Call it right after a press. Files that can't
 * be read are left out.
 *
 * Large photos take seconds on a phone. Whoever went on meanwhile would save the form without them. So the screen is covered
 * until `receive` is done with them.
 */
export async function choosePictures(
  receive: (pictures: device.ChosenPicture[]) => unknown,
  { multiple = true, settings = usual } = {},
): Promise<void> {
  const files = await duringSession(device.choosePictures(multiple));
  if (!files.length) return;
  const uncover = dialogs.coverScreen();
  try {
    const { pictures, refused } = await duringSession(device.readPictures(files, settings));
    if (refused) report('error', 'screens:Documents.errors.notSupported');
    if (pictures.length) await receive(pictures);
  } finally {
    uncover();
  }
}
