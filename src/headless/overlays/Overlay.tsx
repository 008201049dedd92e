import { type ReactNode, useRef } from 'react';
import { Pressable, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { useDialogFocus, useEscape } from '~/device/focus/dialogFocus';
import { useRoomForKeyboard } from '~/device/keyboard';
import { Portal, useIsScreenShown } from './Portal';

interface OverlayProps {
  children?: ReactNode;
  /** Called when somebody presses beside the content. */
  onPressOutside?: () => void;
  onEscape?: () => void;
  /** The name for screen readers. */
  label?: string;
  style?: StyleProp<ViewStyle>;
}

/**
 * Covers the whole screen above the on-screen keyboard. Nothing below can be pressed, focused or read by a screen reader.
 */
export const Overlay = (props: OverlayProps) => (
  <Portal>
    <Layer {...props} />
  </Portal>
);

function Layer({ children, onPressOutside, onEscape, label, style }: OverlayProps) {
  const ref = useRef<View>(null);
  const bottom = useRoomForKeyboard();
  const isShown = useIsScreenShown();
  useDialogFocus(ref, { isShown });
  useEscape(ref, onEscape);
  return (
    <View
      ref={ref}
      role="dialog"
      aria-modal
      aria-label={label}
      tabIndex={-1}
      style={[styles.layer, { bottom }, style]}
    >
      <Pressable aria-hidden tabIndex={-1} onPress={onPressOutside} style={styles.backdrop} />
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, outlineWidth: 0 },
  backdrop: { ...StyleSheet.absoluteFill, cursor: 'auto' },
});
