import type { Routes } from './route';

/** The technician's own times. */
export const timesRoutes: Routes = {
  TIMES: {},
  TIME_CONFIRMATION_EDIT_FORM: {},
};
