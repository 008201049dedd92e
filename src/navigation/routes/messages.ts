import type { Routes } from './route';

/** Messages from the office. */
export const messageRoutes: Routes = {
  NOTIFICATION_MESSAGES_LIST: { title: 'NotificationMessages.navHeader' },
  NOTIFICATION_MESSAGE: {
    title: 'NotificationMessages.navHeader',
    header: { showBack: true, showSync: true },
  },
};
