import { memo, useEffect, useRef } from 'react';
import { Animated, Easing, StyleSheet, View } from 'react-native';
import { ownColour } from '~/headless/ownColour';
import { useArrival } from '~/headless/useArrival';
import { Row } from './Stack';
import { Text } from './Text';
import { type ThemeColor, theme } from './theme';

interface ProgressBarProps {
  current: number;
  total: number;
  label?: string;
  subtext?: string;
  color?: ThemeColor;
  labelColor?: ThemeColor;
}

/** The bar is always filled to this percentage, so that its colour can be seen. */
const LEAST = 3;

/**
 * How much is done. Screen readers only read out its texts: of a progress bar in a card they would say the number that is
 * done, and nothing else.
 */
export const ProgressBar = memo(function ProgressBar({
  current,
  total,
  label,
  subtext,
  color = 'main',
  labelColor = 'grey500',
}: ProgressBarProps) {
  const percent = total > 0 ? Math.min(100, Math.max(LEAST, (current / total) * 100)) : LEAST;
  const width = useRef(new Animated.Value(LEAST)).current;
  useArrival(width, percent);
  useEffect(() => {
    Animated.timing(width, {
      toValue: percent,
      duration: 500,
      easing: Easing.ease,
      useNativeDriver: false,
    }).start();
  }, [percent, width]);
  return (
    <View style={styles.bar}>
      {(!!label || !!subtext) && (
        <Row justify="space-between">
          <Text type="label" color={labelColor} testID="progress-label">
            {label}
          </Text>
          <Text type="label" color={labelColor} testID="progress-sublabel">
            {subtext}
          </Text>
        </Row>
      )}
      <View style={styles.track}>
        <Animated.View
          {...ownColour}
          style={[
            styles.fill,
            {
              backgroundColor: theme.colors[color] ?? theme.colors.main,
              width: width.interpolate({ inputRange: [0, 100], outputRange: ['0%', '100%'] }),
            },
          ]}
        />
      </View>
    </View>
  );
});

const styles = StyleSheet.create({
  bar: { width: '100%' },
  track: { height: 8, marginTop: 5, borderRadius: 4, backgroundColor: theme.colors.light },
  fill: { height: 8, borderRadius: 4 },
});
