/*
 * Walks through the details, classifications and edit forms of one ventilation unit. The unit gets
 * LONG texts and 51 parts before the sign-in, and the walk relies on both.
 */
import { LENA } from '~host/demo/people';
import { LONG, lookAtScreens, type Walk } from '~tests/everyScreen';
import { logIn, untilReady } from '~tests/journey';

const screens: Walk = [
  // The list beside the order names the asset, too. So this waits for the order's cards.
  [['Survey of the ventilation on the roof'], '0 Images'],
  [['SC-VENT-1'], 'Manufacturer Data'],
  [['Show in hierarchy', 'SC-VENT-1'], 'There are too many Assets to show them all. Please use the search.'],
  [['back', 'Classifications'], 'Air flow'],
  [['Cancel', 'back', 'start work', 'In work'], 'Status changed'],
  [['SC-VENT-1'], 'Manufacturer Data'],
  [['Asset Description'], 'Save'],
  [['Cancel', 'Edit Details'], 'Running'],
  [['Cancel', 'Edit Manufacturer Data'], 'Month'],
  [['Cancel', 'Classifications'], 'Motor class'],
];

lookAtScreens('an asset', async (page, cloud, look) => {
  const unit = cloud.records.get('Asset', 'SC-VENT-1');
  cloud.records.put('Asset', {
    ...unit,
    Description: LONG,
    ExtensionFieldOne: [LONG],
    ManufacturerDetails: { Name: LONG },
  });
  // The parts run from SC-VENT-1-1 to SC-VENT-1-51, enough for the hierarchy to ask for a search
  // instead of showing them all.
  for (let part = 1; part <= 51; part++) {
    const AssetId = `SC-VENT-1-${part}`;
    // Each copy spreads the unit as it was read, so LONG stays on the unit itself.
    cloud.records.put('Asset', { ...unit, AssetId, ExternalId: AssetId, SuperiorAssetId: 'SC-VENT-1' });
  }
  await logIn(page, LENA);
  await untilReady(page);
  await page.getByPlaceholder('Search...').first().fill('survey');
  await look(screens);
});
