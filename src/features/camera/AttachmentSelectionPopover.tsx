/*
 * Offers the camera and the device's pictures in a sheet at the bottom, and hands what the user
 * picks to the functions in the route's params. The camera gets its function passed on and reports
 * to it directly. Pictures from the device come back through this sheet, which stays open while
 * they are read. As that can take a while, the sheet checks that it is still in front before it
 * delivers them or closes itself.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Pressable, Text } from '~/components';
import { BusyIcon } from '~/components/BusyIcon';
import { theme } from '~/components/theme';
import { choosePictures } from '~/core/choosePictures';
import { report } from '~/core/report';
import type { ChosenPicture } from '~/device/pictures/choosePictures';
import type { IconName } from '~/headless/Glyph';
import { Overlay } from '~/headless/overlays/Overlay';
import { useTranslation } from '~/i18n';
import { useNavigation } from '~/routing/useNavigation';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute } from '~/schema';

/** Asks whether a picture comes from the camera or from the device. */
export function AttachmentSelectionPopover() {
  const { t } = useTranslation('components');
  const { goBack, isFocused, navigate } = useNavigation();
  const { onPictureTaken, onImageSelected, multiple, settings } = useRouteParams(
    ERoute.ATTACHMENT_SELECTION_POPOVER,
  );
  const [isReading, setReading] = useState(false);

  // The sheet closes first, so that leaving the camera leads back to the screen below and not to
  // the sheet.
  function openCamera() {
    goBack();
    navigate(ERoute.CAMERA, { onPictureTaken, mode: 'picture', settings });
  }
  async function openGallery() {
    setReading(true);
    try {
      await choosePictures(receive, { multiple });
      // If the user has already left the sheet, going back would close another screen.
      if (isFocused()) goBack();
    } catch {
      // The user was told, and can try again.
      setReading(false);
    }
  }
  // Runs while `choosePictures` is still at work, thus before the sheet closes. The pictures are
  // dropped with a message when the sheet is no longer in front.
  function receive(pictures: ChosenPicture[]) {
    if (isFocused()) return onImageSelected(pictures);
    // The user has closed the sheet before the device let them choose. By now another form may be open.
    report('error', 'screens:Error.description');
  }
  return (
    <Overlay label={t('Upload.upload')} onPressOutside={goBack} onEscape={goBack} style={styles.backdrop}>
      <View style={styles.sheet}>
        <Row icon="camera" label={t('AttachmentSelectionPopover.camera')} onPress={openCamera} />
        <View style={styles.line} />
        <Row
          icon="image"
          label={t('AttachmentSelectionPopover.gallery')}
          isBusy={isReading}
          onPress={openGallery}
        />
      </View>
    </Overlay>
  );
}

interface RowProps {
  icon: IconName;
  label: string;
  isBusy?: boolean;
  onPress: () => void;
}

/**
 * While it is busy the row has no press handler, so a second press can't ask for pictures again.
 */
const Row = ({ icon, label, isBusy = false, onPress }: RowProps) => (
  <Pressable role="button" aria-busy={isBusy} onPress={isBusy ? undefined : onPress} style={styles.row}>
    <BusyIcon isBusy={isBusy} name={icon} color="grey700" />
    <Text type="body2">{label}</Text>
  </Pressable>
);

const styles = StyleSheet.create({
  backdrop: { justifyContent: 'flex-end', backgroundColor: 'rgba(0, 0, 0, 0.3)' },
  sheet: { paddingBottom: 10, backgroundColor: theme.colors.white },
  row: { flexDirection: 'row', alignItems: 'center', gap: 15, minHeight: 56, paddingHorizontal: 20 },
  line: { height: 1, backgroundColor: theme.colors.grey300 },
});
