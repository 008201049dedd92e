import { exportJWK, generateKeyPair, jwtVerify, SignJWT } from 'jose';
import { IdentityProviderType, type RecordOf } from '~/schema';
import type { createSessions } from './sessions';
import { formFor, toPage } from './signInPage';

const CLIENT = 'field-service';
const BASE = '/sign-in';

interface Parts {
  sessions: ReturnType<typeof createSessions>;
  /** Whether the password belongs to an active user. */
  checkPassword: (email: string, password: string) => Promise<boolean>;
}

const toCookie = (session: string) => ({
  'Set-Cookie': `user=${session}; Path=${BASE}; HttpOnly; SameSite=Lax`,
});

const readCookie = ({ headers }: Request) => /\buser=([^;]+)/.exec(headers.get('Cookie') ?? '')?.[1] ?? '';

/**
 * The identity provider: a page on which users sign in, and signed tokens that name them. It has the app's origin,
 * since a browser reveals the address of a frame only to pages of the same origin.
 */
export function createSignIn({ sessions, checkPassword }: Parts) {
  const keys = generateKeyPair('ES256');

  const createToken = async (email: string, issuer: string, nonce: string) =>
    new SignJWT({ email, nonce })
      .setProtectedHeader({ alg: 'ES256' })
      .setIssuer(issuer)
      .setAudience(CLIENT)
      // Each provider has ids of its own for the same people.
      .setSubject(`${email} at ${issuer}`)
      .setIssuedAt()
      .setExpirationTime('1h')
      .sign((await keys).privateKey);

  /** Shows the sign-in form, checks what was typed, or recognises a user who has signed in before. */
  async function authorize(request: Request): Promise<Response> {
    const { origin, searchParams } = new URL(request.url);
    const asked = (name: string) => searchParams.get(name) ?? '';
    const back = `${origin}${BASE}/done`;
    if (asked('client_id') !== CLIENT || asked('redirect_uri') !== back)
      return new Response('This app is not registered here.', { status: 400 });

    const answer = (parameters: Record<string, string>, cookie?: string) =>
      new Response(null, {
        status: 303,
        headers: {
          Location: `${back}#${new URLSearchParams(parameters)}`,
          'Cache-Control': 'no-store',
          ...(cookie && toCookie(cookie)),
        },
      });

    if (asked('prompt') === 'none') {
      const user = await sessions.userOf(readCookie(request));
      if (!user) return answer({ error: 'login_required' });
      return answer({ id_token: await createToken(user, origin + BASE, asked('nonce')) });
    }
    if (request.method !== 'POST') return toPage(formFor(asked('login_hint')));

    const typed = new URLSearchParams(await request.text());
    const email = (typed.get('email') ?? '').trim().toLowerCase();
    if (!(await checkPassword(email, typed.get('password') ?? '')))
      return toPage(formFor(email, 'The e-mail address or the password is wrong.'));
    return answer(
      { id_token: await createToken(email, origin + BASE, asked('nonce')) },
      await sessions.open(email),
    );
  }

  return {
    /** The entry of the global settings that tells the app where to find the service. */
    entry: (origin: string) =>
      ({
        Type: IdentityProviderType.MOBILE_SSO,
        AuthorizationEndpoint: `${origin}${BASE}/authorize`,
        OpenIdConfiguration: `${origin}${BASE}/openid-configuration`,
        RedirectUri: `${origin}${BASE}/done`,
        ClientId: CLIENT,
        GrantType: 'implicit',
        Scope: 'openid email',
      }) satisfies NonNullable<RecordOf<'GlobalSettings'>['IdentityProviders']>[number],

    /** The user whom a token names; "" if it isn't valid. */
    async userOf(token: string): Promise<string> {
      const verified = await jwtVerify(token, (await keys).publicKey, { audience: CLIENT }).catch(
        () => undefined,
      );
      return String(verified?.payload.email ?? '');
    },

    /** Answers requests to addresses below `/sign-in`. */
    async respond(request: Request): Promise<Response> {
      const { origin, pathname } = new URL(request.url);
      switch (pathname) {
        case `${BASE}/openid-configuration`:
          return Response.json({
            issuer: origin + BASE,
            jwks_uri: `${origin}${BASE}/keys`,
            end_session_endpoint: `${origin}${BASE}/end`,
          });
        case `${BASE}/keys`:
          return Response.json({ keys: [await exportJWK((await keys).publicKey)] });
        case `${BASE}/authorize`:
          return authorize(request);
        case `${BASE}/end`:
          await sessions.end(readCookie(request));
          return new Response(null, { status: 204, headers: toCookie('') });
        case `${BASE}/done`:
          return toPage('');
        default:
          return new Response(null, { status: 404 });
      }
    },
  };
}
