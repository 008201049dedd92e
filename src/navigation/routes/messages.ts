import type { Routes } from './route';

/** What the back office has to say. */
export const messageRoutes: Routes = {
  NOTIFICATION_MESSAGES_LIST: { title: 'NotificationMessages.navHeader' },
  NOTIFICATION_MESSAGE: {
    title: 'NotificationMessages.navHeader',
    header: { showBack: true, showSync: true },
  },
};
