import { View } from 'react-native';
import { createHosts, useHost } from '~/headless/overlays/hosts';
import { Portal } from '~/headless/overlays/Portal';
import { createStylesheet, footerHeight, spacing } from '../theme';
import { Notification, type NotificationProps, type NotificationType } from './Notification';

const hosts = createHosts<NotificationProps>();

/** A banner above the footer that disappears after three seconds. */
export function Toast() {
  const [content] = useHost(hosts, 3000);
  if (!content) return null;
  return (
    <Portal>
      <View pointerEvents="box-none" style={styles.place}>
        <View style={styles.paper}>
          <Notification {...content} />
        </View>
      </View>
    </Portal>
  );
}

const showAs = (type: NotificationType) => (content: Omit<NotificationProps, 'type'>) =>
  hosts.show({ ...content, type });

Toast.success = showAs('success');
Toast.error = showAs('error');
Toast.info = showAs('info');
Toast.warning = showAs('warning');

const styles = createStylesheet(({ colors }) => ({
  place: {
    position: 'absolute',
    bottom: footerHeight + spacing.m,
    width: '100%',
    alignItems: 'center',
    paddingHorizontal: spacing.m,
  },
  /** The banner's background is transparent. Without this white the screen would show through it. */
  paper: {
    width: '100%',
    maxWidth: 480,
    borderRadius: 4,
    backgroundColor: colors.white,
    boxShadow: '0 2px 6px rgba(0, 0, 0, 0.3)',
  },
}));
