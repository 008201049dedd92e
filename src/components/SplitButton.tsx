/*
 * Shows a small button that opens a menu of options in a portal. The portal itself keeps track of
 * whether it is open; this component only tells it to show or hide through a ref. Pressing the
 * button shows the menu, and choosing an option hides it and runs the option's action shortly
 * afterwards.
 */
import { useRef } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import type { IconName } from '~/headless/Glyph';
import { TouchTarget } from '~/headless/TouchTarget';
import { useTranslation } from '~/i18n';
import { Choice } from '~/kit/inputs/Choice';
import { Icon, type IconTheme } from './Icon';
import { CustomPortal, type CustomPortalHandle } from './overlays/CustomPortal';
import { CustomPortalPosition } from './overlays/placePortal';
import { Text } from './Text';
import { type ThemeColor, theme } from './theme';

interface SplitButtonOption {
  label: string;
  icon?: IconName;
  /**
   * Handed to `Icon` along with `icon`, and without effect if the option has no icon.
   */
  iconSet?: IconTheme;
  onPress: () => void;
}

interface SplitButtonProps {
  /**
   * An empty list still gives a button, with an empty menu behind it. A caller with nothing to
   * offer has to leave the whole component out.
   */
  options?: SplitButtonOption[];
  icon?: IconName;
  backgroundColor?: ThemeColor;
  position?: CustomPortalPosition;
}

/** A small button that opens a list of options. */
export function SplitButton({
  options = [],
  icon = 'dots-horizontal',
  backgroundColor = 'grey300',
  position = CustomPortalPosition.BOTTOM_RIGHT,
}: SplitButtonProps) {
  const { t } = useTranslation();
  const portal = useRef<CustomPortalHandle>(null);

  /** Closes the list first, so that the option can open a dialog. */
  function choose(option: SplitButtonOption) {
    portal.current?.hide();
    // The 10 ms let the hiding begin before the action runs; called directly, the action would run
    // in the same turn as `hide`. The timer is not cleared on unmount, so the action still runs if
    // this button has gone by then, and must not depend on it being on screen.
    setTimeout(() => option.onPress(), 10);
  }

  return (
    <CustomPortal
      ref={portal}
      fullScreen={false}
      position={position}
      renderHeader={ref => (
        <Pressable
          ref={ref}
          role="button"
          aria-label={t('commons:more')}
          aria-haspopup="menu"
          onPress={() => portal.current?.show()}
          style={[styles.button, { backgroundColor: theme.colors[backgroundColor] }]}
        >
          <TouchTarget />
          {icon && <Icon name={icon} color="grey700" />}
        </Pressable>
      )}
    >
      <View role="menu">
        {options.map((option, place) => (
          <Choice key={place.toString()} role="menuitem" onPress={() => choose(option)} style={styles.option}>
            {option.icon && <Icon name={option.icon} from={option.iconSet} size={16} style={styles.icon} />}
            <Text>{option.label}</Text>
          </Choice>
        ))}
      </View>
    </CustomPortal>
  );
}

const styles = StyleSheet.create({
  button: {
    alignItems: 'center',
    justifyContent: 'center',
    width: 35,
    height: 35,
    marginLeft: 6,
    borderRadius: 5,
  },
  option: { flexDirection: 'row', alignItems: 'center', minHeight: 48, paddingHorizontal: 12 },
  icon: { marginRight: 12 },
});
