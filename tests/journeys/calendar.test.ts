/*
 * Checks that a technician can find the same order through the calendar and through the map while
 * the device is offline. Everything has to be fetched before the connection is cut, because both
 * screens then live on what the device has stored. Each of them is also searched for layout faults
 * before the order is opened.
 */
import { test } from 'vitest';
import { testIds } from '~/components/testIds';
import { LENA } from '~host/demo/people';
import { press } from '~tests/everyScreen';
import { logIn, prepareJourneys, see, untilFetched, untilReady } from '~tests/journey';
import { findFaults } from '~tests/screenFaults';

const start = prepareJourneys();

test.concurrent.for(['phone', 'tablet'] as const)(
  'on a %s without a connection, orders are found by their day and by their place',
  { timeout: 240_000 },
  async (size, { expect }) => {
    const { page } = await start(size);
    await page.context().grantPermissions(['camera', 'geolocation']);
    // The map gets a fixed position, and the permission for it is granted beforehand so that no
    // question of the browser gets in the way.
    await page.context().setGeolocation({ latitude: 54.32, longitude: 10.13 });
    await logIn(page, LENA);
    await untilReady(page);
    await untilFetched(page);
    await page.context().setOffline(true);
    const order = 'Pump leaks in the boiler room';

    await page.getByTestId(testIds.tabs.calendar).click();
    await see(page, 'Today');
    // Polled, because a screen may still be moving or loading when its text appears.
    await expect.poll(() => findFaults(page)).toEqual([]);
    await press(page, order);
    await see(page, 'Order Information');
    await press(page, 'Cancel');

    await page.getByTestId(testIds.tabs.map).click();
    const pin = page.getByRole('button', { name: new RegExp(order) });
    // Neighbouring pins cover each other at this scale, so the keyboard chooses this one.
    await pin.press('Enter');
    await see(page, order);
    await expect.poll(() => findFaults(page)).toEqual([]);
    await press(page, order);
    await see(page, 'Order Information');
  },
);
