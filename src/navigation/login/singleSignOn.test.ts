/*
 * Checks how the answers of an identity provider are read and how the address of its page is
 * built. Most tests sign a token with a key pair made here, put it into a return address and hand
 * that to `readOutcome` with a matching `visit`. Each case changes a claim, a setting, the key or
 * the clock, so that its outcome can be traced to that change.
 */
import { exportJWK, generateKeyPair, type JWTPayload, SignJWT } from 'jose';
import { expect, it, onTestFinished, vi } from 'vitest';
import { startApp } from '~tests/app';
import { getSignInAddress, prepareVisit, readOutcome, type Visit } from './singleSignOn';

const keys = await generateKeyPair('ES256');
/**
 * The public half of this pair isn't in the key set of `visit`, so a signature made with it can't
 * be verified.
 */
const otherKeys = await generateKeyPair('ES256');

/**
 * The capitals in the email are deliberate: the tokens carry it in lower case and must still
 * match.
 */
const visit: Visit = {
  email: 'Ada@Example.com',
  provider: {
    AuthorizationEndpoint: 'https://id.example/authorize?tenant=7',
    RedirectUri: 'https://app.example/done',
    ClientId: 'app',
    Scope: 'openid',
  },
  issuer: 'https://id.example',
  keys: { keys: [await exportJWK(keys.publicKey)] },
  nonce: 'once',
  isRenewal: false,
};

/** The text for the user. It never contains anything from the address. */
const refused = { error: 'Your account could not be authenticated!', needsPage: false };

/**
 * `exp` counts seconds, and 4e9 lies many decades ahead.
 */
const good = { iss: 'https://id.example', aud: 'app', nonce: 'once', email: 'ada@example.com', exp: 4e9 };

/**
 * Signs the claims and reads the resulting return address. `provider` overrides single settings of
 * `visit`, and an argument left undefined falls back to its default. A claim set to undefined is
 * missing from the token, since JSON drops it.
 */
async function returnWith(
  claims: object,
  provider: Visit['provider'] = {},
  { privateKey } = keys,
  renewed?: JWTPayload,
) {
  const token = await new SignJWT({ ...claims }).setProtectedHeader({ alg: 'ES256' }).sign(privateKey);
  return readOutcome(`https://app.example/done#session_state=s&id_token=${token}`, {
    ...visit,
    renewed,
    provider: { ...visit.provider, ...provider },
  });
}

it.each([
  ['with all correct values', good, {}],
  ['without a name, which the server checks', { ...good, email: undefined }, {}],
  [
    'with the name in another claim',
    { ...good, email: 'a7', upn: 'ADA@example.com' },
    { UserProperty: 'upn' },
  ],
])('accepts a token %s', async (_, claims, provider) => {
  // `expires_in` is a point in time in milliseconds: an `exp` of 4e9 seconds becomes 4e12.
  expect(await returnWith(claims, provider)).toMatchObject({
    tokens: { session_state: 's', expires_in: 4e12, scope: 'openid', token_type: 'id_token' },
  });
});

it.each<[string, object, Visit['provider']?, typeof keys?]>([
  ['of somebody else', { ...good, email: 'bob@example.com' }],
  ['of another provider', { ...good, iss: 'https://other.example' }],
  ['for another app', { ...good, aud: 'other' }],
  ['for any app, where the settings name none', { ...good, aud: undefined }, { ClientId: undefined }],
  ['that has expired', { ...good, exp: 1 }],
  ['that never expires', { ...good, exp: undefined }],
  ['of an earlier visit', { ...good, nonce: 'before' }],
  ['signed by somebody else', good, {}, otherKeys],
])('refuses a token %s', async (_, claims, provider, signedBy) => {
  // With `needsPage`, a silent renewal goes on to ask the user instead of ending with the error.
  expect(await returnWith(claims, provider, signedBy)).toEqual({ ...refused, needsPage: true });
});

it('logs why it refuses a token, but not the token', async () => {
  const app = await startApp();
  onTestFinished(() => app.stop());
  await returnWith({ ...good, email: 'bob@example.com' });
  // Polls because the log entry may arrive after the outcome. It names the claim that didn't
  // match.
  await expect.poll(() => app.device.errors.join()).toContain('"email"');
  expect(app.device.errors.join()).not.toContain('eyJ');
});

// The last two columns are minutes from the real time: what the device's clock shows, and when the
// token should count as expired. Two hours fast, the real end at 60 has already passed for the
// device, so the hour is counted from its own clock: 120 + 60 = 180. Half an hour fast, the real
// end at 60 is still ahead and is kept. Three minutes slow, the hour ends at -3 + 60 = 57, before
// the real end.
it.each([
  ['two hours fast', 120, 180],
  ['half an hour fast', 30, 60],
  ['three minutes slow', -3, 57],
])('accepts a new token for an hour where the clock is %s, and renews it in time', async (_, wrong, end) => {
  const now = Math.floor(Date.now() / 1000);
  const after = (minutes: number) => (now + minutes * 60) * 1000;
  // Only `Date` is faked. Timers keep running, so nothing that waits for one gets stuck.
  vi.useFakeTimers({ now: after(wrong), toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  const outcome = await returnWith({ ...good, iat: now, nbf: now, exp: now + 3600 });
  expect(outcome).toMatchObject({ tokens: { expires_in: after(end) } });
});

// Undefined means that the address isn't the return address, or carries no answer, and that the
// visit goes on. Scheme, host and path must all match: a longer host that merely begins alike
// doesn't count, nor does a path that `..` leads elsewhere. An error text from the address is
// replaced by the app's own.
it.each([
  ['https://id.example/authorize#id_token=x', undefined],
  ['https://app.example/done', undefined],
  ['https://app.example/done#error_subcode=cancel&error=access_denied', 'cancelled'],
  ['https://app.example/done#error=login_required', { ...refused, needsPage: true }],
  ['https://app.example/done#error=Call+0900+1234', refused],
  ['https://app.example.evil.test/done#error=x', undefined],
  ['https://app.example/done/../other#error=x', undefined],
  ['http://app.example/done#error=x', undefined],
  ['https://app.example/done?x=1', 'cancelled'],
])('reads %s as %j', async (address, outcome) => {
  expect(await readOutcome(address, visit)).toEqual(outcome);
});

// For such schemes `URL.origin` is the text "null", so a comparison of origins alone would take
// both addresses for the same.
it("recognises an address with an app's own scheme", async () => {
  const provider = { ...visit.provider, RedirectUri: 'field.app://signed-in' };
  const read = (address: string) => readOutcome(address, { ...visit, provider });
  expect(await read('field.app://signed-in#error_subcode=cancel')).toBe('cancelled');
  expect(await read('other.app://signed-in#error_subcode=cancel')).toBeUndefined();
});

// Each row lacks the scheme in one address. The expected text stops after the host, so it fits
// both rows. The null entry shows that gaps in the list of providers are tolerated.
it.each([
  { AuthorizationEndpoint: 'id.example/authorize', OpenIdConfiguration: 'https://id.example/about' },
  { AuthorizationEndpoint: 'https://id.example/authorize', OpenIdConfiguration: 'id.example/about' },
])('names the address that is wrong in %j', async addresses => {
  const IdentityProviders = [null, { Type: 'MOBILE_SSO', ...addresses }];
  const answers = { 'read-global-setting-mobile': () => ({ IdentityProviders }) };
  const app = await startApp({ cloud: { answers } });
  await expect(prepareVisit('ada@example.com')).rejects.toThrow("Could not open url 'id.example/");
  await app.stop();
});

// `last` changes the claims of the expired token, `claims` those of the new one. A differing `sub`
// decides only if issuer and app are the same, as in the third row, where the list in `aud` still
// contains `app`. After a change of issuer or app id, `sub` can't be compared, and the email
// decides.
it.each<[string, 'tokens' | 'error', JWTPayload, object?]>([
  ['the same person', 'tokens', {}, { email: undefined }],
  ['somebody else', 'error', { sub: 'bob-3' }, { email: undefined }],
  ['somebody else who uses several apps', 'error', { sub: 'bob-3', aud: ['other', 'app'] }],
  ['the same address at another provider', 'tokens', { sub: '12', iss: 'https://old.example' }],
  ['another address there', 'error', { sub: '12', iss: 'https://old.example' }, { email: 'bob@example.com' }],
  ['the same address after the app got another id', 'tokens', { sub: '12', aud: 'old' }],
])('the renewal of a login for %s ends with %s', async (_, end, last, claims) => {
  const renewed = { iss: good.iss, aud: 'app', sub: 'ada-7', ...last };
  expect(await returnWith({ ...good, sub: 'ada-7', ...claims }, {}, keys, renewed)).toHaveProperty(end);
});

it("keeps the parameters that the page's address already has", () => {
  const { searchParams } = new URL(getSignInAddress(visit, 'none'));
  expect(Object.fromEntries(searchParams)).toMatchObject({
    tenant: '7',
    login_hint: 'Ada@Example.com',
    redirect_uri: 'https://app.example/done',
    prompt: 'none',
  });
  // An undefined prompt leaves the parameter out altogether, so the provider itself chooses
  // whether to ask.
  expect(getSignInAddress(visit, undefined)).not.toContain('prompt');
});
