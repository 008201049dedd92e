/*
 * Walks from the login through the lists of orders, one order with its tools and documents, and
 * the capture of times, up to an app without settings. The walks are separate because the search
 * field has to be filled and cleared between them. They share one page, so each relies on the
 * screen and the status that the last one left.
 */
import { testIds } from '~/components/testIds';
import { orderId, partId } from '~host/demo/jobs';
import { LENA, NILS } from '~host/demo/people';
import { text, Urgency } from '~host/demo/words';
import { LONG, lookAtScreens, press, type Walk } from '~tests/everyScreen';
import { logIn, untilReady } from '~tests/journey';

const lists: Walk = [
  [[], 'Ventilation unit 3 stands still'],
  [['Add'], 'Create Work Order'],
  [['Close', 'Filter'], 'Preferred Start'],
];

/**
 * The menu closes with each choice, so 'See more' is pressed again before Reassign.
 */
const card: Walk = [
  [['See more'], 'Reassign'],
  [['Reject'], 'Work Order will be removed from the client'],
  [['Cancel', 'See more', 'Reassign'], 'Technician'],
];

/**
 * The four presses of back undo four levels: the document, the attachments, the tool and the list
 * of tools. Only then is Time Capturing in reach.
 */
const screens: Walk = [
  [['Pool'], 'Dripping tap in the staff kitchen'],
  [['Calendar'], 'Today'],
  [['My Work Orders', 'Ventilation unit 3 stands still'], 'Order Information'],
  [['Description'], LONG],
  [['Cancel', 'Find the fault'], 'Call Circulationpump'],
  [['Cancel', 'Continue'], 'On the way'],
  [['In work'], 'Status changed'],
  [['1 Tool'], 'Leak finder'],
  [['Leak finder'], LONG],
  [['Attachments'], 'Finding leaks in pumps'],
  [['Finding leaks in pumps'], 'Replacing the shaft seal'],
  [['back', 'back', 'back', 'back', 'Time Capturing'], 'Lena Hofer'],
  [['Lena Hofer'], 'Details'],
  [['Cancel', 'Add'], 'Activity Types'],
  [['Employee'], 'Lena Hofer'],
  [['Save', 'Tool', 'Tool'], 'Unplanned tools'],
  [['Save', 'Cancel', 'Continue', 'back', 'finish'], 'Partly finished'],
  [['Escape', 'pause'], 'Capture Time'],
  [['Lena Hofer'], 'Employee'],
  [['Employee', 'Lena Hofer', 'Close'], 'Activity Types'],
  [['Save', 'Menu'], 'Lena Hofer'],
  [['My Times'], 'Release day'],
  [['Add', 'Type', 'Others'], 'Activity Types'],
  [['Cancel', 'Menu', 'My Work Orders', 'Menu'], 'Lena Hofer'],
];

lookAtScreens('orders, times and tools', async (page, cloud, look) => {
  const order = cloud.records.get('WorkOrder', orderId(4689));
  cloud.records.put('WorkOrder', { ...order, Description: LONG, ExtensionFieldOne: [LONG] });
  const task = cloud.records.get('WorkOrderTask', 'TASK-4689-1');
  // The walk waits for a text that begins with 'Call', directly followed by the start of LONG.
  cloud.records.put('WorkOrderTask', { ...task, Description: `Call ${LONG} first` });
  for (const [pool, id] of [
    ['Priority', Urgency.HIGH],
    ['StatusType', 'OPEN'],
  ] as const)
    cloud.records.put(pool, { ...cloud.records.get(pool, id), Descriptions: text(LONG, LONG) });
  const assignment = cloud.records.get('WorkOrderSchedulingAssignment', partId(4689));
  // A single tool gives the label '1 Tool' that the walk presses.
  cloud.records.put('WorkOrderSchedulingAssignment', { ...assignment, ToolIds: ['LEAK-FINDER'] });
  const tool = cloud.records.get('Tool', 'LEAK-FINDER');
  cloud.records.put('Tool', { ...tool, Tags: ['Water', LONG] });

  await look([[[], 'Proceed']]);
  // Nils only gets as far as the step after the name. Cancel returns from it, so that Lena can
  // sign in.
  await page.getByTestId(testIds.login.fields.username).fill(NILS);
  await look([[['Proceed'], 'Cancel']]);
  await press(page, 'Cancel');
  await logIn(page, LENA);
  await untilReady(page);
  await look(lists);
  // The last step of the lists has left the filter open.
  await press(page, 'Cancel');
  // The dialogs belong to the order's card, and a long list drops cards that move far away when the texts get larger.
  const search = page.getByPlaceholder('Search...').first();
  await search.fill('4689');
  await look(card);
  await press(page, 'Cancel');
  // With the search cleared, the list is complete again before the walk changes to the pool and
  // back.
  await search.fill('');
  await look(screens);

  // The settings go last, since the app then reports them missing at the next synchronization and
  // no other screen follows.
  for (const { MobileSettingsId = '' } of cloud.records.list('MobileSettings'))
    cloud.records.remove('MobileSettings', MobileSettingsId);
  await look([[['Close', 'Synchronize'], 'Mobile Settings Missing']]);
});
