import { createHosts, useHost } from '~/headless/overlays/hosts';
import { type AlertContent, AlertDialog } from './AlertDialog';

const hosts = createHosts<AlertContent>();

/** The app's alert, which any code opens with `Alert.show`. */
export function Alert() {
  const [content, hide] = useHost(hosts);
  return content && <AlertDialog {...content} isVisible hide={hide} />;
}

Alert.show = hosts.show;
Alert.hide = hosts.hide;
