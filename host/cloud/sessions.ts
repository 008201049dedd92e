import { jwtVerify, SignJWT } from 'jose';

/**
 * Creates sessions as signed tokens, which stay valid after a restart with the same secret. Only the sessions that
 * were ended by a logout are stored.
 */
export function createSessions(secret: string = crypto.randomUUID()) {
  let key = new TextEncoder().encode(secret);
  const ended = new Set<string>();

  async function read(token: string) {
    const { payload } = (await jwtVerify(token, key).catch(() => undefined)) ?? {};
    const { sub: user, jti: id } = payload ?? {};
    return user && id && !ended.has(id) ? { user, id } : undefined;
  }

  return {
    /**
     * Another login of the same user continues the session, so that a logout ends it whichever of its tokens is sent.
     */
    async open(user: string, present = '') {
      const session = await read(present);
      const id = session?.user === user ? session.id : crypto.randomUUID();
      return new SignJWT({ sub: user, jti: id }).setProtectedHeader({ alg: 'HS256' }).sign(key);
    },

    /** The user of a session; "" if it isn't valid. */
    userOf: async (token = '') => (await read(token))?.user ?? '',

    async end(token: string) {
      const session = await read(token);
      if (session) ended.add(session.id);
    },

    endAll: () => {
      key = new TextEncoder().encode(crypto.randomUUID());
    },
  };
}

/** Compares digests, so that the time it takes reveals nothing about the password. */
export async function isSame(given: string, expected: string): Promise<boolean> {
  const digest = (text: string) => crypto.subtle.digest('SHA-256', new TextEncoder().encode(text));
  const [a, b] = await Promise.all([digest(given), digest(expected)]);
  return String(new Uint8Array(a)) === String(new Uint8Array(b));
}
