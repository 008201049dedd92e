/*
 * Draws the dialog in which the navigator shows a modal route: a layer with a dimmed backdrop and
 * a centred card that holds the heading, the close button and the route's screen. The titles and
 * styles come straight from the options of the screen. One ref on the layer ties the handling of
 * focus and Escape to it, and Escape and the close button both go back one step in the navigation.
 */
import { type ReactNode, useRef } from 'react';
import { Keyboard, Pressable, StyleSheet, type TextStyle, View, type ViewStyle } from 'react-native';
import { Icon, Row, Text } from '~/components';
import { theme } from '~/components/theme';
import { useDialogFocus, useEscape } from '~/device/focus/dialogFocus';
import { getPlatform } from '~/device/launch';
import { useIsLow } from '~/device/window';
import type { IconName } from '~/headless/Glyph';
import { dialogMessage } from '~/headless/overlays/dialogMessage';
import { TouchTarget } from '~/headless/TouchTarget';
import { useIsTablet } from '~/hooks/useIsTablet';
import { useTranslation } from '~/i18n';
import { navigationRef } from '~/routing/navigationRef';

export interface SplitModalOptions {
  /**
   * Also names the dialog for screen readers. If it is empty, the whole heading is left out, so a
   * subtitle or an icon without a title never appears.
   */
  modalTitle?: string;
  modalSubTitle?: string;
  modalTitleIcon?: IconName;
  modalTitleIconSize?: number;
  /**
   * Takes the place of the default style instead of adding to it, so the weight of 600 is lost
   * unless it is given again.
   */
  modalTitleStyle?: TextStyle;
  modalSubTitleStyle?: TextStyle;
  /**
   * Replaces the default width for tablets or phones. It can also override the general `maxWidth`,
   * which stands before it, but in a low window the height and padding of `full` still win.
   */
  modalStyles?: ViewStyle;
}

interface SplitModalFrameProps extends SplitModalOptions {
  /** It covers the whole app, not only the panes of a stack. */
  liesOverAll?: boolean;
  children?: ReactNode;
}

/**
 * A dialog on top of the panes. Its close button and Escape close it. A press beside it doesn't, since people would leave
 * the form by mistake.
 */
export function SplitModalFrame({
  modalTitle = '',
  modalSubTitle = '',
  modalTitleIcon,
  modalTitleIconSize = 14,
  modalTitleStyle = styles.title,
  modalSubTitleStyle,
  modalStyles,
  liesOverAll = false,
  children,
}: SplitModalFrameProps) {
  const { t } = useTranslation();
  const isTablet = useIsTablet();
  const isLow = useIsLow();
  // On Windows a press on the backdrop does nothing, while elsewhere it puts away the on-screen
  // keyboard.
  const isWindows = getPlatform() === 'windows';
  const ref = useRef<View>(null);
  useDialogFocus(ref, { liesOverAll });
  useEscape(ref, close);
  return (
    <View
      ref={ref}
      role="dialog"
      aria-modal
      aria-label={modalTitle || undefined}
      tabIndex={-1}
      style={styles.layer}
    >
      <Pressable
        aria-hidden
        tabIndex={-1}
        onPress={isWindows ? undefined : Keyboard.dismiss}
        style={styles.backdrop}
      />
      <View
        style={[
          styles.card,
          { maxWidth: isWindows ? '80%' : '90%' },
          modalStyles ?? (isTablet ? styles.narrow : styles.wide),
          isLow && styles.full,
        ]}
      >
        <Row align="flex-start" justify="space-between" style={styles.header}>
          {!!modalTitle && (
            <Row style={styles.heading}>
              {modalTitleIcon && <Icon name={modalTitleIcon} size={modalTitleIconSize} />}
              <View style={styles.titles}>
                <Text role="heading" style={modalTitleStyle}>
                  {modalTitle}
                </Text>
                {!!modalSubTitle && (
                  <Text {...dialogMessage} color="grey500" style={modalSubTitleStyle}>
                    {modalSubTitle}
                  </Text>
                )}
              </View>
            </Row>
          )}
          <Pressable role="button" aria-label={t('commons:close')} onPress={close} style={styles.close}>
            <TouchTarget />
            <Icon name="close" size={20} />
          </Pressable>
        </Row>
        {children}
      </View>
    </View>
  );
}

/**
 * Stands outside the component, so that it stays the same function between renders. It leaves the
 * current route, whichever that is.
 */
const close = () => navigationRef.goBack();

const styles = StyleSheet.create({
  layer: { flex: 1, alignItems: 'center', justifyContent: 'center', outlineWidth: 0 },
  backdrop: { ...StyleSheet.absoluteFill, cursor: 'auto', backgroundColor: 'rgba(0, 0, 0, 0.3)' },
  card: {
    minWidth: '50%',
    maxHeight: '90%',
    paddingVertical: 15,
    borderRadius: 6,
    backgroundColor: theme.colors.white,
  },
  narrow: { maxWidth: '70%' },
  wide: { width: '90%' },
  /** On a phone that is held sideways, each line counts. */
  full: { maxHeight: '100%', paddingVertical: 8 },
  /** Above the content, so that the content doesn't cover the touch target of the close button. */
  header: { zIndex: 1, marginBottom: 10, gap: 15, paddingHorizontal: 20 },
  heading: { flex: 1, gap: 10 },
  titles: { flex: 1 },
  title: { fontWeight: '600' },
  close: { marginLeft: 'auto' },
});
