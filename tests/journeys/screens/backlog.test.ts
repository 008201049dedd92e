/*
 * Walks through the team's backlog as Marta, from an order to its assignment and the people on it,
 * and finally without a connection. An order, its task and its assignment are changed beforehand.
 */
import { orderId, partId } from '~host/demo/jobs';
import { JONAS, LENA, MARTA } from '~host/demo/people';
import { LONG, lookAtScreens } from '~tests/everyScreen';
import { logIn, openMenu, untilReady } from '~tests/journey';

lookAtScreens('the backlog', async (page, cloud, look) => {
  const order = cloud.records.get('WorkOrder', orderId(7001));
  // 'Heating' stays in front, and the walk opens the order by exactly this title.
  cloud.records.put('WorkOrder', { ...order, Title: `Heating ${LONG}`, Description: LONG });
  const task = cloud.records.get('WorkOrderTask', 'TASK-7001-1');
  cloud.records.put('WorkOrderTask', { ...task, Title: LONG });
  const assignment = cloud.records.get('WorkOrderSchedulingAssignment', partId(7001));
  cloud.records.put('WorkOrderSchedulingAssignment', { ...assignment, AdditionalUserIds: [LENA, JONAS] });

  await logIn(page, MARTA);
  await untilReady(page);
  await openMenu(page);
  await look([
    [['Team Backlog'], 'Renew the pipes of the pump hall'],
    [['Renew the pipes of the pump hall'], 'Remove the old pipes'],
    [['1 Assignment'], 'Assigned people'],
    [['Delete'], 'You are about to delete'],
    [['Cancel', 'Edit'], 'Assign To'],
    [['Cancel', 'back', `Heating ${LONG}`], 'First floor'],
    [['Description'], LONG],
    [['back', '1 Assignment', 'Edit', 'Co-Workers'], 'Aylin Demir'],
  ]);
  // The connection goes last, because the steps above need the backlog. Close, Cancel and back
  // then leave the open list, the form and the assignment.
  await page.context().setOffline(true);
  await look([[['Close', 'Cancel', 'back'], 'No Internet Connection!']]);
});
