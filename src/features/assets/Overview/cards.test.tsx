/*
 * Checks with a started app which cards the registry shows when the order makes classifications
 * and readings mandatory. The two imports without names matter: they run the modules that register
 * the cards, and without them the lookup would find neither.
 */
import { expect, onTestFinished, test } from 'vitest';
import { AssetMeasurementCard } from '~/features/measurements/AssetMeasurementCard';
import { startWithOrder } from '~tests/order';
import { assetCards } from '../rules/places';
import './cards';
import '~/features/measurements/routes';
import { ClassificationsCard } from './LinkCards';

test('an asset without a configuration shows the cards of the data that its order demands', async () => {
  const app = await startWithOrder({
    AssetModelData: [
      { AssetModelDataId: 'M', AssetId: 'P', AssetAttributeGroups: [{ AssetAttributeGroupId: 'size' }] },
    ],
    MeasuringDefinition: [{ MeasuringDefinitionId: 'hours', ObjectId: 'P' }],
  });
  onTestFinished(() => app.stop());
  const { dispatch, getState } = app.store;
  await dispatch.assetModel.getAssetModelData(['P']);
  await dispatch.measuringDefinitions.getMeasuringDefinitions(['P']);
  const [settings] = Object.values(getState().workOrderSettings);
  // Replaces the Asset settings, runs each card's isShown against the new state and reports two
  // booleans, classifications first and measurements second. The settings stay in the store after
  // a call, so each call writes its own before it looks.
  const find = (IsMandatory: boolean, assetId = 'P', isAssetBrowser = false) => {
    const Asset = { Classifications: { IsMandatory }, MeasuringDocument: { IsMandatory } };
    dispatch.workOrderSettings.setWorkOrderSettings({ repairs: { ...settings, Asset } });
    const view = { assetId, isAssetBrowser, assetListItemId: '', isLocked: false };
    const shown = assetCards.get().filter(({ isShown }) => isShown(getState(), view));
    return [ClassificationsCard, AssetMeasurementCard].map(Card => shown.some(card => card.Card === Card));
  };
  expect(find(true)).toEqual([true, true]);
  // The same asset with the same data, so only the IsMandatory flags can account for the
  // difference.
  expect(find(false)).toEqual([false, false]);
  // There is nothing to enter for this asset, and outside of the order nothing is demanded.
  expect(find(true, 'other')).toEqual([false, false]);
  expect(find(true, 'P', true)).toEqual([false, false]);
});
