/*
 * A user looks up what was done to one pump in the past, on a phone and on a tablet. The order
 * list is first asked for offline, then loaded, paged by scrolling and followed down to a report,
 * before the requests are read. The steps share one page and must keep their order, since each
 * press starts from the screen the last one left. The cloud's log of requests shows how much the
 * list asked for.
 */
import { test } from 'vitest';
import { LENA } from '~host/demo/people';
import { press } from '~tests/everyScreen';
import { logIn, prepareJourneys, see, untilFetched, untilReady } from '~tests/journey';

const start = prepareJourneys();

test.concurrent.for(['phone', 'tablet'] as const)(
  'on a %s, the past orders and requests of a pump are looked up',
  { timeout: 240_000 },
  async (size, { expect }) => {
    const { page, cloud } = await start(size);
    await logIn(page, LENA);
    await untilReady(page);
    await untilFetched(page);
    await press(page, 'Menu');
    await press(page, 'Assets');
    await page.getByPlaceholder('Search').last().fill('Well pump 1');
    await press(page, 'Well pump 1');

    // The first try fails. A press tries again.
    await page.context().setOffline(true);
    await press(page, 'Order history');
    await press(page, 'No Internet Connection');
    await see(page, 'No Internet Connection');
    await page.context().setOffline(false);
    await press(page, 'No Internet Connection');
    await see(page, '3101');
    // Counted afresh at each call, so the difference before and after scrolling is the number of
    // further pages.
    const pages = () => cloud.requests.filter(({ name }) => name === 'read-order-histories-basic').length;
    const asked = pages();
    await expect
      .poll(async () => {
        // The wheel acts on what lies under the pointer, so the pointer moves first.
        await page.mouse.move(size === 'phone' ? 200 : 900, 500);
        await page.mouse.wheel(0, 3000);
        return page.getByText('3160', { exact: true }).count();
      })
      .toBe(1);
    // The poll may scroll several times, but that must cost one request.
    expect(pages()).toBe(asked + 1);

    await press(page, '3160');
    await see(page, 'Am Wehr 2a, 24149 Kiel');
    await see(page, 'The old seal was dry.');
    await page.getByText('Note', { exact: true }).last().waitFor();
    await see(page, '2h 0min');
    await see(page, '-3 units');
    await press(page, 'Report of the visit.pdf');
    await page.locator('canvas').first().waitFor();
    await press(page, 'Close');
    await press(page, 'Cancel');

    await press(page, 'back');
    await press(page, 'Ticket history');
    await press(page, 'The pump stops at night');
    // The device doesn't have this request. Its picture has come with it.
    await press(page, '1 Image');
    await page.getByLabel('Gauge in the morning').last().waitFor();
  },
);
