import { ToldError } from '~/core/helpers/errors';
import { Integration } from '~/core/integration';
import { getGlobalT } from '~/i18n';
import { AuthTypes, type RecordOf } from '~/schema';

/**
 * Asks the server about the user. Answers whether this user logs in with the identity provider. Throws for inactive
 * users.
 */
export async function checkUser(email: string): Promise<boolean> {
  const { Settings, authType } = await Integration.call<{
    Settings?: RecordOf<'User'>['Settings'];
    authType?: AuthTypes;
  }>('read-user-mobile', { key: email.toLowerCase() });
  if (!Settings?.IsUserActive) throw new ToldError(getGlobalT()('screens:Login.inactiveUserError'));
  return authType === AuthTypes.OAUTH || authType === AuthTypes.OIDC;
}
