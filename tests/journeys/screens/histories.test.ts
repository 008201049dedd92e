/*
 * Opens a pump from the list of assets and walks through its past orders and requests. One old
 * order and one old request carry LONG as their titles.
 */
import { orderId } from '~host/demo/jobs';
import { LENA } from '~host/demo/people';
import { LONG, lookAtScreens, type Walk } from '~tests/everyScreen';
import { logIn, untilReady } from '~tests/journey';

const screens: Walk = [
  [['Well pump 1'], 'Order history'],
  [['Order history'], '3101'],
  [['3101'], 'Cancel'],
  [['Cancel', 'back', 'Ticket history'], 'The pump stops at night'],
];

lookAtScreens('histories', async (page, cloud, look) => {
  const order = cloud.records.get('WorkOrder', orderId(3101));
  cloud.records.put('WorkOrder', { ...order, Title: LONG });
  const ticket = cloud.records.get('Ticket', 'OLD-REQUEST-2');
  cloud.records.put('Ticket', { ...ticket, Title: LONG });
  await logIn(page, LENA);
  await untilReady(page);
  await look([[['Menu', 'Assets'], 'Boiler room']]);
  // 'Search' also matches a placeholder like 'Search...', so the last field is taken, the one of
  // the list just opened.
  await page.getByPlaceholder('Search').last().fill('Well pump 1');
  await look(screens);
});
