/*
 * Signs in and fetches the data with a connection, then cuts it before the scanner opens for the
 * first time. Whatever the scanner needs must be on the device by then.
 */
import { test } from 'vitest';
import { LENA } from '~host/demo/people';
import { press } from '~tests/everyScreen';
import { logIn, openMenu, prepareJourneys, untilFetched, untilReady } from '~tests/journey';

const start = prepareJourneys();

test('a scanner that is first opened without a connection finds an asset by its code', async () => {
  const { page, show } = await start('phone');
  await logIn(page, LENA);
  await untilReady(page);
  await untilFetched(page);
  await page.context().setOffline(true);

  await show('TH-PUMP-3');
  await openMenu(page);
  await press(page, 'Assets');
  await press(page, 'QR');
  await page.getByText('Circulation pump 3').waitFor();
});
