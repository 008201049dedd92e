/*
 * Walks from the inventory's list and its filter to the details and serial numbers of one motor.
 */
import { LENA } from '~host/demo/people';
import { LONG, lookAtScreens } from '~tests/everyScreen';
import { logIn, untilReady } from '~tests/journey';

lookAtScreens('the inventory', async (page, cloud, look) => {
  const product = cloud.records.get('Product', 'MOTOR-075');
  cloud.records.put('Product', { ...product, ManufacturerPartNumber: LONG });
  const stock = cloud.records.get('ProductStock', 'MAIN-NORTH~MOTOR-075');
  // One known serial number stays beside LONG, because the last step waits for 'M-51231'.
  cloud.records.put('ProductStock', { ...stock, StorageBinId: LONG, SerialIds: ['M-51231', LONG] });
  await logIn(page, LENA);
  await untilReady(page);
  await look([
    [['Menu', 'Inventory'], 'Pump motor 0.75 kW'],
    [['Filter'], 'Hide product without stock'],
    [['Cancel', LONG], 'Details'],
    [['Serial ID’s'], 'M-51231'],
  ]);
});
