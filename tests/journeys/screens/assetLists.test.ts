/*
 * Walks through the lists, the hierarchy and the map of assets after putting LONG into one pump.
 * The records are changed before the sign-in, so the app fetches them that way.
 */
import { orderId } from '~host/demo/jobs';
import { LENA } from '~host/demo/people';
import { LONG, lookAtScreens, type Walk } from '~tests/everyScreen';
import { logIn, untilReady } from '~tests/journey';

/**
 * Each step holds the names to press and a text that shows the screen has arrived. A step starts
 * where the last one ended, so many begin by closing something.
 */
const screens: Walk = [
  [['Menu', 'Assets'], 'Boiler room'],
  [['Menu', 'My Work Orders', 'Yearly round: well pumps and heat pump'], 'Confirmed Objects'],
  [['Asset List'], 'Well pump 1'],
  [['Hierarchy', 'Hierarchy: Membrane filter'], 'Filter module 07'],
  // The browser refuses to tell the position, which a dialog explains.
  [['Home', 'Map', 'Cancel', 'Filter module 07, Membrane filter, Well pump 1, Well pump 2'], 'Am Wehr 2a'],
  [['Filter'], 'Smart Forms'],
  [['Cancel', 'List', 'Hierarchy: Membrane filter'], 'Filter module 12'],
];

lookAtScreens('lists of assets', async (page, cloud, look) => {
  const pump = cloud.records.get('Asset', 'WW-PUMP-1');
  cloud.records.put('Asset', { ...pump, ExternalId: LONG, ExtensionFieldOne: [LONG] });
  const order = cloud.records.get('WorkOrder', orderId(6450));
  // The walk opens the order by this title.
  cloud.records.put('WorkOrder', { ...order, Title: 'Yearly round: well pumps and heat pump' });
  await logIn(page, LENA);
  await untilReady(page);
  await page.getByPlaceholder('Search...').first().fill('yearly round');
  await look(screens);
});
