/*
 * Proves who a user is and opens the session, and adds the browser services to the global
 * settings. The password check is shared: `logIn` uses it directly, and the sign-in service gets
 * it for its own page. `AuthType` in the user's settings decides which kind of proof `logIn`
 * accepts.
 */
import { AuthTypes, Pool } from '~/schema';
import { type Answer, type Answers, Refusal } from './answer';
import type { createCatalog } from './catalog';
import type { RecordStore } from './records';
import { type createSessions, isSame } from './sessions';
import { createSignIn } from './signIn';

/** The two kinds of login: by password, or with a token of the sign-in service. */
export function createLogin(
  passwords: Record<string, string>,
  records: RecordStore,
  sessions: ReturnType<typeof createSessions>,
  catalogAt: ReturnType<typeof createCatalog>['entry'],
) {
  const settingsOf = (user: string) => records.get(Pool.User, user)?.Settings;

  // A user without a password here is compared with a fresh random text, which no input can match
  // in practice. Inactive users fail even with the right password.
  const checkPassword = async (user: string, password: string) =>
    (await isSame(password, passwords[user] ?? crypto.randomUUID())) && !!settingsOf(user)?.IsUserActive;

  const service = createSignIn({ sessions, checkPassword });

  const logIn: Answer<{ email: string; password: string }> = async ({ email, password }, { signIn }) => {
    const user = email.toLowerCase();
    const settings = settingsOf(user);
    const usesService = settings?.AuthType === AuthTypes.OIDC || settings?.AuthType === AuthTypes.OAUTH;
    // For users of the sign-in service the `password` field carries its token, which must have
    // been issued to this same user.
    const isProven = usesService
      ? settings.IsUserActive && (await service.userOf(password)) === user
      : await checkPassword(user, password);
    // One message covers all causes, so it doesn't tell whether the user exists.
    if (!isProven) throw new Refusal(403, 'The user name or the password is wrong.');
    await signIn(user);
  };

  /** Adds the sign-in service and the external catalogue to the settings, if the device can show their pages. */
  const readGlobalSetting: Answer<{ id: string }> = ({ id }, { origin }) => {
    const settings = records.get(Pool.GlobalSettings, id);
    // Without an origin no page addresses can be built, so the stored settings go out unchanged.
    if (!settings || !origin) return settings;
    return {
      ...settings,
      ExternalCatalogProvider: catalogAt(origin),
      IdentityProviders: [...(settings.IdentityProviders ?? []), service.entry(origin)],
    };
  };

  return {
    respond: service.respond,
    answers: { 'login-user': logIn, 'read-global-setting-mobile': readGlobalSetting } satisfies Answers,
  };
}
