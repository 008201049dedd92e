/*
 * Shows its children in a sheet at the bottom of an overlay. The open state lives in useOpening; a
 * parent changes it through the ref, and a press outside or Escape ends in the same hide unless
 * onDismiss is given.
 */
import { type ReactNode, type Ref, useImperativeHandle } from 'react';
import { View } from 'react-native';
import { Overlay } from '~/headless/overlays/Overlay';
import { useOpening } from '~/headless/overlays/useOpening';
import { createStylesheet, hexToRGBA, spacing } from '../theme';

export interface ActionSheetHandle {
  show(): void;
  hide(): void;
}

interface ActionSheetProps {
  ref?: Ref<ActionSheetHandle>;
  children?: ReactNode;
  onOpen?: () => void;
  onClose?: () => void;
  /** Runs in place of closing, if somebody presses beside the sheet or Escape. */
  onDismiss?: () => void;
}

/** A sheet at the bottom of the screen. Its `ref` shows and hides it. */
export function ActionSheet({ ref, children, onOpen, onClose, onDismiss }: ActionSheetProps) {
  const { shown, show, hide } = useOpening({ onOpen, onClose });
  useImperativeHandle(ref, () => ({ show, hide }), [show, hide]);
  // The children are unmounted while the sheet is hidden, so state held inside them starts afresh
  // at the next opening.
  if (!shown) return null;
  // With onDismiss the sheet stays open until the caller hides it through the ref.
  const dismiss = onDismiss ?? hide;
  return (
    <Overlay onPressOutside={dismiss} onEscape={dismiss} style={styles.backdrop}>
      <View style={styles.sheet}>{children}</View>
    </Overlay>
  );
}

const styles = createStylesheet(({ colors }) => ({
  backdrop: { justifyContent: 'flex-end', backgroundColor: hexToRGBA('black', 25) },
  sheet: {
    maxHeight: '90%',
    padding: spacing.xl,
    paddingBottom: spacing.xxl,
    borderTopLeftRadius: 4,
    borderTopRightRadius: 4,
    backgroundColor: colors.white,
    boxShadow: '0 2px 2.62px rgba(0, 0, 0, 0.23)',
  },
}));
