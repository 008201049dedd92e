/*
 * Looks for assets in an app that has lost its connection, on both screen sizes. Login and the
 * files for offline use need the network, so it is cut only after them. One page then goes through
 * the asset search, an order's asset list, a scan and the map, so each part starts from the screen
 * that the one before has left.
 */
import { test } from 'vitest';
import { LENA } from '~host/demo/people';
import { logIn, openMenu, prepareJourneys, see, untilFetched, untilReady } from '~tests/journey';

const start = prepareJourneys();

test.concurrent.for(['phone', 'tablet'] as const)(
  'on a %s without a connection, assets are found by going down, by search, by a scan and on the map',
  async (size, { expect }) => {
    // These options replace the default ones, so the camera has to be named again beside the
    // location.
    const { page, show } = await start(size, {
      permissions: ['camera', 'geolocation'],
      geolocation: { latitude: 54.3291, longitude: 10.1851 },
    });
    const button = (name: string) => page.getByRole('button', { name, exact: true });
    const press = (text: string) =>
      page.getByText(text, { exact: true }).filter({ visible: true }).last().click();
    // The space before the dots tells this field from the search for orders, whose placeholder is
    // "Search...".
    const search = () => page.getByPlaceholder('Search ...');
    await logIn(page, LENA);
    await untilReady(page);
    await untilFetched(page);
    await page.context().setOffline(true);
    await openMenu(page);
    await press('Assets');
    await search().fill('module 60');
    await page.getByText('Filter module 60').waitFor();

    await openMenu(page);
    await press('My Work Orders');
    await page.getByPlaceholder('Search...').first().fill('yearly round');
    await press('Yearly round: well pumps and heat pump');
    await press('Asset List');

    await button('Hierarchy: Membrane filter').click();
    await page.getByText('Filter module 12').waitFor();
    await button('WW-HALL').click();
    await button('Hierarchy: Well pump 2').waitFor();
    await button('Home').last().click();
    // The device doesn't have this one, but the technician has to confirm it, too.
    await page.getByText('WW-PUMP-9').waitFor();

    // The camera takes up its file when it starts, so the code must be written before QR is
    // pressed.
    await show('HO-HEAT-PUMP');
    await button('QR').click();
    await expect.poll(() => search().inputValue()).toBe('HO-HEAT-PUMP');
    await page.getByText('HO-PLANT - Plant room').waitFor();
    await search().fill('');

    await press('Map');
    await page.getByRole('button', { name: /Well pump 1, / }).click();
    await see(page, 'Am Wehr 2a');
    await press('Well pump 2');
    await button('back').last().click();
  },
);
