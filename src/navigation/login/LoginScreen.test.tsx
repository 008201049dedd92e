import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { setLanguage } from '~/i18n';
import { navigationRef } from '~/routing/navigationRef';
import { ERoute } from '~/schema';
import { startApp } from '~tests/app';
import { showScreens } from '~tests/showScreens';
import { LoginScreen } from './LoginScreen';

/** Shows the login of a user whose identity provider can't be reached. */
async function showLogin() {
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
}

test("the user is told in their language that the identity provider can't be reached", async () => {
  await showLogin();
  await page.getByRole('textbox').fill('ada@example.com');
  await page.getByRole('button', { name: 'Weiter' }).click();
  await expect.element(page.getByText('Etwas ist schiefgelaufen')).toBeVisible();
});

test.each([
  ['to a renewal from before the logout', { subject: 'ada', end: Date.now() + 60_000 }],
  ['to a visit that began long ago', { end: Date.now() - 1 }],
])('an answer %s logs nobody in and is forgotten', async (_, visit) => {
  const address = `${location.origin}/signed-in.html#id_token=x`;
  localStorage.setItem(
    'signedIn',
    JSON.stringify({ email: 'ada@example.com', nonce: 'n', address, ...visit }),
  );
  await showLogin();
  await expect.poll(() => localStorage.getItem('signedIn')).toBeNull();
  await expect.element(page.getByRole('button', { name: 'Weiter' })).toHaveAttribute('aria-busy', 'false');
  await expect.element(page.getByRole('textbox')).toHaveValue('');
});
