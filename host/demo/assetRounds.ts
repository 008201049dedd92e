import { ordersOf, planned } from './jobs';
import { LENA } from './people';

/** An order with assets at two addresses. The office hasn't entered the last one yet, so the devices lack it. */
export const assetRounds = ordersOf([
  {
    number: 6450,
    title: 'Yearly round: well pumps and heat pump',
    description: 'Confirm that each machine is in its place. Pump 9 was delivered yesterday.',
    asset: 'WW-HALL',
    workType: 'MAINTENANCE',
    priority: 'LOW',
    tasks: ['Walk through the pump hall', 'Look at the heat pump of the hotel'],
    parts: [{ user: LENA, ...planned(4, '08:00', '12:00') }],
    more: {
      AssetList: ['WW-PUMP-1', 'WW-PUMP-2', 'WW-FILTER', 'WW-MODULE-07', 'HO-HEAT-PUMP', 'WW-PUMP-9'].map(
        AssetId => ({ AssetListId: `6450-${AssetId}`, AssetId }),
      ),
    },
  },
]);
