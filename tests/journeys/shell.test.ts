/*
 * Plays whole journeys in a browser against a simulated cloud: login by password and by single
 * sign-on, start without a connection, update, logout, and the keeping of unsent or unsaved input.
 * A test gets its page from `start`, and some also change the `cloud` beside it to provoke a
 * situation. Two kinds of failure are kept apart: `cloud.offline` makes the cloud unreachable,
 * whereas `setOffline` on the browser context takes the network from the page itself. After a
 * login or a restart, `untilReady` has to finish before data is read from the device.
 */
import type { Page } from 'playwright-core';
import { test } from 'vitest';
import { testIds } from '~/components/testIds';
import { AYLIN, LENA, MARTA, NILS, PASSWORD } from '~host/demo/people';
import {
  askDevice,
  dismiss,
  logIn,
  openMenu,
  prepareJourneys,
  pressButton,
  restart,
  untilFetched,
  untilReady,
} from '~tests/journey';

const start = prepareJourneys();
const PUMP = 'Pump leaks in the boiler room';

/**
 * Asks the device and not `cloud.records`, so an expectation on the result concerns what this
 * device holds for its user.
 */
const readPool = (page: Page, poolname: string) => askDevice(page, 'queryBusinessObjects', { poolname });

test.concurrent('a technician logs in by password, and later starts the app without a connection', async ({
  expect,
}) => {
  const { page, cloud } = await start('phone');
  await logIn(page, LENA, 'wrong');
  await dismiss(page, 'The user name or the password is wrong.');
  // The form is sent again as it stands, wrong password included. The message must now speak of
  // the connection, not of the password.
  cloud.offline = true;
  await page.getByTestId(testIds.login.submit).click();
  await dismiss(page, 'Could not communicate with the cloud.');
  cloud.offline = false;
  // The user name is an e-mail address with capitals here, so the login has to work for another
  // spelling than `LENA`.
  await logIn(page, 'Lena.Hofer@Brunntal.example');
  await untilReady(page);
  expect(await readPool(page, 'WorkOrder')).toContain(PUMP);
  // Two attempts have failed before this login, yet the translations may have been requested just
  // once.
  expect(cloud.requests.filter(({ name }) => name === 'read-translations-mobile')).toHaveLength(1);

  // This has to come before the cloud goes away, because the reload must manage with what has
  // arrived by then.
  await untilFetched(page);
  cloud.offline = true;
  await page.reload();
  await page.getByText('An error occured during syncronization!').waitFor();
  await untilReady(page);
  cloud.offline = false;

  // From here the page has no network at all, so the restart depends on what the browser has kept.
  await page.context().setOffline(true);
  await restart(page);
  await untilReady(page);
  await page.getByTestId(testIds.tabs.calendar).waitFor();
  await page.getByTestId(testIds.header.syncButton).click();
  await page.getByText('Please connect your device with the internet').waitFor();

  // As after damage to the device's data.
  await askDevice(page, 'deleteBusinessObject', { poolname: 'User', key: LENA });
  // The network is still off, so the deleted record can't be fetched anew and the start has to end
  // in the message.
  await restart(page);
  await dismiss(page, 'Your user data has not reached this device.');
});

test.concurrent('fonts that a broken connection has cut off are fetched again after the login', async ({
  expect,
}) => {
  // A service worker could answer the font requests before `page.route` sees them, so it is
  // blocked.
  const { page } = await start('phone', { serviceWorkers: 'block' });
  const readStates = () => page.evaluate(() => Array.from(document.fonts, ({ status }) => status));
  await page.route(/woff2$/, route => route.abort());
  await page.reload();
  // The failure must have happened before the route is removed. Otherwise the fonts might simply
  // load, and nothing would be fetched again.
  await expect.poll(readStates).toContain('error');
  await page.unroute(/woff2$/);
  await logIn(page, LENA);
  // The set reduces the states to the distinct ones: loaded, loaded, error gives two members, and
  // the poll goes on. A page without fonts gives an empty set, which doesn't pass either.
  await expect.poll(async () => new Set(await readStates())).toEqual(new Set(['loaded']));
});

/** Logs in on the identity provider's page. */
async function signIn(page: Page, email: string) {
  // A frame locator is resolved at each use, so it can be made before the click that brings up the
  // frame.
  const provider = page.frameLocator('iframe');
  await page.getByTestId(testIds.login.submit).click();
  await provider.getByLabel('E-mail').fill(email);
  await provider.getByLabel('Password').fill(PASSWORD);
  await provider.getByRole('button').click();
}

test.concurrent('single sign-on refuses other users, and a question precedes the update of the app', async ({
  expect,
}) => {
  const { page, cloud } = await start('tablet');
  const provider = page.frameLocator('iframe');
  // The name in the app's form decides who may come in. The password at the provider is right for
  // `MARTA` too, but she isn't the user asked for.
  await page.getByTestId(testIds.login.fields.username).fill(NILS);
  await signIn(page, MARTA);
  await dismiss(page, 'Your account could not be authenticated!');
  await signIn(page, NILS);
  await untilReady(page);

  cloud.bundles = cloud.bundles.map(bundle => ({ ...bundle, version: '99.0.0' }));
  await page.getByTestId(testIds.header.syncButton).click();
  await page.getByText('A new app version is available.').waitFor();
  // The wait begins before the click, since the page could otherwise have loaded before anyone
  // listens.
  const restarted = page.waitForEvent('load');
  await page.getByRole('button', { name: 'Confirm' }).click();
  await restarted;
  await untilReady(page);
  await openMenu(page);
  await page.getByText('- 99.0.0').waitFor();

  // Two hours later the token has run out, and the provider doesn't know the user any more.
  await page.addInitScript(() => {
    // The replacement calls the function saved here. If it called `Date.now()` it would call
    // itself without end. The script takes effect with the next load, hence the restart.
    const now = Date.now;
    Date.now = () => now() + 2 * 3_600_000;
  });
  await page.context().clearCookies();
  await restart(page);
  await provider.getByLabel('Password').waitFor();
  const countVisits = () => cloud.requests.filter(({ name }) => name === 'read-global-setting-mobile').length;
  // Counted before the dialog is closed, so that a higher number can only come from a later
  // request.
  const visits = countVisits();
  await page.keyboard.press('Escape');
  // The sync goes on and asks again, but no more in the user's way.
  await expect.poll(countVisits).toBeGreaterThan(visits);
  // The first dialog must be gone, or the password field awaited after the click could still be
  // the old one.
  await page.locator('iframe').waitFor({ state: 'detached' });
  await page.getByTestId(testIds.header.syncButton).click();
  await provider.getByLabel('Password').waitFor();
  await page.keyboard.press('Escape');
  // The message of the first sync may still be shown beside the dialog.
  await page.getByRole('dialog').getByText('Close', { exact: true }).click();
  await pressButton(page, 'See more');
  await page.getByText('Reassign', { exact: true }).click();
  await page.getByRole('textbox', { name: 'Technician' }).fill('Aylin');
  await page.getByText('Aylin Demir').last().click();
  await pressButton(page, 'Confirm');
  await dismiss(page, 'Your account could not be authenticated!');
});

test.concurrent('after a logout the identity provider gives nobody a token of the user', async ({
  expect,
}) => {
  const { page } = await start('phone');
  await page.getByTestId(testIds.login.fields.username).fill(NILS);
  await signIn(page, NILS);
  await untilReady(page);
  await openMenu(page);
  await page.getByTestId(testIds.drawer.logout).click();
  await page.getByTestId(testIds.login.fields.username).waitFor();
  const asked = new URLSearchParams({
    prompt: 'none',
    client_id: 'field-service',
    redirect_uri: new URL('/sign-in/done', page.url()).href,
  });
  // `page.request` shares the cookies of the browser, so the provider judges the same session.
  // With `prompt=none` it may show no page and has to answer by a redirect. `maxRedirects: 0`
  // keeps that redirect, whose `location` carries the result.
  const findOut = async () => {
    const address = new URL(`/sign-in/authorize?${asked}`, page.url()).href;
    return (await page.request.get(address, { maxRedirects: 0 })).headers().location;
  };
  await expect.poll(findOut).toContain('error=login_required');
});

test.concurrent("unsent work is kept after a logout without a connection, and the next user can't see it", async ({
  expect,
}) => {
  const { page, cloud } = await start('phone');
  await logIn(page, LENA);
  await untilReady(page);

  // The network goes first, so the comment can't be sent before the logout.
  await page.context().setOffline(true);
  await askDevice(page, 'insertOrUpdateBusinessObject', {
    poolname: 'Comment',
    key: 'C',
    record: {
      CommentId: 'C',
      ObjectId: LENA,
      Text: 'Seal is worn',
      ChangeControl: { Source: 'MOB', UserId: LENA },
    },
  });
  await openMenu(page);
  await page.getByTestId(testIds.drawer.logout).click();
  await page.getByText('There is still unsynced data').waitFor();
  await page.getByText('Confirm').click();
  await page.getByTestId(testIds.login.screen).waitFor();

  await page.context().setOffline(false);
  await logIn(page, AYLIN);
  await untilReady(page);
  expect(await readPool(page, 'WorkOrder')).not.toContain(PUMP);
  expect(await readPool(page, 'Comment')).not.toContain('Seal is worn');
  await openMenu(page);
  await page.getByText('Aylin Demir').waitFor();
  await page.getByTestId(testIds.drawer.logout).click();

  await logIn(page, LENA);
  await untilReady(page);
  // There is no poll here: once the first user is ready again, the comment has to be in the cloud
  // already.
  expect(cloud.records.get('Comment', 'C')).toMatchObject({ Text: 'Seal is worn' });
});

test.concurrent('the browser keeps the data, and asks before a reload drops input that is not stored yet', async ({
  expect,
}) => {
  const { page } = await start('phone');
  const browser = await page.context().newCDPSession(page);
  // The permission is set over the DevTools protocol, which ties this journey to Chromium, and
  // before the restart, so that the app starts with it.
  await browser.send('Browser.grantPermissions', { permissions: ['durableStorage'] });
  await restart(page);
  await logIn(page, LENA);
  await untilReady(page);
  expect(await page.evaluate(() => navigator.storage.persisted())).toBe(true);

  await page.getByTestId(testIds.orders.actions.button).click();
  await page.getByTestId(testIds.orders.actions.work).click();
  const title = page.getByRole('textbox', { name: 'Title' });
  await title.fill('Seal is worn');
  const asked: string[] = [];
  page.on('dialog', dialog => {
    asked.push(dialog.type());
    // To dismiss a `beforeunload` dialog means to stay on the page, so the typed title must
    // survive.
    return dialog.dismiss();
  });
  // `page.reload()` would wait for a navigation that the dismissed dialog prevents.
  await page.evaluate(() => location.reload());
  await expect.poll(() => asked).toEqual(['beforeunload']);
  expect(await title.inputValue()).toBe('Seal is worn');

  const restarted = page.waitForEvent('load');
  await askDevice(page, 'restartCurrentBundle', {}, 'BundleManager');
  await restarted;
  await untilReady(page);
  // The title is still unsaved, but a restart through the bundle manager must not ask: the one
  // entry is from the reload before.
  expect(asked).toHaveLength(1);
});
