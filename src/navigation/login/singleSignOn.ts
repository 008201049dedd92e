import type { JSONWebKeySet, JWTPayload } from 'jose';
import { Integration } from '~/core/integration';
import { logFailure } from '~/core/log';
import { endProviderSession } from '~/core/providerSession';
import type { IdentityProviderAuth } from '~/core/storedLogin';
import { isWebAddress, toWebAddress } from '~/core/webAddress';
import { fetchJson } from '~/device/fetchJson';
import type { BegunVisit } from '~/device/signInWindow';
import { getGlobalT } from '~/i18n';
import { UtilsManager } from '~/platform';
import { IdentityProviderType, type RecordOf, toDescribedForm } from '~/schema';

type Provider = NonNullable<RecordOf<'GlobalSettings'>['IdentityProviders']>[number];

/** Reads and checks the provider's tokens. Most users log in by password and never need it. */
const loadTokens = () => import('jose');

/** A visit to the identity provider's page, with the values that its answer must match. */
export interface Visit extends BegunVisit {
  provider: Provider;
  issuer: string;
  keys: JSONWebKeySet;
  endSession?: string;
  /** What the expired token says, if the visit renews a login. */
  renewed?: JWTPayload;
}

/** What the provider tells about itself. */
interface Configuration {
  issuer: string;
  jwks_uri: string;
  end_session_endpoint?: string;
}

/**
 * Prepares a visit. With the token of an earlier visit it renews that login. With a nonce it goes on with the visit for
 * which that was created. Answers undefined if no provider is set up, and rejects if the provider can't be reached or the
 * settings have no proper address for it.
 */
export async function prepareVisit(
  email: string,
  token?: string,
  begun?: string,
): Promise<Visit | undefined> {
  const settings: RecordOf<'GlobalSettings'> = await Integration.call('read-global-setting-mobile', {
    id: 'GLOBAL_SETTING',
  });
  const { IdentityProviders } = toDescribedForm('GlobalSettings', settings);
  const provider = IdentityProviders?.find(({ Type }) => Type === IdentityProviderType.MOBILE_SSO);
  if (!provider?.AuthorizationEndpoint) return undefined;

  toWebAddress(provider.AuthorizationEndpoint);
  const { issuer, jwks_uri, end_session_endpoint } = await fetchJson<Configuration>(
    toWebAddress(provider.OpenIdConfiguration),
  );
  const keys = await fetchJson<JSONWebKeySet>(toWebAddress(jwks_uri));
  const { decodeJwt } = await loadTokens();
  const renewed = token ? decodeJwt(token) : undefined;
  const endSession = isWebAddress(end_session_endpoint) ? end_session_endpoint : undefined;
  const nonce = begun ?? (await UtilsManager.generateUUID());
  return { email, provider, issuer, keys, endSession, nonce, renewed, isRenewal: !!renewed };
}

/** Rejects if the provider can't be reached. */
export const reachProvider = ({ provider }: Visit) =>
  fetchJson(toWebAddress(provider.OpenIdConfiguration), 'no-store');

/**
 * What the provider may ask: for the password in any case, or nothing, so that it only checks whether the user is still logged
 * in there. Without a prompt it asks for what it needs.
 */
export type Prompt = 'login' | 'none' | undefined;

/** The address of the provider's page. */
export function getSignInAddress({ email, provider, nonce }: Visit, prompt: Prompt): string {
  const address = new URL(provider.AuthorizationEndpoint ?? '');
  const parameters = {
    response_type: 'id_token',
    login_hint: email,
    nonce,
    client_id: provider.ClientId,
    grant_type: provider.GrantType,
    scope: provider.Scope,
    redirect_uri: provider.RedirectUri,
  };
  for (const [name, value = ''] of Object.entries(parameters)) address.searchParams.set(name, value);
  if (prompt) address.searchParams.set('prompt', prompt);
  return address.href;
}

/** The result of a visit. `needsPage` means that the provider needs input by the user. */
type Outcome = { tokens: IdentityProviderAuth } | { error: string; needsPage: boolean } | 'cancelled';

/** Reads the result from the page's address. Answers undefined while the visit isn't finished. */
export async function readOutcome(address: string, visit: Visit): Promise<Outcome | undefined> {
  const { RedirectUri = '', Scope = '' } = visit.provider;
  if (!isSamePlace(address, RedirectUri) || !/[?#]/.test(address)) return undefined;

  const answer = new URLSearchParams(address.split('#').slice(1).join('#'));
  const id_token = answer.get('id_token');
  const failure = answer.get('error');
  // Anybody can create such an address, so its texts are never shown to the user.
  const error = getGlobalT()('appError:AuthenticationError.title');
  if (answer.get('error_subcode') === 'cancel') return 'cancelled';
  if (failure) {
    logFailure('The identity provider refuses the login: ', answer.get('error_description') ?? failure);
    return { error, needsPage: failure.endsWith('_required') };
  }
  if (!id_token) return 'cancelled';
  try {
    const expires_in = (await verify(id_token, visit)) * 1000;
    const session_state = answer.get('session_state') ?? '';
    const end_session = visit.endSession;
    return {
      tokens: { id_token, session_state, expires_in, scope: Scope, token_type: 'id_token', end_session },
    };
  } catch (cause) {
    logFailure("Cannot accept the identity provider's token: ", cause);
    // Another user of the device is still logged in there, or has just logged in by mistake.
    endProviderSession({ id_token, end_session: visit.endSession });
    return { error, needsPage: true };
  }
}

/** Compares single parts, since addresses with an app's own scheme have no origin. */
function isSamePlace(address: string, expected: string): boolean {
  if (!URL.canParse(address) || !URL.canParse(expected)) return false;
  const [found, wanted] = [new URL(address), new URL(expected)];
  return (['protocol', 'host', 'pathname'] as const).every(part => found[part] === wanted[part]);
}

/** The clocks of devices can be hours wrong. That a token is new is proven by its nonce. */
const clockTolerance = '1 day';

/** Answers when the token expires, by the device's clock. Throws if the token isn't the provider's answer to this visit. */
async function verify(token: string, visit: Visit): Promise<number> {
  const { email, provider, issuer, keys, nonce, renewed } = visit;
  const { createLocalJWKSet, jwtVerify } = await loadTokens();
  const { payload } = await jwtVerify(token, createLocalJWKSet(keys), {
    // As lists these claims are also required if the settings lack them.
    issuer: [issuer],
    audience: [provider.ClientId ?? ''],
    requiredClaims: ['exp'],
    clockTolerance,
  });
  const name = provider.UserProperty || 'email';
  // Another provider has other ids for the same people, and some providers have other ones for each app.
  const hasSameIds = renewed?.iss === issuer && [renewed.aud].flat().includes(provider.ClientId);
  const subject = hasSameIds ? renewed.sub : undefined;
  const claims: [string, boolean][] = [
    ['nonce', payload.nonce === nonce],
    // If the token has no name, the server checks whose it is.
    [name, payload[name] === undefined || String(payload[name]).toLowerCase() === email.toLowerCase()],
    ['sub', !subject || payload.sub === subject],
  ];
  for (const [claim, isRight] of claims) if (!isRight) throw new Error(`unexpected "${claim}" claim value`);
  return findEnd(payload);
}

/**
 * If the device's clock is wrong, the token's time begins now, since the token is new. Otherwise it would be renewed too
 * early, or too late.
 */
function findEnd({ iat, exp = 0 }: JWTPayload): number {
  const now = Date.now() / 1000;
  const isClockWrong = iat !== undefined && (now < iat || now > exp);
  return isClockWrong ? now + exp - iat : exp;
}
