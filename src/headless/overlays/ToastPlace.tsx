import { type ReactNode, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { useClearOfButtons } from '~/device/clearOfButtons';
import { useKeyboardHeight } from '~/device/keyboard';
import { Portal } from './Portal';

interface ToastPlaceProps {
  /** The distance to the lower edge, so that the footer stays visible. */
  bottom: number;
  /** The toast has a button of its own. Otherwise presses go to what lies below the toast. */
  hasButton?: boolean;
  /** The toast tells nothing that must be read. So it hides while a button has unfolded its actions there. */
  isBrief?: boolean;
  children?: ReactNode;
}

/** Shows a toast at the bottom in the middle, also over a dialog that opens later. */
export const ToastPlace = (props: ToastPlaceProps) => (
  <Portal>
    <Place {...props} />
  </Portal>
);

function Place({ bottom, hasButton = false, isBrief = false, children }: ToastPlaceProps) {
  const ref = useRef<View>(null);
  const keyboard = useKeyboardHeight();
  useClearOfButtons(ref, isBrief);
  return (
    <View
      pointerEvents={hasButton ? 'box-none' : 'none'}
      style={[styles.place, { bottom: Math.max(bottom, keyboard + 10) }]}
    >
      <View ref={ref} style={styles.toast}>
        {children}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  place: { position: 'absolute', zIndex: 1, width: '100%', alignItems: 'center', paddingHorizontal: 10 },
  toast: { width: '100%', maxWidth: 480 },
});
