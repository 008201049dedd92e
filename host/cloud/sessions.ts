import { jwtVerify, SignJWT } from 'jose';

/** Signs sessions instead of keeping them, so that they outlive a restart that uses the same secret. */
export function createSessions(secret: string = crypto.randomUUID()) {
  let key = new TextEncoder().encode(secret);
  return {
    open: (user: string) => new SignJWT({ sub: user }).setProtectedHeader({ alg: 'HS256' }).sign(key),

    /** Whose session it is; "" when it isn't valid. */
    userOf: async (token = '') => {
      const verified = await jwtVerify(token, key).catch(() => undefined);
      return verified?.payload.sub ?? '';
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
