import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { setLanguage } from '~/i18n';
import { navigationRef } from '~/routing/navigationRef';
import { ERoute } from '~/schema';
import { startApp } from '~tests/app';
import { showScreens } from '~tests/showScreens';
import { LoginScreen } from './LoginScreen';

test("the user is told in their language that the identity provider can't be reached", async () => {
  const provider = {
    Type: 'MOBILE_SSO',
    AuthorizationEndpoint: 'https://id.invalid/authorize',
    OpenIdConfiguration: 'https://id.invalid/about',
  };
  const answers = {
    'read-user-mobile': () => ({ Settings: { IsUserActive: true }, authType: 'OIDC' }),
    'read-global-setting-mobile': () => ({ IdentityProviders: [provider] }),
  };
  const app = await startApp({ user: null, cloud: { answers } });
  onTestFinished(() => app.stop());
  setLanguage('DE');
  onTestFinished(() => setLanguage('EN'));
  await showScreens(app.store, ERoute.ORDERS, { [ERoute.LOGIN]: LoginScreen });
  navigationRef.navigate(ERoute.LOGIN);
  await page.getByRole('textbox').fill('ada@example.com');
  await page.getByRole('button', { name: 'Weiter' }).click();
  await expect.element(page.getByText('Etwas ist schiefgelaufen')).toBeVisible();
});
