/*
 * Draws placeholder shapes for content that is still loading, one or several at a time, or
 * arranged as a card. Each shape is a view in the base colour with a second one of the same
 * measures in the highlight colour inside it. The caller's `style` and other view props reach only
 * the outer one.
 */
import { StyleSheet, View, type ViewProps, type ViewStyle } from 'react-native';
import { Card } from './Card';
import { Row } from './Stack';
import { type ThemeColor, theme } from './theme';

/**
 * A number, or a string that holds one, such as "40". Both go through `Number` before they are
 * used.
 */
type Points = number | `${number}`;

interface SkeletonProps extends ViewProps {
  type: 'square' | 'rectangle' | 'circle';
  size?: Points;
  color?: ThemeColor;
  highlightColor?: ThemeColor;
  /** The number of shapes. */
  rows?: Points;
  height?: Points;
  width?: Points;
  /** Takes the full width. */
  fill?: boolean;
}

/** A grey placeholder for content that is still loading. */
export function Skeleton({
  type,
  size = 40,
  color = 'grey500',
  highlightColor = 'grey200',
  rows = 1,
  height = 10,
  width = 10,
  fill = false,
  style,
  ...rest
}: SkeletonProps) {
  const side = Number(size);
  // Built anew at each call, so the change for `fill` below touches no shared style. A circle of
  // size 40 gets a radius of 20.
  const shape: ViewStyle = {
    square: { width: side, height: side },
    rectangle: { width: Number(width), height: Number(height), borderRadius: 3 },
    circle: { width: side, height: side, borderRadius: side / 2 },
  }[type];
  // Replaces the width of whichever type was chosen and leaves the height alone.
  if (fill) shape.width = '100%';
  // Only whole shapes are drawn: "2.7" rows give two, and 0 or something that is no number gives
  // none.
  return Array.from({ length: Math.trunc(Number(rows)) || 0 }, (_, index) => (
    <View key={index.toString()} {...rest} style={[shape, { backgroundColor: theme.colors[color] }, style]}>
      <View style={[shape, { backgroundColor: theme.colors[highlightColor] }]} />
    </View>
  ));
}

/** A placeholder for a card that is still loading. */
export const CardSkeleton = () => (
  <Card dir="column" style={styles.card}>
    <Row justify="space-between">
      <Skeleton type="rectangle" height={15} width={150} />
      <Skeleton type="rectangle" height={15} width={90} />
    </Row>
    <Row justify="space-between" style={styles.second}>
      <Skeleton type="rectangle" height={15} width={90} />
      <Skeleton type="rectangle" height={15} width={130} />
    </Row>
  </Card>
);

const styles = StyleSheet.create({ card: { marginBottom: 10 }, second: { marginTop: 5 } });
