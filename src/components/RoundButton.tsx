/*
 * Draws a round icon button, on request with a label in a bubble beside it. A labelled button is
 * first laid out unseen and measured in the window, then shown with its bubble on the side that
 * faces the middle. Without a label the bare button is returned and nothing is measured.
 */
import { useRef, useState } from 'react';
import { Pressable, StyleSheet, useWindowDimensions, View } from 'react-native';
import type { IconName } from '~/headless/Glyph';
import { Icon } from './Icon';
import { Text } from './Text';
import { setTestID } from './testIds';
import { type ThemeColor, theme } from './theme';

interface RoundButtonProps {
  icon?: IconName;
  color?: ThemeColor;
  size?: number;
  iconSize?: number;
  onPress?: () => void;
  /** Shown in a bubble beside the button, towards the middle of the window. */
  label?: string;
  testID?: string;
  /** The name for screen readers, if there is no label. */
  'aria-label'?: string;
  'aria-expanded'?: boolean;
}

export function RoundButton({
  icon,
  color = 'main',
  size = 50,
  iconSize = 20,
  onPress,
  label,
  testID,
  'aria-label': name = label,
  ...rest
}: RoundButtonProps) {
  const { width } = useWindowDimensions();
  const ref = useRef<View>(null);
  // Undefined until the button has been measured. Until then the labelled view has an opacity of
  // 0, so nobody sees the bubble change sides.
  const [side, setSide] = useState<'left' | 'right'>();
  // Compares the button's centre with the middle of the window. In a window 400 wide, a button of
  // 50 at x = 330 has its centre at 355, beyond 200, so the bubble goes left; at x = 20 the centre
  // is 45, and it goes right. The first answer is kept, because reversing the row can move the
  // button itself, and a later layout could then flip it back.
  const decide = () =>
    ref.current?.measureInWindow((x, _y, ownWidth) =>
      setSide(current => current ?? (x + ownWidth / 2 > width / 2 ? 'left' : 'right')),
    );
  const button = (
    <Pressable
      ref={ref}
      role="button"
      {...setTestID(testID)}
      aria-label={name}
      {...rest}
      onPress={() => onPress?.()}
      style={[styles.button, { width: size, height: size, backgroundColor: theme.colors[color] }]}
    >
      {icon && <Icon name={icon} size={iconSize} color="grey300" />}
    </Pressable>
  );
  if (!label) return button;
  return (
    <View
      onLayout={decide}
      style={[styles.labelled, side === 'left' && styles.reverse, { opacity: side ? 1 : 0 }]}
    >
      {button}
      <View style={styles.bubble}>
        <Text type="body2" color="white" numberOfLines={1}>
          {label}
        </Text>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  button: {
    zIndex: 999,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 50,
    boxShadow: '0 2px 6px rgba(0, 0, 0, 0.3)',
  },
  labelled: { flexDirection: 'row', alignItems: 'center' },
  reverse: { flexDirection: 'row-reverse' },
  bubble: {
    justifyContent: 'center',
    height: 40,
    maxWidth: 200,
    marginHorizontal: 10,
    paddingHorizontal: 10,
    borderRadius: 6,
    backgroundColor: theme.colors.grey500,
  },
});
