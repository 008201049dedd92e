/*
 * Connects a set of dialog hosts with AlertDialog: content given to show reaches the drawn dialog,
 * together with the function that hides it.
 */
import { createDialogHosts, DialogHost } from '~/headless/overlays/DialogHost';
import { type AlertContent, AlertDialog } from './AlertDialog';

/**
 * Alerts with actions or onCancel answer undefined, others their four texts as one string.
 */
const hosts = createDialogHosts<AlertContent>(
  ({ title, subtitle, rowTitle, rowSubtitle, actions, onCancel }) =>
    actions || onCancel ? undefined : JSON.stringify([title, subtitle, rowTitle, rowSubtitle]),
);

/** The app's alert, which any code opens with `Alert.show`. */
export const Alert = () => (
  <DialogHost hosts={hosts}>
    {(content, hide) => <AlertDialog {...content} isVisible hide={hide} />}
  </DialogHost>
);

Alert.show = hosts.show;
Alert.hide = hosts.hide;
