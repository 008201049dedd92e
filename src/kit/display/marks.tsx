import { View } from 'react-native';
import { Text } from '../primitives/Text';
import { createStylesheet, spacing } from '../theme';

/** A bar along the left edge of a list entry whose details are open beside the list. */
export const Focus = ({ isVisible }: { isVisible?: boolean }) => isVisible && <View style={styles.focus} />;

/** A count on the top right corner of its parent. */
export const NotificationBadge = ({ count }: { count: number }) => (
  <View style={styles.badge}>
    <Text color="white" style={styles.count}>
      {count > 10 ? '10+' : count}
    </Text>
  </View>
);

const styles = createStylesheet(({ colors }) => ({
  focus: {
    position: 'absolute',
    top: 0,
    bottom: 0,
    left: 0,
    zIndex: 9,
    width: 4,
    backgroundColor: colors.primary,
  },
  badge: {
    position: 'absolute',
    top: -5,
    right: 2,
    zIndex: 999,
    alignItems: 'center',
    justifyContent: 'center',
    height: 14,
    minWidth: 14,
    paddingHorizontal: spacing.s,
    borderRadius: 7,
    backgroundColor: colors.error,
  },
  count: { fontSize: 10, lineHeight: 12 },
}));
