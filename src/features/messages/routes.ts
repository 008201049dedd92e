import { NotificationMessageListScreen } from './NotificationMessageListScreen';
import { NotificationMessageScreen } from './NotificationMessageScreen';

/** The screens of this feature, by their routes. */
export const messageScreens = {
  NOTIFICATION_MESSAGES_LIST: NotificationMessageListScreen,
  NOTIFICATION_MESSAGE: NotificationMessageScreen,
};
