import { type ReactNode, useMemo, useRef, useState } from 'react';
import { Animated, PanResponder, Pressable, ScrollView, StyleSheet, View } from 'react-native';
import { useArrival } from '~/headless/useArrival';
import { useTranslation } from '~/i18n';
import { setTestID, testIds } from '../testIds';
import { theme } from '../theme';
import { getRest } from './getRest';

export interface Opening {
  /** 0 while the sheet is closed, 1 when it is open. */
  progress: Animated.AnimatedInterpolation<number>;
  isOpen: boolean;
}

interface Props {
  /** The height of the closed sheet, and by how much it grows. */
  height: { closed: number; open: number };
  /** How far the sheet must be drawn before it opens. */
  threshold?: number;
  renderComponent: (opening: Opening) => ReactNode;
  /** Drawn directly under the sheet. */
  renderFooter?: () => ReactNode;
  children?: ReactNode;
}

/** A sheet at the top that is drawn down by its handle. What lies under it moves down with it. */
export function CollapsibleSheet({ height, threshold, renderComponent, renderFooter, children }: Props) {
  const { closed, open } = height;
  const { t } = useTranslation();
  const [isOpen, setOpen] = useState(false);
  const [sheetHeight] = useState(() => new Animated.Value(closed));
  const getHeight = (opens: boolean) => (opens ? closed + open : closed);
  useArrival(sheetHeight, getHeight(isOpen));
  const rest = useRef(100);
  /** The browser reports a press of the handle after each drag that ends on it. */
  const isDragged = useRef(false);

  const spring = (opens: boolean) => {
    setOpen(opens);
    Animated.spring(sheetHeight, {
      toValue: getHeight(opens),
      bounciness: 0,
      useNativeDriver: false,
    }).start();
  };
  const latest = useRef(spring);
  latest.current = spring;

  const drag = useMemo(() => {
    const release = (_: unknown, { dy }: { dy: number }) => {
      if (!isDragged.current) return;
      const next = getRest(rest.current, dy, { closed, open, threshold });
      rest.current = next.rest;
      latest.current(next.isOpen);
    };
    return PanResponder.create({
      // From the start, since a fast finger has left the bar with its first move.
      onStartShouldSetPanResponderCapture: () => {
        isDragged.current = false;
        return true;
      },
      onPanResponderMove: (_, { dy }) => {
        isDragged.current ||= dy !== 0;
        if (rest.current + dy > closed) sheetHeight.setValue(rest.current + dy);
      },
      onPanResponderRelease: release,
      onPanResponderTerminate: release,
    });
  }, [closed, open, threshold, sheetHeight]);

  const progress = sheetHeight.interpolate({ inputRange: [closed, closed + open], outputRange: [0, 1] });
  return (
    // A window that is lower than the open sheet scrolls.
    <ScrollView contentContainerStyle={[styles.container, { minHeight: closed + open }]}>
      <Animated.View style={[styles.sheet, !renderFooter && styles.edge, { height: sheetHeight }]}>
        {renderComponent({ progress, isOpen })}
        <View {...drag.panHandlers} style={styles.bar}>
          <Pressable
            {...setTestID(testIds.calendar.dragger)}
            role="button"
            aria-label={t('components:BottomTab.calendar')}
            aria-expanded={isOpen}
            onPress={() => {
              if (!isDragged.current) spring(!isOpen);
              isDragged.current = false;
            }}
            style={styles.handle}
          >
            <View style={styles.target} />
          </Pressable>
        </View>
      </Animated.View>
      <Animated.View style={[styles.below, { marginTop: sheetHeight }]}>
        {renderFooter && <View style={styles.footer}>{renderFooter()}</View>}
        {children}
      </Animated.View>
    </ScrollView>
  );
}

const corners = { borderBottomLeftRadius: 6, borderBottomRightRadius: 6 };

const styles = StyleSheet.create({
  container: { height: '100%' },
  sheet: {
    position: 'absolute',
    top: 0,
    left: 0,
    right: 0,
    zIndex: 200,
    overflow: 'hidden',
    backgroundColor: theme.colors.white,
  },
  edge: { ...corners, boxShadow: '0 4px 3.84px rgba(0, 0, 0, 0.25)' },
  /** Otherwise a drag would scroll the page or select texts. */
  bar: {
    position: 'absolute',
    bottom: 0,
    left: 0,
    right: 0,
    zIndex: 2,
    alignItems: 'center',
    height: 20,
    backgroundColor: theme.colors.white,
    userSelect: 'none',
    ...({ touchAction: 'none' } as object),
  },
  handle: { width: '40%', height: 4, margin: 6, borderRadius: 2, backgroundColor: theme.colors.grey300 },
  /** The whole bar, and nothing of what lies above it. */
  target: { position: 'absolute', top: -6, bottom: -10, left: '-75%', right: '-75%' },
  below: { flex: 1 },
  footer: { ...corners, backgroundColor: theme.colors.white },
});
