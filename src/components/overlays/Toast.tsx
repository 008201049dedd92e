/*
 * Shows one short message at a time near the bottom of the screen, as a success or an error. Code
 * elsewhere calls showToast from the core dialogs, which hands the kind and a text key to the
 * hosts; the component takes the current message from there and translates it while drawing.
 */
import { StyleSheet, View } from 'react-native';
import { registerDialogs } from '~/core/dialogs';
import { createMessageHosts, useMessage } from '~/headless/overlays/hosts';
import { ToastPlace } from '~/headless/overlays/ToastPlace';
import { type TextKey, useTranslation } from '~/i18n';
import { Icon } from '../Icon';
import { Text } from '../Text';
import { theme } from '../theme';

const hosts = createMessageHosts<{ kind: 'info' | 'error'; text: TextKey }>(({ kind }) => kind === 'error');

/**
 * The literal types from "as const" let the compiler check these names as text keys, icons and
 * theme colours.
 */
const looks = {
  info: { title: 'commons:success', icon: 'check', color: 'main', background: 'light' },
  error: { title: 'commons:error', icon: 'close', color: 'red500', background: 'red50' },
} as const;

/** The app's short messages. Models show them with `report`. */
export function Toast() {
  const { t } = useTranslation();
  const shown = useMessage(hosts);
  if (!shown) return null;
  // A message with a new key makes React mount a new ToastPlace, so no state of the previous one
  // is carried over.
  const { key, content } = shown;
  const { title, icon, color, background } = looks[content.kind];
  const frame = { borderColor: theme.colors[color], backgroundColor: theme.colors[background] };
  return (
    <ToastPlace key={key} bottom={80} isBrief={content.kind === 'info'}>
      <View role="alert" style={[styles.toast, frame]}>
        <Icon name={icon} color={color} />
        <View style={styles.texts}>
          <Text type="caption" color={color}>
            {t(title)}!
          </Text>
          <Text type="caption">{t(content.text)}</Text>
        </View>
      </View>
    </ToastPlace>
  );
}

// Runs when the module is imported, so it has to be loaded before showToast can reach these hosts.
registerDialogs({ showToast: (kind, text) => hosts.show({ kind, text }) });

const styles = StyleSheet.create({
  toast: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 15,
    minHeight: 60,
    paddingVertical: 10,
    paddingHorizontal: 15,
    borderWidth: 1,
    borderLeftWidth: 10,
    borderTopLeftRadius: 4,
    borderBottomLeftRadius: 4,
    borderTopRightRadius: 8,
    borderBottomRightRadius: 8,
  },
  texts: { flex: 1, gap: 2 },
});
