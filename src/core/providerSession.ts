import { postForm } from '~/device/postForm';
import { logFailure } from './log';
import type { IdentityProviderAuth } from './storedLogin';

/**
 * Ends the user's session with the identity provider, if it has an address for that. Otherwise whoever uses the device
 * next would get a token of this user without a password. Nobody waits for it. It only works if the provider and the app
 * share a domain, since browsers otherwise send no cookies along.
 */
export function endProviderSession({ id_token, end_session }: Partial<IdentityProviderAuth> = {}): void {
  if (!end_session || !id_token) return;
  postForm(end_session, { id_token_hint: id_token }).catch(cause =>
    logFailure('Cannot log out from the identity provider: ', cause),
  );
}
