/*
 * Draws a tinted banner with an icon, a title and an optional text button. The type picks one
 * entry of a table, and that entry's theme colour goes to the icon, the title, the button and,
 * through `hexToRGBA`, the background. No state is kept here: showing, hiding and timing are left
 * to whoever renders it.
 */
import { type StyleProp, View, type ViewStyle } from 'react-native';
import type { IconName } from '~/headless/Glyph';
import { Button } from '../display/Button';
import { Icon } from '../primitives/Icon';
import { Text } from '../primitives/Text';
import { type ColorName, createStylesheet, hexToRGBA, spacing } from '../theme';

export type NotificationType = 'success' | 'info' | 'error' | 'warning';

export interface NotificationProps {
  title: string;
  type?: NotificationType;
  /**
   * The button needs both this and `onActionPress`; an empty label counts as none.
   */
  actionLabel?: string;
  onActionPress?: () => void;
  /** Shows a spinner in the action's button, which can't be pressed meanwhile. */
  loading?: boolean;
  style?: StyleProp<ViewStyle>;
}

const looks: Record<NotificationType, { icon: IconName; color: ColorName }> = {
  success: { icon: 'check-circle-outline', color: 'primary' },
  info: { icon: 'info-outline', color: 'info' },
  error: { icon: 'error', color: 'error' },
  warning: { icon: 'warning-amber', color: 'warning' },
};

/** A banner in the colours of its type. */
export function Notification({
  title,
  type = 'warning',
  actionLabel,
  onActionPress,
  loading = false,
  style,
}: NotificationProps) {
  // The default parameter covers only undefined. A null or an unknown type that arrives at run
  // time finds no entry and looks like a warning.
  const { icon, color } = looks[type] ?? looks.warning;
  return (
    <View role="alert" style={[styles.banner, { backgroundColor: hexToRGBA(color, 20) }, style]}>
      <Icon name={icon} color={color} size={24} />
      <Text typography="body2" color={color} style={styles.title}>
        {title}
      </Text>
      {!!actionLabel && onActionPress && (
        <Button type="text" color={color} loading={loading} onPress={onActionPress}>
          {actionLabel}
        </Button>
      )}
    </View>
  );
}

const styles = createStylesheet(() => ({
  banner: { flexDirection: 'row', alignItems: 'center', gap: spacing.lg, padding: 12, borderRadius: 4 },
  title: { flex: 1 },
}));
