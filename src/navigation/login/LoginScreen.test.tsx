/*
 * Runs the login screen in a real browser against an app whose cloud answers are faked. The tests
 * type and press as a user would and look for the German texts. Those about a returning user first
 * put an answer into `localStorage`, because the screen has to find it there when it opens.
 */
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { guardDoublePresses } from '~/device/doublePress';
import { setLanguage } from '~/i18n';
import { navigationRef } from '~/routing/navigationRef';
import { ERoute } from '~/schema';
import { startApp } from '~tests/app';
import { pressAgain } from '~tests/pressAgain';
import { showScreens } from '~tests/showScreens';
import { LoginScreen } from './LoginScreen';

/** Shows the login of a user whose identity provider can't be reached, or who has a password. */
async function showLogin(authType = 'OIDC') {
  // The top-level domain `.invalid` is reserved and never resolves, so the provider stays out of
  // reach on any network.
  const provider = {
    Type: 'MOBILE_SSO',
    AuthorizationEndpoint: 'https://id.invalid/authorize',
    OpenIdConfiguration: 'https://id.invalid/about',
  };
  // `OIDC` leads to the identity provider. `PASSWORD` is neither of the two types that do, so it
  // leads to the password field.
  const answers = {
    'read-user-mobile': () => ({ Settings: { IsUserActive: true }, authType }),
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

test('a double press on the button of the first step presses nothing in the second', async () => {
  // The guard has to be in place before the first press. What it returns is run at the end of the
  // test.
  onTestFinished(guardDoublePresses());
  await showLogin('PASSWORD');
  await page.getByRole('textbox').fill('ada@example.com');
  await page.getByRole('button', { name: 'Weiter' }).click();
  const password = page.getByPlaceholder('Passwort');
  // The password field takes the focus when it appears, so this waits for the second step.
  await expect.element(password).toHaveFocus();
  pressAgain(page.getByRole('button', { name: 'Login' }).element());
  await expect.element(password).toHaveFocus();
  // The message would come a moment later.
  await new Promise(resolve => setTimeout(resolve, 300));
  // `elements()` doesn't wait or retry, so without the pause above this would pass before a
  // message could appear.
  expect(page.getByText('Ein Passwort wird benötigt').elements()).toEqual([]);
});

/** Notes a visit to the provider's page whose answer waits for the app. */
const noteAnswer = (visit: object) =>
  localStorage.setItem(
    'signedIn',
    JSON.stringify({
      email: 'ada@example.com',
      nonce: 'n',
      address: `${location.origin}/signed-in.html#id_token=x`,
      ...visit,
    }),
  );

test('a login goes on if the app was updated while the user was at the provider', async () => {
  // The earlier version noted no `isRenewal`.
  noteAnswer({ end: Date.now() + 60_000 });
  // The note has to exist before the screen opens. The filled-in name shows that the answer was
  // taken up.
  await showLogin();
  await expect.element(page.getByRole('textbox')).toHaveValue('ada@example.com');
});

// Each row breaks one condition only: the first is still in time but belongs to a renewal, the
// second belongs to a login but ended a millisecond ago.
test.each([
  ['to a renewal from before the logout', { isRenewal: true, end: Date.now() + 60_000 }],
  ['to a visit that began long ago', { isRenewal: false, end: Date.now() - 1 }],
])('an answer %s logs nobody in and is forgotten', async (_, visit) => {
  noteAnswer(visit);
  await showLogin();
  await expect.poll(() => localStorage.getItem('signedIn')).toBeNull();
  // Waits until the screen is idle. Before that, an empty field wouldn't prove that the answer was
  // turned down.
  await expect.element(page.getByRole('button', { name: 'Weiter' })).toHaveAttribute('aria-busy', 'false');
  await expect.element(page.getByRole('textbox')).toHaveValue('');
});
