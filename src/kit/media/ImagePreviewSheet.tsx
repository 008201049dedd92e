/*
 * Shows one picture in a sheet with a button to close it. The parent owns the sheet's `ref` and
 * supplies `hide`. The content is mounted only when there is an image, so the sheet can be
 * rendered before one is chosen.
 */
import type { Ref } from 'react';
import { Image, View } from 'react-native';
import { getFullBase64 } from '~/core/helpers/files';
import { useTranslations } from '../config';
import { ActionSheet, type ActionSheetHandle } from '../display/ActionSheet';
import { Button } from '../display/Button';
import { createStylesheet } from '../theme';
import type { UploadFile } from './uploadFiles';
import { usePreviewSize } from './usePreviewSize';

interface Props {
  ref: Ref<ActionSheetHandle>;
  image?: UploadFile;
  /**
   * Called by the button only. `onClose` goes to the sheet itself instead, so the button doesn't
   * call it directly.
   */
  hide: () => void;
  onClose?: () => void;
}

/** Shows a picture as large as it fits. */
export const ImagePreviewSheet = ({ ref, image, hide, onClose }: Props) => (
  <ActionSheet ref={ref} onClose={onClose}>
    {image && <Preview image={image} hide={hide} />}
  </ActionSheet>
);

function Preview({ image, hide }: { image: UploadFile; hide: () => void }) {
  const texts = useTranslations().upload;
  // The two belong together: `onLayout` measures the row of buttons, and `size` sets the picture's
  // dimensions. "contain" then keeps the proportions within them.
  const { size, onLayout } = usePreviewSize();
  return (
    <>
      <View onLayout={onLayout} style={styles.buttons}>
        <Button color="grey600" onPress={hide}>
          {texts.cancel}
        </Button>
      </View>
      <Image
        source={{ uri: getFullBase64(image.base64, image.mimetype) }}
        resizeMode="contain"
        style={[styles.picture, size]}
      />
    </>
  );
}

const styles = createStylesheet(() => ({
  buttons: { flexDirection: 'row', justifyContent: 'flex-end' },
  picture: { flexShrink: 1, alignSelf: 'center' },
}));
