import { getAccountUser } from '~/device/account';
import { store } from './store';

/**
 * Whether the host has this user's account open. If not, the records are another user's and may neither be shown nor
 * changed.
 */
export const isAccountOf = async (email = '') =>
  (await getAccountUser()).toLowerCase() === email.toLowerCase();

/** Whether the user is logging out. Nobody sees what is shown from then on. */
export const isLeaving = () => store.getState().loading.effects.app.logoutUser;
