/*
 * Draws an alert card with an optional icon, texts, extra content and a row of buttons. Text keys
 * are translated here, while row texts and action labels appear as they are given. Each button and
 * Escape run a handler made by the same helper, which hides the dialog before it calls the
 * caller's function. A press outside the card only puts the keyboard away, so a question can't be
 * dismissed by accident.
 */
import type { ReactNode } from 'react';
import { Keyboard, StyleSheet, useWindowDimensions, View } from 'react-native';
import type { IconName } from '~/headless/Glyph';
import { dialogMessage } from '~/headless/overlays/dialogMessage';
import { Overlay } from '~/headless/overlays/Overlay';
import { type TextKey, useTranslation } from '~/i18n';
import { Button, type ButtonProps } from '../Button';
import { Icon } from '../Icon';
import { Text } from '../Text';
import { setTestID, testIds } from '../testIds';
import { type ThemeColor, theme } from '../theme';
import { DialogBody } from './DialogBody';

interface AlertAction {
  /**
   * Shown untranslated and also used as the React key, so the labels within one alert must differ.
   */
  label: string;
  /**
   * Runs after the alert was told to hide. Without it the button just closes the alert.
   */
  onPress?: () => void;
  type?: ButtonProps['type'];
  /**
   * Without colours of its own an action is drawn as red50 on red500.
   */
  background?: ThemeColor;
  color?: ThemeColor;
  loading?: boolean;
}

export interface AlertContent {
  /** Text keys, translated when shown. */
  title?: TextKey;
  /**
   * The object form is for translations with placeholders, whose values go into params.
   */
  subtitle?: TextKey | { translation: TextKey; params?: Record<string, unknown> };
  /** Texts shown as they are. */
  rowTitle?: string;
  rowSubtitle?: string;
  icon?: IconName;
  iconSize?: number;
  /** Content between the texts and the buttons. */
  children?: ReactNode;
  /** Buttons before cancel and confirm. */
  actions?: AlertAction[];
  /**
   * True unless given, so an alert that is a mere message has to pass false to lose the cancel
   * button.
   */
  showCancel?: boolean;
  /** Escape calls it, too, even if the cancel button isn't shown. */
  onCancel?: () => void;
  /** Called by the confirm button, which is only shown with this handler. */
  onAccept?: () => void;
}

interface AlertDialogProps extends AlertContent {
  isVisible: boolean;
  /** Called first by every button. */
  hide?: () => void;
}

/** A question or a message. Only its buttons and Escape close it. */
export function AlertDialog({
  isVisible,
  title,
  subtitle,
  rowTitle,
  rowSubtitle,
  icon,
  iconSize = 40,
  children,
  actions = [],
  showCancel = true,
  onCancel,
  onAccept,
  hide,
}: AlertDialogProps) {
  const { t } = useTranslation();
  // Limits the card's minimum width on narrow screens: at a width of 300 it is min(280, 300 - 2 *
  // 15) = 270, at 400 it stays 280. Without this the card would reach into the margins.
  const { width } = useWindowDimensions();
  // Stands below the hooks, because React needs the same hooks in the same order in every render.
  if (!isVisible) return null;

  // Makes the handler for a button or Escape. Hiding comes first, so an action that opens another
  // dialog does so after this one was told to go. The result of the action isn't awaited, and with
  // no action the alert still closes.
  const answer = (act?: () => void) => () => {
    hide?.();
    act?.();
    Keyboard.dismiss();
  };
  // Brings both forms of subtitle into one shape. A plain key becomes { translation: key } without
  // params, and a missing subtitle gives an undefined translation, so that no text is drawn below.
  const { translation, params } = typeof subtitle === 'object' ? subtitle : { translation: subtitle };
  const text = translation && t(translation, params);
  // Only names the dialog for screen readers, with the title before rowTitle. If both are given,
  // the card still shows both.
  const heading = title ? t(title) : rowTitle;
  return (
    <Overlay
      label={heading || text || rowSubtitle}
      onPressOutside={Keyboard.dismiss}
      onEscape={answer(onCancel)}
      style={styles.backdrop}
    >
      <View
        {...setTestID(testIds.common.alert.container)}
        style={[styles.card, { minWidth: Math.min(280, width - 2 * SIDES) }]}
      >
        <DialogBody>
          <View style={styles.texts}>
            {icon && (
              <Icon
                {...setTestID(testIds.common.alert.alertIcon)}
                name={icon}
                size={iconSize}
                style={styles.icon}
              />
            )}
            {!!title && <Text align="center">{t(title)}</Text>}
            {!!rowTitle && (
              <Text {...setTestID(testIds.common.alert.rowTitle)} align="center">
                {rowTitle}
              </Text>
            )}
            {!!text && (
              <Text {...dialogMessage} type="label" color="grey700" align="center">
                {text}
              </Text>
            )}
            {!!rowSubtitle && (
              <Text {...dialogMessage} type="label" color="grey700" align="center">
                {rowSubtitle}
              </Text>
            )}
          </View>
          {children && <View style={styles.children}>{children}</View>}
        </DialogBody>
        <View style={styles.buttons}>
          {actions.map(({ label, onPress, background = 'red500', color = 'red50', type, loading }) => (
            <Button
              key={label}
              label={label}
              type={type}
              loading={loading}
              background={background}
              color={color}
              onPress={answer(onPress)}
            />
          ))}
          {showCancel && (
            <Button
              label={t('commons:cancel')}
              background="grey500"
              color="white"
              onPress={answer(onCancel)}
            />
          )}
          {onAccept && (
            <Button type="text" label={t('commons:confirm')} color="main" onPress={answer(onAccept)} />
          )}
        </View>
      </View>
    </Overlay>
  );
}

/** Distance between the card and the edges of the screen. */
const SIDES = 15;

const styles = StyleSheet.create({
  backdrop: {
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: SIDES,
    backgroundColor: 'rgba(0, 0, 0, 0.2)',
  },
  card: {
    maxWidth: 600,
    maxHeight: '90%',
    padding: 25,
    borderRadius: 6,
    backgroundColor: theme.colors.white,
  },
  texts: { alignItems: 'center', gap: 5 },
  icon: { marginBottom: 5 },
  children: { marginVertical: 5 },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'flex-end', marginTop: 20, gap: 10 },
});
