/*
 * Draws a count in white on a coloured circle, whose radius is half its size of 22, and shortens
 * what wouldn't fit: 9 stays "9", while 10 becomes "9+".
 */
import { StyleSheet, View } from 'react-native';
import { Text } from '~/components';
import { type ThemeColor, theme } from '~/components/theme';

interface CountBadgeProps {
  count: number;
  background?: ThemeColor;
}

export const CountBadge = ({ count, background = 'red500' }: CountBadgeProps) => (
  <View style={[styles.badge, { backgroundColor: theme.colors[background] }]}>
    <Text type="label" color="white">
      {count > 9 ? '9+' : count}
    </Text>
  </View>
);

const styles = StyleSheet.create({
  badge: { alignItems: 'center', justifyContent: 'center', width: 22, height: 22, borderRadius: 11 },
});
