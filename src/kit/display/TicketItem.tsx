/*
 * Shows a request as a compact row: the title, a line with number and status, and the extension
 * fields joined into one line of text. The status is written in its colour, after a dot of the
 * same colour. The row can be pressed only with a handler and while it isn't disabled, and the
 * same condition decides about the button role and the arrow at the end.
 */
import { View } from 'react-native';
import { Icon } from '../primitives/Icon';
import { Pressable } from '../primitives/Pressable';
import { Text } from '../primitives/Text';
import { colorValue, createStylesheet, hexToRGBA } from '../theme';

interface Props {
  title?: string;
  /** The number that users know. */
  ticketId?: string;
  status?: string;
  /**
   * A name of the colour table or a colour value, since it goes through `colorValue` and
   * `hexToRGBA`.
   */
  statusColor?: string;
  extensionFields?: string[];
  onPress?: () => void;
  disabled?: boolean;
}

/** A request in the card of an order. */
export function TicketItem({
  title,
  ticketId,
  status,
  statusColor,
  extensionFields = [],
  onPress,
  disabled,
}: Props) {
  const isEnabled = Boolean(onPress) && !disabled;
  // An empty string has to become grey as well, which `??` would let through. The dot gets the
  // result at 80 percent: `#FFEB3B` becomes `#FFEB3BCC`, as 80 percent of 255 is 204, or CC.
  const color = statusColor || 'grey500';
  return (
    <Pressable
      role={isEnabled ? 'button' : undefined}
      disabled={!isEnabled}
      onPress={onPress}
      style={styles.row}
    >
      <View style={styles.texts}>
        <Text typography="h7" numberOfLines={1} style={styles.title}>
          {title}
        </Text>
        <View style={styles.line}>
          {!!ticketId && (
            <Text typography="caption" style={styles.faint}>
              #{ticketId}
            </Text>
          )}
          {!!status && (
            <View style={styles.status}>
              <View style={[styles.dot, { backgroundColor: hexToRGBA(color, 80) }]} />
              <Text typography="caption" style={[styles.name, { color: colorValue(color) }]}>
                {status}
              </Text>
            </View>
          )}
        </View>
        {extensionFields.length > 0 && (
          <Text typography="caption" numberOfLines={1} style={styles.faint}>
            {extensionFields.join(' • ')}
          </Text>
        )}
      </View>
      {isEnabled && <Icon name="keyboard-arrow-right" size={20} color="grey400" />}
    </Pressable>
  );
}

/**
 * When number and status don't fit beside each other, `line` wraps and the status moves below the
 * number. There it can take the full width at most, and `name` shrinks so that a long status
 * breaks beside its dot instead of running out of the row.
 */
const styles = createStylesheet(({ spacing }) => ({
  row: { flexDirection: 'row', alignItems: 'center', minHeight: 48, paddingVertical: spacing.s },
  texts: { flex: 1, gap: spacing.s },
  line: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', gap: spacing.m },
  status: { flexDirection: 'row', alignItems: 'center', gap: spacing.m, maxWidth: '100%' },
  dot: { width: 8, height: 8, borderRadius: 4 },
  title: { color: hexToRGBA('black', 87) },
  name: { flexShrink: 1 },
  faint: { color: hexToRGBA('black', 60) },
}));
