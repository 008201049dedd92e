import { expect, test } from 'vitest';
import type { CloudPaths } from '../protocol';
import { createCloud } from '.';

const ANN = 'ann@example.com';
const BOB = 'bob@example.com';
const person = (Email: string) => ({ Email, Settings: { IsUserActive: true, AuthType: 'OIDC' } });
const cloud = createCloud({
  records: { User: [person(ANN), person(BOB)], GlobalSettings: [{ GlobalSettingsId: 'GLOBAL_SETTING' }] },
  users: { [ANN]: 'secret', [BOB]: 'secret' },
});

async function call(name: string, payload: object) {
  const body = { calls: [{ name, payload }] };
  const answer = await cloud.line({ path: 'integrations', body, origin: 'https://app.example' });
  return (answer.body as CloudPaths['integrations']['answers']).results[0];
}

async function visit(changes: Record<string, string> = {}, init?: RequestInit) {
  const { data } = { ...(await call('read-global-setting-mobile', { id: 'GLOBAL_SETTING' })) };
  const [provider] = (data as { IdentityProviders: Record<string, string>[] }).IdentityProviders;
  const asked = {
    client_id: provider?.ClientId,
    redirect_uri: provider?.RedirectUri,
    nonce: 'n',
    ...changes,
  };
  const parameters = new URLSearchParams(asked as Record<string, string>);
  return cloud.signIn(new Request(`${provider?.AuthorizationEndpoint}?${parameters}`, init));
}
const answerOf = (response: Response) =>
  new URLSearchParams(new URL(response.headers.get('Location') ?? '').hash.slice(1));

test('a token of the sign-in service logs in only the user whom it names', async () => {
  const signIn = (password: string) =>
    visit({}, { method: 'POST', body: new URLSearchParams({ email: ANN, password }) });
  expect((await signIn('wrong')).status).toBe(200);
  const signedIn = await signIn('secret');
  const password = answerOf(signedIn).get('id_token');

  expect(await call('login-user', { email: ANN, password })).toMatchObject({ status: 200 });
  expect(await call('login-user', { email: BOB, password })).toMatchObject({ status: 403 });
  expect(await call('login-user', { email: ANN, password: 'secret' })).toMatchObject({ status: 403 });

  const Cookie = signedIn.headers.get('Set-Cookie') ?? '';
  expect(answerOf(await visit({ prompt: 'none' }, { headers: { Cookie } })).has('id_token')).toBe(true);
  expect(answerOf(await visit({ prompt: 'none' })).get('error')).toBe('login_required');
  expect(signedIn.headers.get('Cache-Control')).toBe('no-store');

  const address = 'https://app.example/sign-in';
  const about = await (await cloud.signIn(new Request(`${address}/openid-configuration`))).json();
  await cloud.signIn(new Request(about.end_session_endpoint, { method: 'POST', headers: { Cookie } }));
  const after = await visit({ prompt: 'none' }, { headers: { Cookie } });
  expect(answerOf(after).get('error')).toBe('login_required');
});

test('the sign-in service sends tokens only to the app, and shows its parameters as plain text', async () => {
  expect((await visit({ redirect_uri: 'https://evil.example' })).status).toBe(400);
  expect(await (await visit({ login_hint: '"><script>' })).text()).not.toContain('"><script>');
});
