import { expect, test } from 'vitest';
import { LENA } from '~host/demo/people';
import { press } from '~tests/everyScreen';
import { logIn, openMenu, prepareJourneys, untilReady } from '~tests/journey';

const start = prepareJourneys();

test('a scanner that is first opened without a connection finds an asset by its code', async () => {
  const { page, show } = await start('phone');
  await logIn(page, LENA);
  await untilReady(page);
  const isKept = () =>
    page.evaluate(async () => {
      const files = await Promise.all(
        (await caches.keys()).map(async name => (await caches.open(name)).keys()),
      );
      return files.flat().some(({ url }) => url.endsWith('.wasm') && url.includes('zxing'));
    });
  await expect.poll(isKept).toBe(true);
  await page.context().setOffline(true);

  await show('TH-PUMP-3');
  await openMenu(page);
  await press(page, 'Assets');
  await press(page, 'QR');
  await page.getByText('Circulation pump 3').waitFor();
});
