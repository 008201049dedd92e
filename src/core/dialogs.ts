import type { TextKey } from '~/i18n';

export interface AlertButton {
  text: string;
  type?: 'text' | 'outlined' | 'contained';
  color?: string;
  onPress(): void;
}

interface Dialogs {
  /** The kit's alert. Without `cancelable` only its buttons close it. */
  showAlert(title: string, text: string, buttons: AlertButton[], cancelable?: boolean): void;
  /** The app's modal, with a text as its content. */
  showModal(content: { title: string; showClose: boolean; children: string }): void;
  /** A short notice; see `report`. */
  showToast(kind: 'info' | 'error', text: TextKey): void;
  /** Waits until the user isn't at work on anything; for questions that can't be put off. */
  untilInLists(): Promise<unknown>;
}

/** How the core speaks to the user. What it says before the layers above have registered is not shown. */
export const dialogs: Dialogs = {
  showAlert: () => undefined,
  showModal: () => undefined,
  showToast: () => undefined,
  untilInLists: async () => undefined,
};

export const registerDialogs = (shown: Partial<Dialogs>) => Object.assign(dialogs, shown);
