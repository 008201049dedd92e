import { expect, it, onTestFinished } from 'vitest';
import { startWithOrder } from '~tests/order';
import { selectEditableExtensionFields } from './extensionFields';

it('offers a field with a value, and one that was emptied by the technician or the office', async () => {
  const names = ['ExtensionFieldOne', 'ExtensionFieldTwo', 'ExtensionFieldThree'];
  const keys = names.map(name => `Asset~${name}`);
  const app = await startWithOrder({
    Asset: [{ AssetId: 'pump', ExtensionFieldOne: ['worn'], ExtensionFieldTwo: [] }],
    ExtensionField: names.map((Property, index) => ({
      ExtensionFieldId: keys[index],
      ObjectType: 'Asset',
      Property,
      IsActive: true,
      Type: 'TEXT',
    })),
    MobileAssetConfiguration: [
      {
        AssetConfigurationId: 'all',
        IsGlobalConfiguration: true,
        Fields: ['Asset.ExtensionFields', ...keys].map(Key => ({ Key, IsVisible: true, IsEditable: true })),
        AssetCardLayout: keys.map(Key => ({ Key, IsActive: true })),
      },
    ],
  });
  onTestFinished(() => app.stop());
  const { assets, assetUpdate, extensionField } = app.store.dispatch;
  await extensionField.getExtensionField('Asset');
  const fill = async (Value: string[]) => {
    const UpdatedFields = [{ Key: 'ExtensionFieldOne', Value }];
    await assetUpdate.updateAsset({ assetId: 'pump', isAssetBrowser: false, UpdatedFields });
    await app.sync();
    await assets.getAssetById('pump');
    return selectEditableExtensionFields(app.store.getState(), 'pump').map(({ definition, value }) => [
      definition.Property,
      value,
    ]);
  };
  const emptied = ['ExtensionFieldTwo', []];
  expect(await fill([])).toEqual([['ExtensionFieldOne', []], emptied]);
  expect(await fill(['new'])).toEqual([['ExtensionFieldOne', ['new']], emptied]);
});
