import { useRef } from 'react';
import { choosePictures } from '~/core/choosePictures';
import { dialogs } from '~/core/dialogs';
import { storeDrafts } from '~/core/drafts';
import { logFailure } from '~/core/log';
import { getPlatform } from '~/device/launch';
import type { ChosenPicture } from '~/device/pictures/choosePictures';
import type { Picture, PictureSettings } from '~/device/pictures/preparePicture';
import { getGlobalT } from '~/i18n';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute } from '~/schema';

/** How the camera takes pictures for orders, checklists and tickets. */
export const pictureSettings: PictureSettings = { maxWidth: 1024, quality: 0.3 };

/** Larger pictures, in bytes, aren't accepted. */
const TOO_LARGE = 1_400_000;

interface Receivers {
  /** Receives a photo. The camera stays open until the answer, and for another try if it rejects. */
  onPictureTaken: (picture: Picture) => unknown;
  /**
   * Receives the pictures that the user has chosen, except those that are too large. If it can't store them, it tells the
   * user and rejects.
   */
  onImageSelected: (pictures: ChosenPicture[]) => unknown;
  /** Whether several pictures can be chosen at once. */
  multiple?: boolean;
}

/**
 * Answers a function that lets the user take a picture or choose some. They come upright, scaled down and without the
 * place where they were taken. Call the function right in the handler of a press:
 *
 *     const addPictures = useNewPictures({ onPictureTaken, onImageSelected });
 *     <FloatButton icon="plus" onPress={addPictures} />
 */
export function useNewPictures(receivers: Receivers): () => void {
  const { navigate } = useNavigation();
  const latest = useRef(receivers);
  latest.current = receivers;

  function select(pictures: ChosenPicture[]) {
    const accepted = pictures.filter(({ size }) => size < TOO_LARGE);
    if (accepted.length < pictures.length) tellTooLarge();
    return accepted.length ? latest.current.onImageSelected(accepted) : undefined;
  }
  return () => {
    // An iPhone shows its photos over the page without hiding it, and may end the page just then. Nothing waits for this.
    storeDrafts();
    const { multiple } = latest.current;
    if (getPlatform() === 'windows')
      return void choosePictures(select, { multiple }).catch(failure =>
        logFailure('Cannot store pictures: ', failure),
      );
    navigate(ERoute.ATTACHMENT_SELECTION_POPOVER, {
      onPictureTaken: picture => latest.current.onPictureTaken(picture),
      onImageSelected: select,
      multiple,
      settings: pictureSettings,
    });
  };
}

function tellTooLarge() {
  const t = getGlobalT();
  const close = { text: t('commons:close'), type: 'outlined', onPress: () => undefined } as const;
  dialogs.showAlert(t('commons:largeSizeAlert'), '', [close]);
}
