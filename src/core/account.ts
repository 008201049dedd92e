import { getAccountUser } from '~/device/account';

/**
 * Whether the host has this user's account open. If not, the records are another user's and may neither be shown nor
 * changed.
 */
export const isAccountOf = async (email = '') =>
  (await getAccountUser()).toLowerCase() === email.toLowerCase();
