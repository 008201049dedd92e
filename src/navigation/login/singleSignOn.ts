import { createLocalJWKSet, type JSONWebKeySet, jwtVerify } from 'jose';
import { Integration } from '~/core/integration';
import type { IdentityProviderAuth } from '~/core/storedLogin';
import { fetchJson } from '~/device/fetchJson';
import { getGlobalT } from '~/i18n';
import { UtilsManager } from '~/platform';
import { IdentityProviderType, type RecordOf } from '~/schema';

type Provider = NonNullable<RecordOf<'GlobalSettings'>['IdentityProviders']>[number];

/** One visit to the identity provider's page, and what its answer has to keep to. */
export interface Visit {
  /** Of who wants to sign in. */
  email: string;
  provider: Provider;
  issuer: string;
  keys: JSONWebKeySet;
  /** Made for this visit: an answer to another one doesn't count. */
  nonce: string;
}

/** Prepares a visit; answers nothing where no provider is set up. Rejects when nobody could be asked. */
export async function prepareVisit(email: string): Promise<Visit | undefined> {
  const { IdentityProviders } = await Integration.call<RecordOf<'GlobalSettings'>>(
    'read-global-setting-mobile',
    { id: 'GLOBAL_SETTING' },
  );
  const provider = IdentityProviders?.find(({ Type }) => Type === IdentityProviderType.MOBILE_SSO);
  if (!provider?.AuthorizationEndpoint) return undefined;

  const { issuer, jwks_uri } = await fetchJson<{ issuer: string; jwks_uri: string }>(
    provider.OpenIdConfiguration ?? '',
  );
  const keys = await fetchJson<JSONWebKeySet>(jwks_uri);
  return { email, provider, issuer, keys, nonce: await UtilsManager.generateUUID() };
}

/** The address of the provider's page. It asks for the password, or only whether the user is still signed in there. */
export function getSignInAddress({ email, provider, nonce }: Visit, prompt: 'login' | 'none'): string {
  const address = new URL(provider.AuthorizationEndpoint ?? '');
  const parameters = {
    response_type: 'id_token',
    login_hint: email,
    nonce,
    client_id: provider.ClientId,
    grant_type: provider.GrantType,
    scope: provider.Scope,
    redirect_uri: provider.RedirectUri,
    prompt,
  };
  for (const [name, value = ''] of Object.entries(parameters)) address.searchParams.set(name, value);
  return address.href;
}

/** How a visit ended. */
type Outcome = { tokens: IdentityProviderAuth } | { error: string } | 'cancelled';

/** Reads the address that the page has come to; answers nothing while the visit goes on. */
export async function readOutcome(address: string, visit: Visit): Promise<Outcome | undefined> {
  const { RedirectUri, Scope = '' } = visit.provider;
  if (!RedirectUri || !address.startsWith(RedirectUri) || !/[?#]/.test(address)) return undefined;

  const answer = new URLSearchParams(address.split('#').slice(1).join('#'));
  const error = answer.get('error');
  const id_token = answer.get('id_token');
  if (answer.get('error_subcode') === 'cancel') return 'cancelled';
  if (error) return { error };
  if (!id_token) return 'cancelled';
  try {
    const expires_in = (await verify(id_token, visit)) * 1000;
    const session_state = answer.get('session_state') ?? '';
    return { tokens: { id_token, session_state, expires_in, scope: Scope, token_type: 'id_token' } };
  } catch {
    return { error: getGlobalT()('appError:AuthenticationError.title') };
  }
}

/** Phones' clocks are a little off. */
const clockTolerance = '1 minute';

/** Answers when the token runs out. Rejects one that isn't the provider's answer to this visit of this user. */
async function verify(token: string, { email, provider, issuer, keys, nonce }: Visit): Promise<number> {
  const { payload } = await jwtVerify(token, createLocalJWKSet(keys), {
    // In lists they are asked for even when the settings lack them.
    issuer: [issuer],
    audience: [provider.ClientId ?? ''],
    requiredClaims: ['exp'],
    clockTolerance,
  });
  // Where the token doesn't name the user, the server decides whose it is.
  const named = payload[provider.UserProperty || 'email'];
  const isOwn = named === undefined || String(named).toLowerCase() === email.toLowerCase();
  if (payload.nonce !== nonce || !isOwn) throw new Error('The token is for somebody else.');
  return payload.exp ?? 0;
}
