import { jwtVerify, SignJWT } from 'jose';

/**
 * Signs sessions instead of keeping them, so that they outlive a restart that uses the same secret. Only those that a
 * logout has ended are kept.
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
    /** Who logs in again goes on with the same session, so that one logout ends it whichever token is given. */
    async open(user: string, present = '') {
      const session = await read(present);
      const id = session?.user === user ? session.id : crypto.randomUUID();
      return new SignJWT({ sub: user, jti: id }).setProtectedHeader({ alg: 'HS256' }).sign(key);
    },

    /** Whose session it is; "" when it isn't valid. */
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

/** Compares digests, so that the time it takes tells nothing of the password. */
export async function isSame(given: string, expected: string): Promise<boolean> {
  const digest = (text: string) => crypto.subtle.digest('SHA-256', new TextEncoder().encode(text));
  const [a, b] = await Promise.all([digest(given), digest(expected)]);
  return String(new Uint8Array(a)) === String(new Uint8Array(b));
}
