/*
 * Looks at the messages, the form for a new order and the partners of an existing one. The form is
 * tried without a title, with a dialog about unsaved changes, and finally with an order that the
 * cloud refuses. LONG is put into the records first, and several steps find their target by it.
 */
import { testIds } from '~/components/testIds';
import { orderId } from '~host/demo/jobs';
import { LENA } from '~host/demo/people';
import { LONG, lookAtScreens } from '~tests/everyScreen';
import { logIn, openMenu, untilReady } from '~tests/journey';

lookAtScreens('new orders, partners and messages', async (page, { records, refuse }, look) => {
  const order = records.get('WorkOrder', orderId(6700));
  records.put('WorkOrder', { ...order, ExtensionFieldOne: [LONG] });
  const type = records.get('OrderType', 'PM01');
  // The list shows the key in front of the description, so the walk presses PM01 and LONG joined
  // by a dash.
  records.put('OrderType', { ...type, Descriptions: [{ Language: 'EN', Text: LONG }] });
  const role = records.get('BusinessPartnerRole', 'BILL_TO');
  records.put('BusinessPartnerRole', { ...role, Descriptions: [{ Language: 'EN', Text: LONG }] });
  const partner = records.get('BusinessPartner', 'WATERWORKS');
  records.put('BusinessPartner', { ...partner, BusinessPartnerName: LONG });
  const message = records.get('NotificationMessage', 'MESSAGE-1');
  records.put('NotificationMessage', { ...message, Message: LONG });

  await logIn(page, LENA);
  await untilReady(page);
  await openMenu(page);
  await page.getByTestId(testIds.drawer.messages).click();
  await look([
    [[], 'Pending'],
    [[LONG], 'Confirm'],
    [['back'], 'Pending'],
  ]);
  await openMenu(page);
  await page.getByTestId(testIds.drawer.orders).click();
  await page.getByTestId(testIds.orders.actions.button).click();
  await page.getByTestId(testIds.orders.actions.work).click();
  // Creating with an empty form has to name the missing title.
  await look([[['create'], 'A Title is required']]);
  await page.getByRole('combobox', { name: 'Work Order Type' }).click();
  await look([
    [[], 'PM02 - Maintenance'],
    [[`PM01 - ${LONG}`, 'Images'], 'Image Capturing'],
    [['back', 'Cancel'], 'You have unsaved changes'],
    [['Cancel'], 'Enable direct processing'],
  ]);
  // The refusal is set only now, just before the order is created. The next walk then expects the
  // choice to discard it.
  refuse['write-work-orders-mobile'] = 422;
  await page.getByRole('textbox', { name: 'Title' }).fill(LONG);
  await page.getByRole('combobox', { name: 'Priority' }).click();
  await look([
    [['Low', 'Enable direct processing', 'create'], 'Discard Work Order'],
    [['Close'], 'My Work Orders'],
  ]);
  // The search brings up the prepared order, whose partners come last.
  await page.getByRole('textbox').first().fill('filter pump');
  await page.getByText('Start up the new filter pump').first().click();
  await look([
    [['Edit'], 'Contract'],
    [['Cancel', 'Partners'], 'Planner'],
    [[LONG], 'Street:'],
  ]);
});
