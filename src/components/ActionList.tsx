/*
 * Shows the actions as a menu that slides up over a dimmed backdrop. The parent owns `isOpen` and
 * changes it when `onClose` or `onChoose` asks for it; the list itself keeps just `isShown`, which
 * holds it mounted while it slides back. One animated value, running from 0 to 1, drives the
 * opacity of backdrop and panel as well as the panel's position.
 */
import { useEffect, useRef, useState } from 'react';
import { Animated, Easing, Pressable, ScrollView, StyleSheet } from 'react-native';
import { useDialogFocus, useEscape } from '~/device/focus/dialogFocus';
import { usePressElsewhere } from '~/device/pressElsewhere';
import type { IconName } from '~/headless/Glyph';
import { useArrival } from '~/headless/useArrival';
import { Choice } from '~/kit/inputs/Choice';
import { Icon } from './Icon';
import { Text } from './Text';
import { theme } from './theme';

/**
 * One entry of the list. Its `value` is handed to `onChoose` and also serves as the React key.
 */
export interface FooterAction {
  label: string;
  /** Unique among the actions. */
  value: string;
  icon?: IconName;
}

interface ActionListProps {
  actions: FooterAction[];
  isOpen: boolean;
  /** The list opens above the footer. */
  footerHeight: number;
  /**
   * The list doesn't close itself after a choice: the parent has to set `isOpen` to false here as
   * well.
   */
  onChoose: (value: string) => void;
  onClose: () => void;
}

/** The actions of a footer. The list stays on the screen until it has slid back. */
export function ActionList(props: ActionListProps) {
  const { isOpen, onClose } = props;
  const [isShown, setShown] = useState(false);
  const progress = useRef(new Animated.Value(0)).current;
  useArrival(progress, Number(isOpen));
  useEffect(() => {
    if (isOpen) setShown(true);
    // Starting a new animation stops the running one, whose callback then fires. If the list is
    // reopened while it slides back, that old callback would clear `isShown`, and the next closing
    // would skip its slide.
    let isLatest = true;
    Animated.timing(progress, {
      toValue: Number(isOpen),
      duration: 500,
      // The list can be read almost at once.
      easing: Easing.out(Easing.cubic),
      useNativeDriver: false,
    }).start(() => {
      // The animation also ends when the screen is hidden.
      if (isLatest && !isOpen) setShown(false);
    });
    return () => {
      isLatest = false;
    };
  }, [isOpen, progress]);
  // It opens together with the press, or a quick second one would reach what lies below.
  if (!isOpen && !isShown) return null;

  // Removes the list at once instead of letting it slide back, as it does after Escape or a
  // choice. The effect still brings `progress` back to 0.
  function dismiss() {
    onClose();
    setShown(false);
  }
  return (
    <>
      <Animated.View
        style={[styles.backdrop, { opacity: progress, pointerEvents: isOpen ? 'auto' : 'none' }]}
      >
        <Pressable aria-hidden tabIndex={-1} onPress={dismiss} style={StyleSheet.absoluteFill} />
      </Animated.View>
      <Panel {...props} progress={progress} onPressElsewhere={dismiss} />
    </>
  );
}

/** Slides up from behind the footer. */
function Panel({
  actions,
  isOpen,
  footerHeight,
  onChoose,
  onClose,
  onPressElsewhere,
  progress,
}: ActionListProps & { onPressElsewhere: () => void; progress: Animated.Value }) {
  const ref = useRef(null);
  useDialogFocus(ref, { liesOverAll: false });
  useEscape(ref, onClose);
  // While the list slides back no handler is passed, so a press elsewhere doesn't cut the slide
  // short.
  usePressElsewhere(ref, isOpen ? onPressElsewhere : undefined);
  const distance = footerHeight + 4;
  // With a footer 60 high the distance is 64, so the panel's lower edge moves from -32, behind the
  // footer, to 64, which leaves a gap of 4 above it.
  const bottom = progress.interpolate({ inputRange: [0, 1], outputRange: [-distance / 2, distance] });
  return (
    <Animated.View
      ref={ref}
      role="menu"
      tabIndex={-1}
      style={[styles.panel, { bottom, opacity: progress, pointerEvents: isOpen ? 'auto' : 'none' }]}
    >
      <ScrollView
        dataSet={{ showsMore: '' }}
        showsVerticalScrollIndicator={false}
        contentContainerStyle={styles.content}
      >
        {actions.map(({ label, value, icon }, index) => (
          <Choice
            key={value}
            role="menuitem"
            disabled={!isOpen}
            onPress={() => onChoose(value)}
            style={[styles.action, index > 0 && styles.separated]}
          >
            {icon && <Icon name={icon} color="main" size={26} style={styles.icon} />}
            <Text style={styles.label}>{label}</Text>
          </Choice>
        ))}
      </ScrollView>
    </Animated.View>
  );
}

/**
 * Backdrop and panel share the index 1000, so the panel, rendered later, lies on top. The footer's
 * bar has 1001 and covers both, which keeps its button within reach.
 */
const styles = StyleSheet.create({
  backdrop: { ...StyleSheet.absoluteFill, zIndex: 1000, backgroundColor: 'rgba(0, 0, 0, 0.4)' },
  panel: {
    position: 'absolute',
    right: 10,
    left: 10,
    zIndex: 1000,
    outlineWidth: 0,
    maxHeight: '70%',
    borderRadius: 4,
    backgroundColor: theme.colors.white,
  },
  content: { paddingVertical: 8, paddingHorizontal: 24 },
  action: { flexDirection: 'row', alignItems: 'center', minHeight: 48, paddingVertical: 8 },
  separated: { borderTopWidth: 1, borderColor: theme.colors.grey300 },
  icon: { marginRight: 11 },
  label: { flexShrink: 1 },
});
