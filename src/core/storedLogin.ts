import { createKey, decrypt, encrypt } from '~/device/encryption';
import { getItem, setItem } from '~/device/secureStorage';
import { orThrow } from './api';
import { oneAtATime } from './async';
import { GlobalContext } from './globalContext';
import { logFailure } from './log';

/** What the identity provider answered at single sign-on. */
export interface IdentityProviderAuth {
  id_token: string;
  session_state: string;
  /** Milliseconds since 1970; 0 when the token doesn't run out. */
  expires_in: number;
  scope: string;
  token_type: 'id_token';
}

/** What the device remembers of the last login, each under its own global variable. */
interface Credentials {
  /** The password, or the id token that stands in for it. */
  password: string;
  identityProviderAuth: IdentityProviderAuth;
}

/** What somebody signs in with. */
export interface Login {
  /** In lower case. */
  email: string;
  password: string;
  identityProviderAuth?: IdentityProviderAuth;
}

export interface UserContext extends Partial<Credentials> {
  email?: string;
  /** There is enough to log in again without asking. */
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
 * Remembers a login that was accepted. No credential ever stands beside the address of somebody else, or the next start
 * would open the wrong account: where that can't be made sure, it rejects and the login must be broken off.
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

/** The address stays, to be offered at the next login. Answers whether both are gone. */
export const forgetCredentials = async () =>
  (await Promise.all([GlobalContext.clear('password'), GlobalContext.clear('identityProviderAuth')])).every(
    Boolean,
  );

/** Keeps a credential encrypted. Answers whether it was stored. */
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
    return JSON.parse(await decrypt(encrypted, await getKey()));
  } catch (failure) {
    logFailure(`Cannot read ${name}: `, failure);
    return undefined;
  }
}

/** The key never leaves the device's secure storage but for this. */
const getKey = oneAtATime(async () => {
  const held = await getItem('credentialKey');
  if (held) return held;
  const key = createKey();
  await setItem('credentialKey', key);
  return key;
});
