import { createKey, decrypt, encrypt } from '~/device/encryption';
import { getItem, setItem } from '~/device/secureStorage';
import { orThrow } from './api';
import { oneAtATime } from './async';
import { GlobalContext } from './globalContext';
import { logFailure } from './log';

/** The answer of the identity provider after a single sign-on. */
export interface IdentityProviderAuth {
  id_token: string;
  session_state: string;
  /** Milliseconds since 1970 by the device's clock; 0 if the token doesn't expire. */
  expires_in: number;
  scope: string;
  token_type: 'id_token';
  /** The address that ends the user's session with the provider, if it has one. */
  end_session?: string;
}

/** The remembered credentials of the last login. Each has its own variable of the host. */
interface Credentials {
  /** The password, or the id token that takes its place. */
  password: string;
  identityProviderAuth: IdentityProviderAuth;
}

/** The data of a login. */
export interface Login {
  /** The user's address in lower case. */
  email: string;
  password: string;
  identityProviderAuth?: IdentityProviderAuth;
}

export interface UserContext extends Partial<Credentials> {
  email?: string;
  /** Whether there is enough to log in without asking the user. */
  isRemember: boolean;
  isSSO: boolean;
}

export async function getUserContext(): Promise<UserContext> {
  const email = await GlobalContext.read<string>('email');
  const password = await readCredential('password');
  const identityProviderAuth = await readCredential('identityProviderAuth');
  return {
    email,
    password,
    identityProviderAuth,
    isRemember: Boolean(email && (password || identityProviderAuth)),
    isSSO: Boolean(identityProviderAuth?.id_token),
  };
}

/**
 * Remembers an accepted login. Credentials must never be stored beside another user's address, or the next start would
 * open the wrong account. If that can't be guaranteed, this rejects and the login must be aborted.
 */
export async function rememberLogin({ email, password, identityProviderAuth }: Login): Promise<void> {
  if ((await GlobalContext.readOrThrow('email')) !== email) {
    await orThrow(forgetCredentials());
    await orThrow(GlobalContext.write('email', email));
  }
  await writeCredential('password', password);
  if (identityProviderAuth) await writeCredential('identityProviderAuth', identityProviderAuth);
  else await GlobalContext.clear('identityProviderAuth');
}

/** Removes the credentials and answers whether that worked. The address stays and is suggested at the next login. */
export const forgetCredentials = async () =>
  (await Promise.all([GlobalContext.clear('password'), GlobalContext.clear('identityProviderAuth')])).every(
    Boolean,
  );

/** Stores a credential encrypted. Answers whether that worked. */
export async function writeCredential<Name extends keyof Credentials>(name: Name, value: Credentials[Name]) {
  try {
    return await GlobalContext.write(name, await encrypt(JSON.stringify(value), await getKey()));
  } catch (failure) {
    logFailure(`Cannot protect ${name}: `, failure);
    return false;
  }
}

async function readCredential<Name extends keyof Credentials>(
  name: Name,
): Promise<Credentials[Name] | undefined> {
  const encrypted = await GlobalContext.read<string>(name);
  if (!encrypted) return undefined;
  try {
    return JSON.parse(await decrypt(encrypted, (await getItem(KEY)) ?? ''));
  } catch (failure) {
    logFailure(`Cannot read ${name}: `, failure);
    return undefined;
  }
}

/** The key is stored only in the device's secure storage. */
const KEY = 'credentialKey';

/** Answers the key, and creates it if there is none. Only call this to write: the device may just be unable to read it now. */
const getKey = oneAtATime(async () => {
  const held = await getItem(KEY);
  if (held) return held;
  const key = createKey();
  await setItem(KEY, key);
  return key;
});
