/*
 * Draws the strip of controls over the camera picture: a column at the right edge of a wide
 * window, a row at the bottom of any other. It keeps no state of its own; light and zoom come in
 * as props and go back through the setters, and a press on the shutter is passed on to the owner.
 * What the camera reports in `features` decides whether the slider and the light switch appear.
 */
import { StyleSheet, View } from 'react-native';
import { Icon, Pressable } from '~/components';
import { theme } from '~/components/theme';
import type { CameraFeatures } from '~/device/camera/Camera';
import { Slider } from '~/device/Slider';
import { useIsWide } from '~/device/window';
import { TouchTarget } from '~/headless/TouchTarget';
import { useTranslation } from '~/i18n';

interface Props {
  /** Undefined until the camera is ready. */
  features?: CameraFeatures;
  isLit: boolean;
  setLit: (isLit: boolean) => void;
  zoom?: number;
  setZoom: (zoom: number) => void;
  isBusy: boolean;
  onShutter: () => void;
}

/** The shutter, with the light and the zoom if the camera has them. They lie where the thumb is. */
export function PictureControls({ features, isLit, setLit, zoom, setZoom, isBusy, onShutter }: Props) {
  const { t } = useTranslation('components');
  const isWide = useIsWide();
  // Three cells of equal size share the strip. The first is empty and the third stays even when
  // the camera has no light, which keeps the shutter in the middle.
  return (
    <View style={[styles.controls, isWide ? styles.right : styles.bottom]}>
      {features?.zoom && (
        <View style={[styles.zoom, isWide ? styles.beside : styles.above]}>
          <Slider
            {...features.zoom}
            label={t('Camera.zoom')}
            value={zoom ?? features.zoom.min}
            onChange={setZoom}
            color={theme.colors.main}
          />
        </View>
      )}
      <View style={styles.cell} />
      <View style={styles.cell}>
        <Pressable
          role="button"
          aria-label={t('Camera.shutter')}
          disabled={!features || isBusy}
          onPress={onShutter}
          style={styles.ring}
        >
          <View style={styles.disc} />
        </Pressable>
      </View>
      <View style={styles.cell}>
        {features?.hasLight && (
          <Pressable
            role="switch"
            aria-label={t('Camera.light')}
            aria-checked={isLit}
            onPress={() => setLit(!isLit)}
            style={!isLit && styles.off}
          >
            <TouchTarget />
            <Icon name="lightning-bolt" size={30} color={isLit ? 'amber500' : 'white'} />
          </Pressable>
        )}
      </View>
    </View>
  );
}

const { white } = theme.colors;

/**
 * The slider is positioned outside the strip, at 100% of its height or width. Above the strip it
 * is centred by hand: `left: '50%'` less 120, half of its width of 240, so both numbers must
 * change together. The ring is 50 + 2 × 4 + 2 × 4 = 66 across, so a radius of 35 is more than half
 * and makes it a circle.
 */
const styles = StyleSheet.create({
  controls: {
    position: 'absolute',
    right: 0,
    bottom: 0,
    backgroundColor: theme.utils.hexToRGBA('black', 30),
  },
  bottom: { left: 0, height: 110, flexDirection: 'row' },
  right: { top: 0, width: 110, flexDirection: 'column' },
  cell: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  ring: { padding: 4, borderWidth: 4, borderRadius: 35, borderColor: white },
  disc: { width: 50, height: 50, borderRadius: 25, backgroundColor: white },
  off: { opacity: 0.5 },
  zoom: { position: 'absolute', width: 240 },
  above: { bottom: '100%', left: '50%', marginLeft: -120 },
  beside: { right: '100%', bottom: 10 },
});
