/*
 * Starts an app with one configuration record, loads it into the store and compares the whole text
 * of a drawn row, so a surplus field fails as well as a missing one.
 */
import { Provider } from 'react-redux';
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { startApp } from '~tests/app';
import { show } from '~tests/show';
import { AssetListItem } from './AssetListItem';

test.each([
  [true, 'Key 14 • indoor • dry • worn'],
  [false, ''],
])('a row has all own fields with a value, if the office shows them: %s', async (IsVisible, fields) => {
  const app = await startApp({
    records: {
      MobileAssetConfiguration: [
        {
          AssetConfigurationId: 'all',
          IsGlobalConfiguration: true,
          Fields: [{ Key: 'Asset.ExtensionFields', IsVisible }],
          // The asset's card has only one of them.
          AssetCardLayout: [{ Key: 'Asset~ExtensionFieldTen', IsActive: true }],
        },
      ],
    },
  });
  // Registered right after the start, so that the app also stops if a later step throws.
  onTestFinished(() => app.stop());
  await app.store.dispatch.mobileAssetConfiguration.getMobileAssetConfiguration();
  // The fields stand here as Ten, Two, One, but the row shows One, Two, Ten. The empty text and
  // the empty list must not leave a separator behind.
  const Asset = {
    AssetId: 'pump',
    ExtensionFieldTen: ['worn'],
    ExtensionFieldTwo: ['indoor', 'dry'],
    ExtensionFieldOne: ['Key 14'],
    ExtensionFieldThree: [''],
    ExtensionFieldFour: [],
  };
  show(
    <Provider store={app.store}>
      <AssetListItem
        row={{ Asset, AssetTexts: { Title: 'Pump' } }}
        isAssetBrowser
        onPress={() => undefined}
      />
    </Provider>,
  );
  const row = page.getByRole('button');
  await expect.element(row).toBeVisible();
  // The label and the id run together because `textContent` puts nothing between elements.
  expect(row.element().textContent).toBe(`Pumppump${fields}`);
});
