/*
 * Plays the single sign-on with an identity provider on an origin of its own, whose pages refuse
 * to be shown in a frame. `moveProvider` enters that provider in the cloud's settings and answers
 * its addresses from the cloud's own sign-in service, so no real host is contacted. The login then
 * runs in a popup window or, where none opens, in the page itself, and comes back through
 * `/signed-in.html`. Later steps let the token run out with `endToken` and compare `countLogins`
 * before and after, to tell a renewed login from one that merely still seems valid.
 */
import type { Page } from 'playwright-core';
import { test } from 'vitest';
import { testIds } from '~/components/testIds';
import { IdentityProviderType } from '~/schema';
import type { Cloud } from '~host/cloud';
import { AYLIN, NILS, PASSWORD } from '~host/demo/people';
import {
  dismiss,
  endInBackground,
  logIn,
  openMenu,
  prepareJourneys,
  pressButton,
  restart,
  see,
  untilReady,
} from '~tests/journey';

const start = prepareJourneys();

const PROVIDER = 'https://id.example/sign-in';

/**
 * Moves the cloud's sign-in service to an origin of its own. As most identity providers it can't be shown in a frame, and gets no
 * cookies there.
 */
async function moveProvider(page: Page, cloud: Cloud, address = PROVIDER) {
  const done = `${address}/done`;
  const RedirectUri = new URL('/signed-in.html', page.url()).href;
  const provider = {
    Type: IdentityProviderType.MOBILE_SSO,
    AuthorizationEndpoint: `${address}/authorize`,
    OpenIdConfiguration: `${address}/openid-configuration`,
    RedirectUri,
    ClientId: 'field-service',
    Scope: 'openid email',
  };
  const settings = cloud.records.get('GlobalSettings', 'GLOBAL_SETTING');
  // The other settings are kept, but the list of providers is replaced, so the app finds just this
  // one.
  cloud.records.put('GlobalSettings', { ...settings, IdentityProviders: [provider] });

  // The route belongs to the context and not to the page, so that it also covers popup windows.
  await page.context().route(`${address}/**`, async route => {
    const asked = route.request();
    // The service itself only returns to its own origin.
    const url = asked.url().replace(encodeURIComponent(RedirectUri), encodeURIComponent(done));
    // `postData()` is null for a GET, which `Request` accepts. A GET with a body would make the
    // constructor throw.
    const request = new Request(url, { method: asked.method(), body: asked.postData() });
    const answer = await cloud.signIn(request);
    const { location, ...headers } = Object.fromEntries(answer.headers);
    await route.fulfill({
      status: answer.status,
      headers: {
        ...headers,
        ...(location && { location: location.replace(done, RedirectUri) }),
        'access-control-allow-origin': '*',
        'x-frame-options': 'DENY',
      },
      body: await answer.text(),
    });
  });
}

/** Logs in on the identity provider's page. */
async function signIn(provider: Page) {
  await provider.getByLabel('Password').fill(PASSWORD);
  await provider.getByRole('button').click();
}

/** Starts a tablet and logs in, with the provider's page in a window. */
async function startLoggedIn() {
  const { page, cloud } = await start('tablet');
  await page.getByTestId(testIds.login.fields.username).fill(NILS);
  await moveProvider(page, cloud);
  await page.getByTestId(testIds.login.submit).click();
  // The wait for the popup starts together with the click, since the window could otherwise open
  // unnoticed.
  const [provider] = await Promise.all([page.waitForEvent('popup'), pressButton(page, 'Login')]);
  await signIn(provider);
  await untilReady(page);
  return page;
}

/** Whatever the browser keeps for the next user of the device. */
const readStorage = (page: Page) => page.evaluate(() => JSON.stringify([localStorage, sessionStorage]));

/** Two hours later the token has run out. */
function endToken() {
  // Playwright sends the source of `endToken` to the page, so the function may use nothing from
  // this module. The saved original keeps the replacement from calling itself.
  const now = Date.now;
  Date.now = () => now() + 2 * 3_600_000;
}

/**
 * `untilReady` can also succeed with an old login, so a renewal is proved by a rising count of
 * these requests.
 */
const countLogins = (cloud: Cloud) => cloud.requests.filter(({ name }) => name === 'login-user').length;

test.concurrent('an identity provider that refuses frames opens in a window, of which no token is left', async ({
  expect,
}) => {
  const page = await startLoggedIn();

  expect(await readStorage(page)).not.toContain('signedIn');
  const history = await page.context().newPage();
  await history.goto('chrome://history');
  // `count()` doesn't wait and would give 0 for a list that is still empty. Once this entry is
  // there the history has been drawn, and the 0 below means something.
  await history.locator('a[href$="/signed-in.html"]').waitFor();
  expect(await history.locator('a[href*="#id_token"]').count()).toBe(0);

  // A page that can't close waits for the end of the app, which has no use for the answer.
  await history.goto(new URL('/signed-in.html#id_token=x', page.url()).href);
  await see(history, 'The app is open in another tab.');
  expect(await readStorage(history)).not.toContain('id_token');
});

test.concurrent('the page to which the identity provider returns leads to no other host', async () => {
  const { page, gateway } = await start('phone');
  // Taken as a relative address, a path that begins with `//` names another host. The browser
  // sends `%2f` undecoded, so the page sees this path as its own although the gateway serves
  // `/signed-in.html` for it.
  const path = '//evil.example/..%2fsigned-in.html';
  // As nginx does it.
  gateway.answer = (request, _, next) => {
    if (request.url === path) request.url = '/signed-in.html';
    next();
  };
  // The origin in front keeps this first request at the app. The login button can then only appear
  // if the page has led back to the app.
  await page.goto(`${new URL(page.url()).origin}${path}#x`);
  await page.getByTestId(testIds.login.submit).waitFor();
});

// `%s` in the title takes the text of each pair, and the flag decides when the user finishes at
// the provider.
test.concurrent.for([
  ['before the app starts again', true],
  ['once the app has started again', false],
] as const)('a login finished %s counts, also at a new provider', async ([, isFirst], { expect }) => {
  const { page, cloud } = await start('phone');
  await page.getByTestId(testIds.login.fields.username).fill(NILS);
  await moveProvider(page, cloud);
  await page.getByTestId(testIds.login.submit).click();

  /** The phone ends the app while the user is on the provider's page. Answers the page on which it starts again. */
  async function logInElsewhere(page: Page) {
    const [provider] = await Promise.all([page.waitForEvent('popup'), pressButton(page, 'Login')]);
    // With `isFirst` the login ends inside this callback, before the app runs again. Otherwise the
    // callback does nothing, and the old provider window is used once the new page shows its
    // button.
    const next = await endInBackground(page, async () => {
      if (isFirst) await signIn(provider);
    });
    if (!isFirst) {
      await next.getByRole('button', { name: /Proceed|Login/ }).waitFor();
      await signIn(provider);
    }
    return next;
  }
  const next = await logInElsewhere(page);
  await untilReady(next);

  // The second round combines a changed address with a token that has run out. The script works
  // from the next load on, so both meet the app at the restart.
  await moveProvider(next, cloud, 'https://new.example/sign-in');
  await next.context().addInitScript(endToken);
  const logins = countLogins(cloud);
  await restart(next);
  const last = await logInElsewhere(next);
  // Without this wait `untilReady` could be content with the first login.
  await expect.poll(() => countLogins(cloud)).toBeGreaterThan(logins);
  await untilReady(last);
  expect(await readStorage(last)).not.toContain('signedIn');
});

test.concurrent('where no window opens, the whole page goes to the identity provider and comes back, also for a renewal', async ({
  expect,
}) => {
  const { page, cloud } = await start('phone');
  // Kept now, because `page.url()` will be an address of the provider when the app's is needed.
  const appUrl = page.url();
  await page.addInitScript(() => {
    // `null` is what `window.open` returns when the browser blocks a popup. The reload below makes
    // the script effective.
    window.open = () => null;
  });
  await page.reload();
  await page.getByTestId(testIds.login.fields.username).fill(NILS);
  await moveProvider(page, cloud);
  await page.getByTestId(testIds.login.submit).click();
  await pressButton(page, 'Login');
  // The page itself now shows the provider, so it is passed where the other journeys pass the
  // popup.
  await signIn(page);
  await untilReady(page);

  await page.addInitScript(endToken);
  const logins = countLogins(cloud);
  const title = page.getByRole('textbox', { name: 'Title', exact: true });
  const beginOrder = async () => {
    await page.getByTestId(testIds.orders.actions.button).click();
    await page.getByTestId(testIds.orders.actions.work).click();
  };
  /** What the user does until the provider answers the next time. */
  const meanwhile = (write: () => Promise<void>) =>
    page.context().route(
      `${PROVIDER}/openid-configuration`,
      async route => {
        // The app is waiting for the provider's configuration at this moment, so the input exists,
        // unsaved, before the page can leave. `fallback` then hands the request to the route of
        // `moveProvider`, and `times: 1` leaves later requests alone.
        await write();
        await route.fallback();
      },
      { times: 1 },
    );
  await meanwhile(async () => {
    await beginOrder();
    await title.fill('The pump drips');
  });
  // Some providers show their login page even where they should only answer that they need the user.
  await page
    .context()
    .route(/prompt=none/, route => route.fulfill({ headers: { 'x-frame-options': 'DENY' } }));
  // The restart triggers the renewal, so both routes above have to be in place by now.
  await restart(page);
  await pressButton(page, 'Login');
  await page.context().unroute(/prompt=none/);

  // Who cancels there can go on working until the next sync.
  await page.getByLabel('Password').waitFor();
  // Going to the return address with `access_denied`, the OAuth error for a refused request,
  // stands in for a cancel button at the provider.
  await page.evaluate(address => location.assign(address), `${appUrl}signed-in.html#error=access_denied`);
  await dismiss(page, 'Your account could not be authenticated!');
  await beginOrder();
  // The page has been left and loaded again since the title was typed, so the text can only come
  // from what the app had put aside.
  await expect.poll(() => title.inputValue()).toBe('The pump drips');
  await pressButton(page, 'back');
  await pressButton(page, 'Continue');
  // Not every form gets its input back.
  await meanwhile(async () => {
    await openMenu(page);
    await page.getByText('My Times').click();
    await page.getByTestId(testIds.myTimes.plusButton).click();
    await page.getByLabel('Type').click();
    await page.getByRole('option', { name: 'Others' }).click();
    await page.getByLabel('Activity Types').click();
    await page.getByRole('option', { name: 'Training' }).click();
  });
  await page.getByTestId(testIds.header.syncButton).click();
  await pressButton(page, 'Login');
  // This input would be lost with the page, so the app has to ask before it leaves for the
  // provider.
  await see(page, 'You have unsaved changes');
  await pressButton(page, 'Continue');
  await signIn(page);
  await expect.poll(() => countLogins(cloud)).toBeGreaterThan(logins);
  await untilReady(page);
  expect(await readStorage(page)).not.toContain('signedIn');
});

test.concurrent('a user whose login is not renewed any more can be logged out, and the next one gets in', async () => {
  const page = await startLoggedIn();

  await page.addInitScript(endToken);
  // Without the provider's cookies the login can't be renewed silently, and the run-out token
  // makes a renewal necessary.
  await page.context().clearCookies();
  await restart(page);
  const logOut = async () => {
    await openMenu(page);
    await page.getByTestId(testIds.drawer.logout).click();
  };
  await pressButton(page, 'Cancel');
  await logOut();
  // Closing this dialog must leave the user logged in, or the menu couldn't be opened for the
  // second attempt.
  await page.getByRole('dialog').getByText('Close', { exact: true }).click();
  await logOut();
  await see(page, 'nobody can log in on this device');
  await pressButton(page, 'Confirm');
  await logIn(page, AYLIN);
  await untilReady(page);
  await openMenu(page);
  await see(page, 'Aylin Demir');
});
