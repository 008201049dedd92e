/*
 * Draws modals from its hosts as ModalDialog, whose closing then leaves the route alone, and
 * registers show on import for code that uses the core dialogs.
 */
import { registerDialogs } from '~/core/dialogs';
import { createDialogHosts, DialogHost } from '~/headless/overlays/DialogHost';
import { type ModalContent, ModalDialog } from './ModalDialog';

/**
 * Title "Order" with body "Saved" gives "Order: Saved"; a body of elements gives undefined.
 */
const hosts = createDialogHosts<ModalContent>(({ title, children }) =>
  typeof children === 'string' ? `${title}: ${children}` : undefined,
);

/** The app's modal, which any code opens with `Modal.show`. */
export const Modal = () => (
  <DialogHost hosts={hosts}>
    {(content, hide) => <ModalDialog {...content} isVisible hide={hide} disableNavigation />}
  </DialogHost>
);

Modal.show = hosts.show;
Modal.hide = hosts.hide;

registerDialogs({ showModal: Modal.show });
