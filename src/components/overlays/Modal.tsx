import { registerDialogs } from '~/core/dialogs';
import { createHosts, useHost } from '~/headless/overlays/hosts';
import { type ModalContent, ModalDialog } from './ModalDialog';

const hosts = createHosts<ModalContent>();

/** The app's modal, which any code opens with `Modal.show`. */
export function Modal() {
  const [content, hide] = useHost(hosts);
  return content && <ModalDialog {...content} isVisible hide={hide} disableNavigation />;
}

Modal.show = hosts.show;
Modal.hide = hosts.hide;

registerDialogs({ showModal: Modal.show });
