/*
 * Lays a box over the screen, directly under an anchor element, and measures that anchor to place
 * it. Presses outside and the Escape key are passed on through `onClose`. The box doesn't close
 * itself: the caller owns `isOpen` and has to set it to false.
 */
import { type ReactNode, type RefObject, useRef } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Overlay } from '~/headless/overlays/Overlay';
import { useAnchored } from '~/headless/overlays/useAnchored';
import { colors } from '~/kit/theme';

interface Props {
  anchorRef: RefObject<View | null>;
  isOpen: boolean;
  onClose: () => void;
  children: ReactNode;
  /** Darkens what lies behind. */
  isDimmed?: boolean;
  /** Style of the box. */
  style?: StyleProp<ViewStyle>;
}

/** A box below an element, as wide as that. */
export function DropDown({ isOpen, ...rest }: Props) {
  // Box is mounted anew for each opening, so its ref and hooks exist only while it is shown.
  return isOpen && <Box {...rest} />;
}

function Box({ anchorRef, onClose, children, isDimmed, style }: Omit<Props, 'isOpen'>) {
  const contentRef = useRef<View>(null);
  const anchored = useAnchored({
    anchorRef,
    contentRef,
    shown: 1,
    // An anchor at y 100 with height 48, in a layer of height 800, gives top 148 and a height of
    // at most 652, which ends at the layer's lower edge.
    place: ({ x, y, width, height }, layer) => ({
      left: x,
      top: y + height,
      width,
      maxHeight: layer.height - y - height,
    }),
  });
  return (
    <Overlay onPressOutside={onClose} onEscape={onClose} style={isDimmed && styles.dimmed}>
      <View ref={contentRef} style={[styles.box, anchored.style, style]}>
        {children}
      </View>
    </Overlay>
  );
}

const styles = StyleSheet.create({
  dimmed: { backgroundColor: 'rgba(0, 0, 0, 0.25)' },
  box: { position: 'absolute', backgroundColor: colors.white, boxShadow: '0 2px 8px rgba(0, 0, 0, 0.25)' },
});
