import { getAccountUser } from '~/device/account';

/** Whether the host has that user's account open. Another one's records may neither be shown nor changed. */
export const isAccountOf = async (email = '') =>
  (await getAccountUser()).toLowerCase() === email.toLowerCase();
