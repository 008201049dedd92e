import type { Routes } from './route';

/** Messages from the office. */
export const messageRoutes: Routes = {
  NOTIFICATION_MESSAGES_LIST: {},
  NOTIFICATION_MESSAGE: {
    header: { showBack: true, showSync: true },
  },
};
