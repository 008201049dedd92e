import { View } from 'react-native';
import { createMessageHosts, useMessage } from '~/headless/overlays/hosts';
import { ToastPlace } from '~/headless/overlays/ToastPlace';
import { createStylesheet, footerHeight, spacing } from '../theme';
import { Notification, type NotificationProps, type NotificationType } from './Notification';

const hosts = createMessageHosts<NotificationProps>(({ type }) => type === 'error');

/** A banner above the footer that disappears after three seconds. An error isn't covered by the next banner. */
export function Toast() {
  const shown = useMessage(hosts);
  if (!shown) return null;
  const { key, content } = shown;
  return (
    <ToastPlace
      key={key}
      bottom={footerHeight + spacing.m}
      hasButton={Boolean(content.actionLabel)}
      isBrief={content.type === 'success'}
    >
      <View style={styles.paper}>
        <Notification {...content} />
      </View>
    </ToastPlace>
  );
}

const showAs = (type: NotificationType) => (content: Omit<NotificationProps, 'type'>) =>
  hosts.show({ ...content, type });

Toast.success = showAs('success');
Toast.error = showAs('error');
Toast.info = showAs('info');
Toast.warning = showAs('warning');

const styles = createStylesheet(({ colors }) => ({
  /** The banner's background is transparent. Without this white the screen would show through it. */
  paper: {
    borderRadius: 4,
    backgroundColor: colors.white,
    boxShadow: '0 2px 6px rgba(0, 0, 0, 0.3)',
  },
}));
