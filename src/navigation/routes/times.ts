import type { Routes } from './route';

/** The technician's own times. */
export const timesRoutes: Routes = {
  TIMES: { title: 'Times.navHeader' },
  TIME_CONFIRMATION_EDIT_FORM: { title: 'Time.navHeader' },
};
