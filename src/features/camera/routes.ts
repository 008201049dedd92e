import { AttachmentSelectionPopover } from './AttachmentSelectionPopover';
import { CameraScreen } from './CameraScreen';

/** The screens of this feature, by their routes. */
export const cameraScreens = {
  CAMERA: CameraScreen,
  POPOVER: AttachmentSelectionPopover,
};
