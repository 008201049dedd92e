import { useState } from 'react';
import {
  type LayoutChangeEvent,
  Pressable,
  ScrollView,
  StyleSheet,
  useWindowDimensions,
  View,
  type ViewStyle,
} from 'react-native';
import { useIsLow } from '~/device/window';
import type { IconName } from '~/headless/Glyph';
import { Unfolded } from '~/headless/overlays/Unfolded';
import { useIsTablet } from '~/hooks/useIsTablet';
import { type TextKey, useTranslation } from '~/i18n';
import type { WithParams } from '~/routing/RouteParams';
import { useNavigation } from '~/routing/useNavigation';
import type { ERoute } from '~/schema';
import { RoundButton } from './RoundButton';
import { Text } from './Text';
import { type ThemeColor, theme } from './theme';

type Opening = { [Name in ERoute]: { route: Name; onPress?: () => void } & WithParams<Name> }[ERoute];

/** An action of the dial: it opens a route or calls a handler, or both. */
type FloatButtonAction = {
  /** The key of a text, or a text that comes from a record. */
  label: TextKey | { text: string };
  icon: IconName;
  testID?: string;
} & (Opening | { route?: undefined; params?: undefined; onPress: () => void });

interface FloatButtonProps {
  /** Actions that the button unfolds; empty ones are dropped. Without any it calls `onPress`. */
  data?: (FloatButtonAction | null | undefined | false)[];
  icon?: IconName;
  onPress?: () => void;
  color?: ThemeColor;
  focusColor?: ThemeColor;
  position?: ViewStyle;
  /** Where the actions unfold: "up" unless the button is at the top. */
  dir?: 'up' | 'down';
  testID?: string;
  /** The name for screen readers; "Add" by default. */
  'aria-label'?: string;
}

/** The room to leave below the end of a list, so that the button covers nothing there. */
export const FLOAT_ROOM = 80;

/** The round button at the bottom of a list. If the screen has a footer, wrap the list and the button in a view above it. */
export function FloatButton({
  data = [],
  icon,
  onPress,
  color,
  focusColor = 'green700',
  position = { right: 10, bottom: 10 },
  dir,
  testID,
  'aria-label': name,
}: FloatButtonProps) {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const window = useWindowDimensions();
  const isTablet = useIsTablet();
  // There is no room for a column of actions.
  const isLow = useIsLow();
  const [isOpen, setOpen] = useState(false);
  const [side, setSide] = useState<'left' | 'right'>();
  const actions = data.filter(action => !!action);
  if (!onPress && !actions.length) return null;

  /** The labels stand towards the middle of the window. Their side is decided once. */
  function decide({ nativeEvent: { layout } }: LayoutChangeEvent) {
    const middle = layout.x + layout.width / 2;
    if (!side) setSide(middle > window.width / (isTablet ? 4 : 2) ? 'right' : 'left');
  }

  function run({ onPress, route, params }: FloatButtonAction) {
    onPress?.();
    if (route) navigation.navigate(route, params);
    setOpen(false);
  }

  const getLabel = ({ label }: FloatButtonAction) => (typeof label === 'string' ? t(label) : label.text);
  const isRight = side !== 'left';
  const isDown = dir === 'down';
  const title = name ?? t('commons:add');
  const main = (
    <RoundButton
      size={56}
      icon={actions.length ? (isOpen ? 'close' : 'plus') : icon}
      iconSize={36}
      color={isOpen ? focusColor : color}
      testID={testID}
      aria-label={isOpen ? t('commons:close') : title}
      aria-expanded={actions.length ? isOpen : undefined}
      onPress={actions.length ? () => setOpen(!isOpen) : onPress}
    />
  );
  return (
    <>
      {isOpen && (
        <Pressable aria-hidden tabIndex={-1} onPress={() => setOpen(false)} style={styles.backdrop} />
      )}
      <View
        onLayout={decide}
        style={[
          styles.dial,
          { alignItems: isRight ? 'flex-end' : 'flex-start' },
          position,
          isOpen && [isDown ? styles.toBottom : styles.toTop, isLow && styles.wide],
        ]}
      >
        {isDown && main}
        {isOpen && (
          <Unfolded aria-label={title} onClose={() => setOpen(false)} style={styles.unfolded}>
            <ScrollView
              ref={isDown ? undefined : showEnd}
              dataSet={{ showsMore: '' }}
              showsVerticalScrollIndicator={false}
              contentContainerStyle={[styles.actions, isLow && styles.columns]}
            >
              {actions.map((action, place) => (
                <View
                  key={place.toString()}
                  style={[styles.action, isLow && styles.column, isRight && styles.reverse]}
                >
                  <RoundButton
                    size={56}
                    icon={action.icon}
                    iconSize={28}
                    testID={action.testID}
                    aria-label={getLabel(action)}
                    onPress={() => run(action)}
                  />
                  <Pressable
                    dataSet={{ pressable: '' }}
                    aria-hidden
                    tabIndex={-1}
                    onPress={() => run(action)}
                    style={styles.bubble}
                  >
                    <Text type="caption" color="white">
                      {getLabel(action)}
                    </Text>
                  </Pressable>
                </View>
              ))}
            </ScrollView>
          </Unfolded>
        )}
        {!isDown && main}
      </View>
    </>
  );
}

/** The actions beside the button are the first that the user sees. */
const showEnd = (list: ScrollView | null) => list?.scrollToEnd({ animated: false });

const styles = StyleSheet.create({
  backdrop: { ...StyleSheet.absoluteFill, zIndex: 998, backgroundColor: 'rgba(0, 0, 0, 0.5)' },
  dial: { position: 'absolute', zIndex: 999, gap: 4, pointerEvents: 'box-none' },
  /** The open actions have the whole height, and scroll if they need more. */
  toTop: { top: 10, justifyContent: 'flex-end' },
  toBottom: { bottom: 10 },
  wide: { left: 10 },
  unfolded: { flexShrink: 1, maxWidth: '100%' },
  actions: { gap: 4 },
  columns: { flexDirection: 'row-reverse', flexWrap: 'wrap' },
  column: { width: 264 },
  action: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  reverse: { flexDirection: 'row-reverse' },
  bubble: {
    maxWidth: 200,
    paddingVertical: 8,
    paddingHorizontal: 12,
    borderRadius: 4,
    backgroundColor: theme.colors.grey500,
  },
});
