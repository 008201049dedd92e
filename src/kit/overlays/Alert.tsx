/*
 * Shows message boxes that code can open with a plain call, outside of any component. `Alert.show`
 * hands the content to the shared `hosts`, and the mounted `Alert` draws it from there as an
 * `AlertBox`. Buttons, cross and Escape all end in the `hide` of that box, and a caller can close
 * it too, through an abort signal. Loading the module also registers the call as the app's
 * `showAlert`.
 */
import { useEffect } from 'react';
import { Keyboard, ScrollView, View } from 'react-native';
import { registerDialogs } from '~/core/dialogs';
import { createDialogHosts, DialogHost } from '~/headless/overlays/DialogHost';
import { dialogMessage } from '~/headless/overlays/dialogMessage';
import { Overlay } from '~/headless/overlays/Overlay';
import { TouchTarget } from '~/headless/TouchTarget';
import { useDimensions } from '~/hooks/useDimensions';
import { useTranslation } from '~/i18n';
import { Button } from '../display/Button';
import { Icon } from '../primitives/Icon';
import { Pressable } from '../primitives/Pressable';
import { Text } from '../primitives/Text';
import { createStylesheet, hexToRGBA, kitTheme, spacing } from '../theme';

/**
 * Type, colour and fill go on to the `Button` as they are. The text is also the React key, so the
 * two buttons of an alert need different texts.
 */
interface AlertButton {
  text: string;
  type?: 'contained' | 'outlined' | 'text';
  color?: string;
  fill?: boolean;
  /** The alert closes as soon as this returns. */
  onPress?: () => unknown;
}

interface AlertContent {
  title: string;
  description: string;
  /**
   * Shown in this order; from the third on they are dropped without a word.
   */
  buttons: AlertButton[];
  /**
   * Governs both the cross and Escape. If it is false and there are no buttons, the user can't
   * close the alert, and the code that opened it has to.
   */
  cancelable: boolean;
  /** Called when the user closes the alert without pressing a button. */
  onCancel?: () => void;
}

/**
 * Two alerts with equal title and description give the same text here, such as 'Error: No
 * connection'. One with `onCancel` gives none.
 */
const hosts = createDialogHosts<AlertContent>(({ title, description, onCancel }) =>
  onCancel ? undefined : `${title}: ${description}`,
);

/** The kit's alert. It has two buttons at most, and a cross if it is `cancelable`. */
export const Alert = () => (
  <DialogHost hosts={hosts}>{(content, hide) => <AlertBox {...content} hide={hide} />}</DialogHost>
);

Alert.show = (
  title: string,
  description: string,
  buttons: AlertButton[] = [],
  cancelable = true,
  onCancel?: () => void,
  end?: AbortSignal,
) => {
  // With the defaults, a title and a description are enough for a box that has just a cross.
  const hide = hosts.show({ title, description, buttons, cancelable, onCancel });
  // An abort counts as cancelling, even if the alert isn't `cancelable`, so a caller that waits
  // for an answer hears of it.
  end?.addEventListener('abort', () => {
    hide();
    onCancel?.();
  });
};
Alert.hide = hosts.hide;

// Lets code that knows only the core dialogs open this alert without importing the kit.
registerDialogs({ showAlert: Alert.show });

/**
 * On anything but a tablet, the box leaves one `spacing.m` free on either side.
 */
const getDialogWidth = (windowWidth: number, isTablet: boolean) =>
  isTablet ? 600 : windowWidth - 2 * spacing.m;

function AlertBox({ hide, ...content }: AlertContent & { hide: () => void }) {
  const { title, description, buttons, cancelable, onCancel } = content;
  const { width, isTablet } = useDimensions();
  const { t } = useTranslation();
  // Runs once for each box, because the list of dependencies is empty.
  useEffect(() => {
    if (kitTheme.platform.OS !== 'windows') Keyboard.dismiss();
  }, []);
  // Tells the caller first and closes afterwards, in the same order as the buttons do.
  const cancel = () => {
    onCancel?.();
    hide();
  };
  return (
    <Overlay label={title} onEscape={cancelable ? cancel : undefined} style={styles.backdrop}>
      <View style={[styles.box, { width: getDialogWidth(width, isTablet) }]}>
        <View style={styles.header}>
          <Text typography="h5" role="heading" style={styles.title}>
            {title}
          </Text>
          {cancelable && (
            <Pressable aria-label={t('commons:close')} onPress={cancel}>
              <TouchTarget reach={32} />
              <Icon name="close" size={24} />
            </Pressable>
          )}
        </View>
        <ScrollView style={styles.text}>
          <Text {...dialogMessage} typography="body2">
            {description}
          </Text>
        </ScrollView>
        <View style={styles.buttons}>
          {buttons.slice(0, 2).map(({ text, onPress, ...look }) => (
            <Button
              key={text}
              {...look}
              onPress={() => {
                // The result isn't awaited: if this returns a promise, its work goes on after the
                // alert has closed.
                onPress?.();
                hide();
              }}
            >
              {text}
            </Button>
          ))}
        </View>
      </View>
    </Overlay>
  );
}

/**
 * A long description shrinks and scrolls inside the 90% of the height that the box may take, while
 * the title and the buttons stay in view.
 */
const styles = createStylesheet(({ colors }) => ({
  backdrop: {
    alignItems: 'center',
    justifyContent: 'center',
    // The touch area of the cross reaches beyond the edge of a phone, and would make the page wider.
    overflow: 'hidden',
    backgroundColor: hexToRGBA('black', 25),
  },
  box: {
    gap: spacing.xl,
    maxHeight: '90%',
    padding: spacing.xl,
    borderWidth: 1,
    borderColor: colors.grey300,
    borderRadius: 4,
    backgroundColor: colors.white,
  },
  header: { flexDirection: 'row', alignItems: 'flex-start', gap: spacing.xl },
  title: { flex: 1, minWidth: 0 },
  text: { flexGrow: 0, flexShrink: 1 },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'flex-end', gap: spacing.m },
}));
