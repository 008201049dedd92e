/*
 * Draws a card with an optional header, a scrolling body and, for a body of text, a close button.
 * It serves both as the content of a route and as a dialog above the screens, which is why closing
 * can go back in the navigation or leave it alone. The cross, Escape and a press outside share one
 * closing function, which puts the keyboard away, hides the dialog, goes back if allowed and then
 * tells the caller. The card's size follows the window and the kind of device.
 */
import { NavigationContext } from '@react-navigation/native';
import { type ReactNode, use, useEffect } from 'react';
import { Keyboard, Pressable, StyleSheet, View, type ViewProps } from 'react-native';
import { getDeviceInfo } from '~/device/deviceInfo';
import { getPlatform } from '~/device/launch';
import type { IconName } from '~/headless/Glyph';
import { getText } from '~/headless/getText';
import { dialogMessage } from '~/headless/overlays/dialogMessage';
import { Overlay } from '~/headless/overlays/Overlay';
import { TouchTarget } from '~/headless/TouchTarget';
import { useDimensions } from '~/hooks/useDimensions';
import { useIsTablet } from '~/hooks/useIsTablet';
import { useTranslation } from '~/i18n';
import { Button } from '../Button';
import { Icon } from '../Icon';
import { Row } from '../Stack';
import { Text } from '../Text';
import { setTestID, testIds } from '../testIds';
import { theme } from '../theme';
import { DialogBody } from './DialogBody';

/**
 * Other view props go to the card, not to the layer behind it.
 */
export interface ModalContent extends ViewProps {
  title?: string;
  description?: string;
  icon?: IconName;
  /** Shows a cross that closes the dialog. */
  showClose?: boolean;
  /** The body. If it is a text, the dialog has a button to close it. */
  children?: ReactNode;
  /** Called last when the dialog closes. */
  onClose?: () => void;
  /** The screen behind isn't darkened. */
  disableBackdrop?: boolean;
  /**
   * For content that should reach the edges of the card.
   */
  disablePadding?: boolean;
}

interface ModalDialogProps extends ModalContent {
  isVisible: boolean;
  /** Called first when the dialog closes. */
  hide?: () => void;
  /** Closing the dialog doesn't go back. By default it does, for routes that consist of a dialog. */
  disableNavigation?: boolean;
}

/** A white card over the darkened screen. */
export function ModalDialog({
  isVisible,
  title,
  description,
  icon,
  showClose = false,
  children,
  hide,
  onClose,
  disableNavigation = false,
  disableBackdrop = false,
  disablePadding = false,
  style,
  ...rest
}: ModalDialogProps) {
  const { t } = useTranslation();
  // Read from the context directly, since a dialog may be drawn outside a navigator. The value is
  // then undefined, where useNavigation would throw.
  const navigation = use(NavigationContext);
  const { width, height } = useDimensions();
  const isTablet = useIsTablet();
  // Runs once after mounting, so that a keyboard left open by the screen behind doesn't cover the
  // card. It stands with the other hooks above the early return, as their order must not change
  // between renders.
  useEffect(dismissKeyboard, []);
  if (!isVisible) return null;
  // Decides how the body is drawn: a text gets the message style and a close button, anything else
  // is drawn as it is. An empty text counts as none.
  const text = getText(children);

  function close() {
    dismissKeyboard();
    hide?.();
    // Without a screen to return to, goBack would have nothing to handle it, so canGoBack is asked
    // first. onClose follows and can navigate further from the screen that was returned to.
    if (!disableNavigation && navigation?.canGoBack()) navigation.goBack();
    onClose?.();
  }
  // On a tablet of 1000 by 800 the card is 600 wide and at most 720 high; on a phone of 400 by 800
  // it is 380 wide and at most 750 high. The caller's style is applied later and can override
  // both.
  const size = isTablet
    ? { width: width * 0.6, maxHeight: height * 0.9 }
    : { width: width - 20, maxHeight: height - 50 };
  return (
    <Overlay
      label={title}
      onPressOutside={close}
      onEscape={close}
      style={[
        styles.backdrop,
        !disableBackdrop && styles.dark,
        (getPlatform() === 'ios' || getDeviceInfo().hasNotch) && styles.besideNotch,
      ]}
    >
      <View
        {...setTestID(testIds.errorModal.screen)}
        {...rest}
        style={[styles.card, !disablePadding && styles.padding, size, style]}
      >
        {(!!title || !!description || showClose) && (
          <Row justify="space-between" style={styles.header}>
            <View style={styles.titles}>
              <Row>
                {icon && <Icon name={icon} size={30} style={styles.icon} />}
                {!!title && (
                  <Text role="heading" style={styles.title}>
                    {title}
                  </Text>
                )}
              </Row>
              {!!description && (
                <Text {...dialogMessage} type="body2" color="grey500">
                  {description}
                </Text>
              )}
            </View>
            {showClose && (
              <Pressable
                role="button"
                {...setTestID(testIds.errorModal.closeX)}
                aria-label={t('commons:close')}
                onPress={close}
              >
                <TouchTarget />
                <Icon name="close" />
              </Pressable>
            )}
          </Row>
        )}
        <DialogBody>
          {text ? (
            <Text {...dialogMessage} type="body2">
              {text}
            </Text>
          ) : (
            children
          )}
        </DialogBody>
        {!!text && (
          <Row justify="flex-end" style={styles.button}>
            <Button
              {...setTestID(testIds.errorModal.close)}
              label={t('commons:close')}
              color="white"
              onPress={hide ?? close}
            />
          </Row>
        )}
      </View>
    </Overlay>
  );
}

/**
 * Leaves the focus alone on Windows, where Keyboard.dismiss would only blur the current field.
 */
const dismissKeyboard = () => {
  if (getPlatform() !== 'windows') Keyboard.dismiss();
};

/**
 * In a browser a flex item doesn't become narrower than its longest word unless minWidth is 0, so
 * the title sets it to stay within its row.
 */
const styles = StyleSheet.create({
  backdrop: { alignItems: 'center', justifyContent: 'center' },
  dark: { backgroundColor: 'rgba(0, 0, 0, 0.4)' },
  besideNotch: { paddingVertical: 50 },
  card: { borderRadius: 6, backgroundColor: theme.colors.white },
  padding: { paddingVertical: 10, paddingHorizontal: 15 },
  header: { marginVertical: 10, gap: 10 },
  titles: { flex: 1 },
  title: { flexShrink: 1, minWidth: 0 },
  icon: { marginRight: 10 },
  button: { marginTop: 10 },
});
