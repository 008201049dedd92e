import type { ComponentProps } from 'react';
import { ScrollView, StyleSheet, View, type ViewStyle } from 'react-native';
import { useRoomForKeyboard } from '~/device/keyboard';

interface KeyboardInsetScrollViewProps extends ComponentProps<typeof ScrollView> {
  /** Points to keep free between the focused input and the on-screen keyboard. */
  additionalScrollHeight?: number;
}

/** A scroll view that keeps the focused input visible above the on-screen keyboard. */
export function KeyboardInsetScrollView({
  additionalScrollHeight = 0,
  style,
  children,
  ...rest
}: KeyboardInsetScrollViewProps) {
  const height = useRoomForKeyboard();
  const hidden = { scrollPaddingBottom: height + additionalScrollHeight } as ViewStyle;
  return (
    <ScrollView {...rest} style={[hidden, style]}>
      {children}
      <View style={{ height }} />
    </ScrollView>
  );
}

/** The same for a whole screen. */
export const KeyboardAwareScrollView = (props: KeyboardInsetScrollViewProps) => (
  <KeyboardInsetScrollView additionalScrollHeight={20} contentContainerStyle={styles.screen} {...props} />
);

const styles = StyleSheet.create({ screen: { minHeight: '100%' } });
