/*
 * Draws a round button above the footer that either acts itself or unfolds a group of labelled
 * actions. The button keeps whether the group is open, and hands each action a `close` function,
 * so that choosing one folds the group again. The group is drawn through a portal and placed by
 * the same measures as the button.
 */
import { Children, cloneElement, isValidElement, type ReactNode, useState } from 'react';
import { View } from 'react-native';
import type { IconName } from '~/headless/Glyph';
import { getText } from '~/headless/getText';
import { Portal } from '~/headless/overlays/Portal';
import { Unfolded } from '~/headless/overlays/Unfolded';
import { useTranslation } from '~/i18n';
import { Icon } from '../primitives/Icon';
import { Pressable, type PressableProps } from '../primitives/Pressable';
import { Text } from '../primitives/Text';
import { createStylesheet, footerHeight, spacing } from '../theme';

/**
 * Also sets where the open group ends. The button starts at `footerHeight` + 10 and is 60 high, so
 * the group, at `footerHeight` + 60 + 10 + `spacing.m`, keeps one `spacing.m` of distance from it.
 */
const BUTTON_SIZE = 60;
/** Distance between the footer and the button. */
const ELEMENT_SPACE = 10;

/** The open group stands above the button. */
const getPortalStyle = () => ({
  right: spacing.m,
  bottom: footerHeight + BUTTON_SIZE + ELEMENT_SPACE + spacing.m,
});

interface FabButtonProps {
  /**
   * Without one, the button shows a plus if it has actions and a pencil if not. While the group is
   * open, a cross replaces any icon.
   */
  icon?: IconName;
  /**
   * Takes precedence over unfolding: if it is given, a press no longer opens the actions.
   */
  onPress?: () => void;
  /** Actions that a press on the button unfolds, each a `FabButton.Group`. */
  children?: ReactNode;
}

export function FabButton({ icon, onPress, children }: FabButtonProps) {
  const { t } = useTranslation('commons');
  const [open, setOpen] = useState(false);
  // Also serves as `close` for the group and its actions. Those exist only while `open` is true,
  // so from there it sets false, even if it is called twice before the next render.
  const toggle = () => setOpen(!open);
  // `toArray` gives the children keys and leaves out null and booleans, so an action may be
  // written behind a condition. The filter drops loose texts, which `cloneElement` can't take.
  const entries = Children.toArray(children).filter(child => isValidElement<GroupProps>(child));
  const ownIcon = icon ?? (entries.length ? 'plus' : 'pencil');
  return (
    <>
      <Circle
        aria-label={t(open ? 'close' : entries.length ? 'more' : 'edit')}
        aria-expanded={entries.length ? open : undefined}
        icon={open && entries.length ? 'close' : ownIcon}
        iconSize={40}
        onPress={onPress ?? (entries.length ? toggle : undefined)}
        style={styles.main}
      />
      {open && entries.length > 0 && (
        <Portal>
          <Unfolded aria-label={t('more')} onClose={toggle} style={[styles.group, getPortalStyle()]}>
            {entries.map(entry => cloneElement(entry, { close: toggle }))}
          </Unfolded>
        </Portal>
      )}
    </>
  );
}

/**
 * Here the children are the label of the action, not further actions.
 */
interface GroupProps extends FabButtonProps {
  /** Folds the actions again. The `FabButton` around them passes it. */
  close?: () => void;
}

/** One labelled action of the group. */
FabButton.Group = function Group({ icon = 'pencil', onPress, close, children }: GroupProps) {
  // The label lies beside the circle and doesn't react to a press, so the circle takes the same
  // text as its accessible name.
  return (
    <View style={styles.entry}>
      <Text typography="button" style={styles.label}>
        {children}
      </Text>
      <Circle
        aria-label={getText(children)}
        icon={icon}
        iconSize={30}
        onPress={() => {
          // The action runs before the group folds, and nothing waits for a promise it may return.
          onPress?.();
          close?.();
        }}
      />
    </View>
  );
};

/**
 * The caller's style comes after that of the circle, so it can add a position, as the main button
 * does, without losing the round shape.
 */
function Circle({ icon, iconSize, style, ...rest }: PressableProps & { icon: IconName; iconSize: number }) {
  return (
    <Pressable {...rest} style={[styles.circle, style]}>
      <Icon name={icon} size={iconSize} color="white" />
    </Pressable>
  );
}

/**
 * Half the button's size as radius, 30 of 60, is what makes it round.
 */
const styles = createStylesheet(({ colors }) => ({
  circle: {
    width: BUTTON_SIZE,
    height: BUTTON_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 0.5,
    borderColor: colors.grey300,
    borderRadius: BUTTON_SIZE / 2,
    backgroundColor: colors.primary,
    boxShadow: '0 2px 6px rgba(0, 0, 0, 0.3)',
  },
  main: { position: 'absolute', right: spacing.m, bottom: footerHeight + ELEMENT_SPACE },
  group: { position: 'absolute', alignItems: 'flex-end', gap: spacing.m },
  entry: { flexDirection: 'row', alignItems: 'center', gap: spacing.m },
  label: {
    paddingVertical: spacing.s,
    paddingHorizontal: spacing.m,
    borderRadius: 4,
    backgroundColor: colors.white,
    boxShadow: '0 1px 4px rgba(0, 0, 0, 0.3)',
  },
}));
