/*
 * Draws the menu's panel in an overlay and slides it in once, when it is mounted. A press outside
 * and Escape only call `onClose`, so the panel stays until the parent stops rendering it, and then
 * goes without an animation.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { Animated, Easing, ScrollView, StyleSheet } from 'react-native';
import { theme } from '~/components/theme';
import { Overlay } from '~/headless/overlays/Overlay';
import { useArrival } from '~/headless/useArrival';
import { useTranslation } from '~/i18n';

/**
 * Both the panel's width and its starting offset: at -250 it lies just outside the left edge.
 */
const WIDTH = 250;

/** The menu's panel, which slides in from the left on top of everything else. */
export function Drawer({ onClose, children }: { onClose: () => void; children?: ReactNode }) {
  const { t } = useTranslation('components');
  // Kept in state so that a render during the slide goes on with the same value.
  const [left] = useState(() => new Animated.Value(-WIDTH));
  useArrival(left, 0);
  useEffect(() => {
    // `left` is a layout property, which the native driver can't animate.
    Animated.timing(left, {
      toValue: 0,
      duration: 200,
      easing: Easing.out(Easing.cubic),
      useNativeDriver: false,
    }).start();
  }, [left]);
  return (
    <Overlay label={t('Drawer.menu')} onPressOutside={onClose} onEscape={onClose} style={styles.backdrop}>
      <Animated.View style={[styles.drawer, { left }]}>
        {/* On small phones the menu can end in the gap above the logout. */}
        <ScrollView dataSet={{ showsMore: 96 }} contentContainerStyle={styles.content}>
          {children}
        </ScrollView>
      </Animated.View>
    </Overlay>
  );
}

const styles = StyleSheet.create({
  backdrop: { backgroundColor: 'rgba(0, 0, 0, 0.5)' },
  drawer: {
    position: 'absolute',
    top: 0,
    bottom: 0,
    width: WIDTH,
    backgroundColor: theme.colors.black,
  },
  content: { minHeight: '100%', padding: 20 },
});
