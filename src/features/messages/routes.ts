import { MessageListScreen } from './MessageListScreen';
import { MessageScreen } from './MessageScreen';

/** The screens of this feature, by their routes. */
export const messageScreens = {
  NOTIFICATION_MESSAGE: MessageScreen,
  NOTIFICATION_MESSAGES_LIST: MessageListScreen,
};
