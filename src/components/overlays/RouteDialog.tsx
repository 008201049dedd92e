import { useIsFocused } from '@react-navigation/native';
import { type ReactNode, useRef } from 'react';
import { Pressable, ScrollView, StyleSheet, View } from 'react-native';
import { useCovered, useDialogFocus, useEscape } from '~/device/focus/dialogFocus';
import { useRoomForKeyboard } from '~/device/keyboard';
import type { IconName } from '~/headless/Glyph';
import { ActionFooter } from '../ActionFooter';
import { Icon } from '../Icon';
import { Row } from '../Stack';
import { Text } from '../Text';
import { theme } from '../theme';

interface RouteDialogProps {
  title: string;
  icon: IconName;
  onCancel: () => void;
  onSave: () => void;
  isSaving: boolean;
  /** Its values can only be read. */
  isLocked?: boolean;
  children: ReactNode;
}

/**
 * A form over the darkened screen below. It is drawn in its route, not above all screens as other dialogs are, so that
 * it can open further screens.
 */
export function RouteDialog({ title, icon, isSaving, isLocked, children, ...actions }: RouteDialogProps) {
  const { onCancel, onSave } = actions;
  const ref = useRef<View>(null);
  const isOnTop = useIsFocused();
  const paddingBottom = MARGIN + useRoomForKeyboard();
  useDialogFocus(ref, { isShown: isOnTop });
  useCovered(ref, !isOnTop);
  useEscape(ref, onCancel);
  return (
    <View
      ref={ref}
      role="dialog"
      aria-modal
      aria-label={title}
      tabIndex={-1}
      style={[styles.layer, { paddingBottom }]}
    >
      <Pressable aria-hidden tabIndex={-1} onPress={onCancel} style={styles.backdrop} />
      <View style={styles.card}>
        <Row style={styles.header}>
          <Icon name={icon} size={30} />
          <Text role="heading" style={styles.title}>
            {title}
          </Text>
        </Row>
        <ScrollView contentContainerStyle={styles.fields} keyboardShouldPersistTaps="handled">
          {children}
        </ScrollView>
        <ActionFooter
          isModal
          isSubmitDisabled={isLocked}
          loading={isSaving}
          onCancel={onCancel}
          onSubmit={onSave}
        />
      </View>
    </View>
  );
}

/** What stays free around the card. */
const MARGIN = 10;

const styles = StyleSheet.create({
  layer: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: MARGIN, outlineWidth: 0 },
  backdrop: { ...StyleSheet.absoluteFill, cursor: 'auto', backgroundColor: 'rgba(0, 0, 0, 0.4)' },
  card: {
    flexShrink: 1,
    width: '100%',
    maxWidth: 720,
    paddingVertical: 15,
    borderRadius: 6,
    backgroundColor: theme.colors.white,
  },
  header: { gap: 10, paddingHorizontal: 20 },
  title: { flexShrink: 1 },
  /** The label of the first field stands over its edge, and higher with large texts. */
  fields: { gap: 20, paddingTop: 20, paddingHorizontal: 20, paddingBottom: 10 },
});
