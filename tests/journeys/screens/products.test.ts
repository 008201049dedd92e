/*
 * Walks through the spare parts of an order: planned ones are confirmed together, then single ones
 * are opened, and finally unplanned ones are added. The order has to be in work first.
 */
import { LENA } from '~host/demo/people';
import { LONG, lookAtScreens, type Walk } from '~tests/everyScreen';
import { logIn, untilReady } from '~tests/journey';

const screens: Walk = [
  [['Overhaul well pump 1', 'start work', 'In work'], 'Status changed'],
  [['Spare Parts'], 'Planned Spare Parts'],
  [['Confirm All'], '4 / 4'],
  [['Hose clamp 25 mm'], 'Consumed Spare Parts'],
  [['Cancel', 'Antifreeze'], 'Consumed Spare Parts'],
  [['Add'], 'Batch 1'],
  [['Remove', 'Cancel', 'Pump motor 0.75 kW'], 'Motor of well pump 1'],
  [['Cancel', 'Add'], 'Add Unplanned Spare Parts'],
  [['Add Unplanned Spare Parts'], '200 Spare Parts'],
  [['Gasket set'], 'Manufacturer Parts Number'],
];

lookAtScreens('spare parts', async (page, cloud, look) => {
  const text = cloud.records.get('ProductText', 'SEAL-32~EN');
  // The key joins the product and the language, so only the English text becomes LONG.
  cloud.records.put('ProductText', { ...text, Text: LONG });
  const location = cloud.records.get('StorageLocation', 'VAN-7');
  cloud.records.put('StorageLocation', { ...location, Title: LONG });
  await logIn(page, LENA);
  await untilReady(page);
  // No search is needed, as the first step finds its order in the list.
  await look(screens);
});
