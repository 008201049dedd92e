/*
 * Finishes an order and pages through its report up to sending, which is cancelled. The first step
 * holds seven presses, since the report follows only after the status is saved.
 */
import { orderId } from '~host/demo/jobs';
import { LENA } from '~host/demo/people';
import { LONG, lookAtScreens } from '~tests/everyScreen';
import { logIn, untilReady } from '~tests/journey';

lookAtScreens('the report', async (page, cloud, look) => {
  const order = cloud.records.get('WorkOrder', orderId(4698));
  cloud.records.put('WorkOrder', { ...order, Title: 'Overhaul' });
  const contact = cloud.records.get('BusinessPartner', order?.BusinessPartnerContactId ?? '');
  // The contact is found through the order, so LONG appears as the customer's name.
  cloud.records.put('BusinessPartner', { ...contact, LastName: LONG });
  await logIn(page, LENA);
  await untilReady(page);
  await look([
    [['Overhaul', 'Continue', 'In work', 'finish', 'Finished', 'Save', 'Continue'], 'Organization'],
    [['Next'], '+'],
    [['Next'], 'Technician:'],
    [['Next'], 'Customer:'],
    [['Next'], 'CC'],
    [['Next'], 'SEND'],
    [['Cancel'], 'Continue'],
  ]);
});
