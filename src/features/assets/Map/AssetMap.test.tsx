import { Provider } from 'react-redux';
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { startApp } from '~tests/app';
import { show } from '~tests/show';
import { AssetMap } from './AssetMap';

test('the card of an asset marks what is to be done there', async () => {
  const app = await startApp({
    records: { Address: [{ AddressId: 'dock', Latitude: 54.3, Longitude: 10.1 }] },
  });
  onTestFinished(() => app.stop());
  const row = { Asset: { AssetId: 'pump', Title: 'Pump', AddressId: 'dock' }, AssetTexts: {} };
  show(
    <Provider store={app.store}>
      <AssetMap rows={[{ ...row, points: ['hours'], groups: [{}] }]} onPress={() => undefined} />
    </Provider>,
  );
  await page.getByRole('button', { name: 'Pump' }).click();
  const card = page.getByRole('button', { name: /Pump.*Measurement Points.*Classifications/ });
  await expect.element(card).toBeVisible();
});

test('says why there is nothing on the map', async () => {
  const app = await startApp({
    records: { Address: [{ AddressId: 'dock', Latitude: 54.3, Longitude: 10.1 }] },
  });
  onTestFinished(() => app.stop());
  const draw = (...addresses: string[]) => (
    <Provider store={app.store}>
      <AssetMap
        rows={addresses.map(AddressId => ({
          Asset: { AssetId: 'pump', Title: 'Pump', AddressId },
          AssetTexts: {},
        }))}
        onPress={() => undefined}
      />
    </Provider>
  );
  const reason = page.getByText('No address is known for these Assets.');
  const render = show(draw(''));
  await expect.element(reason).toBeVisible();
  render(draw('dock'));
  await expect.element(page.getByRole('button', { name: 'Pump' })).toBeVisible();
  await expect.element(reason).not.toBeInTheDocument();
});
