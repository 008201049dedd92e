/*
 * Runs the classification form in a started app, with one asset whose group has two attributes.
 * Each change goes the whole way: open the form, fill an input, save, wait for the way back, and
 * read the stored updates. The two changes build on each other, since the second finds the update
 * of the first.
 */
import { expect, onTestFinished, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { Api } from '~/core/api';
import { navigationRef } from '~/routing/navigationRef';
import { ERoute } from '~/schema';
import { startApp } from '~tests/app';
import { getRoute, showScreens } from '~tests/showScreens';
import { ClassificationFormScreen } from './ClassificationFormScreen';

const { ASSETS, CLASSIFICATION_FORM } = ERoute;

test('an input for a single value replaces all stored ones, but only if the user changes it', async () => {
  // Without IsMultiValue, the form treats the attribute as one with a single value.
  const attribute = (id: string, Text: string) => ({
    AssetAttributeId: id,
    IsEditable: true,
    Type: 'STRING',
    Descriptions: [{ Language: 'EN', Text }],
  });
  // "seal" has two values, though its attribute takes one. Its input therefore shows just
  // "Rubber".
  const groups = [
    {
      AssetAttributeGroupId: 'pump',
      AssetAttributes: [
        { AssetAttributeId: 'seal', Values: ['Rubber', 'Steel'] },
        { AssetAttributeId: 'place', Values: ['Cellar'] },
      ],
    },
  ];
  const app = await startApp({
    records: {
      AssetAttributeGroup: [{ AssetAttributeGroupId: 'pump', AssetAttributes: ['seal', 'place'] }],
      AssetAttribute: [attribute('seal', 'Seal'), attribute('place', 'Place')],
      AssetModelData: [{ AssetModelDataId: 'P', AssetId: 'P', AssetAttributeGroups: groups }],
    },
  });
  onTestFinished(() => app.stop());
  await app.store.dispatch.assetAttributes.getAssetAttributes();
  await app.store.dispatch.assetModel.getAssetModelData(['P']);
  await showScreens(app.store, ASSETS, { [CLASSIFICATION_FORM]: ClassificationFormScreen });

  /** Changes one value and saves. Answers all that is stored as changed. */
  async function change(name: string, value: string) {
    navigationRef.navigate(CLASSIFICATION_FORM, { assetId: 'P', isAssetBrowser: true });
    await userEvent.fill(page.getByRole('textbox', { name }), value);
    await page.getByRole('button', { name: 'Save' }).click();
    await expect.poll(getRoute).toBe(ASSETS);
    // Reads the updates of all saves so far, not just of the last one. So the second expectation
    // lists "place" again.
    const updates = [...((await Api.get('AssetUpdate'))?.values() ?? [])];
    return updates.flatMap(({ UpdatedFields = [] }) => UpdatedFields.map(({ Key, Value }) => [Key, Value]));
  }
  // "seal" must be missing here. If it were listed, saving the place would have cut its two values
  // down to the one shown.
  expect(await change('Place', 'Roof')).toEqual([['place', ['Roof']]]);
  expect(await change('Seal', 'Carbon')).toEqual([
    ['place', ['Roof']],
    ['seal', ['Carbon']],
  ]);
});
