import { ask } from '~/platform';

/** The e-mail address of the user whose account is open on the host, or "". */
export const getAccountUser = () => ask('Accounts', 'getUser');

/**
 * Closes the account, and ends its session in the cloud if that can be reached. Until the next login the host answers
 * no records.
 */
export const closeAccount = () => ask('Accounts', 'close');

/** Whether this user has changed records that the cloud hasn't accepted yet. */
export const hasUnsentRecords = () => ask('Accounts', 'hasUnsent');

/** Removes the downloads of all users. Unsent records stay until their owners log in. */
export const removeDownloads = () => ask('Accounts', 'removeDownloads');
