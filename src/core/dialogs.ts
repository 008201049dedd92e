import type { TextKey } from '~/i18n';

export interface AlertButton {
  text: string;
  type?: 'text' | 'outlined' | 'contained';
  color?: string;
  onPress(): void;
}

interface Dialogs {
  /**
   * The kit's alert. Unless it is `cancelable`, only its buttons and the signal `end` close it. `onCancel` hears that no
   * button was pressed.
   */
  showAlert(
    title: string,
    text: string,
    buttons: AlertButton[],
    cancelable?: boolean,
    onCancel?: () => void,
    end?: AbortSignal,
  ): void;
  /** The app's modal, with a text as its content. */
  showModal(content: { title: string; showClose: boolean; children: string }): void;
  /** A short notice; see `report`. */
  showToast(kind: 'info' | 'error', text: TextKey): void;
  /** Covers the whole screen with a spinner, which only the answered function removes. */
  coverScreen(): () => void;
  /** Drops all that is shown, and what waits behind it. */
  closeAll(): void;
  /** Waits until no order is open. For questions that the user has to answer at once. */
  untilInLists(): Promise<unknown>;
  /** Whether the user is typing, or has a dialog or another web page open that may contain input. */
  isTyping(): boolean;
}

/** The dialogs that the core and the models use. The layers above register them; until then nothing is shown. */
export const dialogs: Dialogs = {
  showAlert: () => undefined,
  showModal: () => undefined,
  showToast: () => undefined,
  coverScreen: () => () => undefined,
  closeAll: () => undefined,
  untilInLists: async () => undefined,
  isTyping: () => false,
};

export const registerDialogs = (shown: Partial<Dialogs>) => Object.assign(dialogs, shown);
