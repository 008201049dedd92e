import { ask } from '~/platform';

/** The e-mail address of the user whose account the host has open; "" for none. */
export const getAccountUser = () => ask('Accounts', 'getUser');

/** Ends the session, also in the cloud if it can be reached. Nobody's records are answered until the next login. */
export const closeAccount = () => ask('Accounts', 'close');

/** Removes what was downloaded, of all users. What hasn't been sent yet waits for its owner. */
export const removeDownloads = () => ask('Accounts', 'removeDownloads');
