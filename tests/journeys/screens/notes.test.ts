/*
 * Walks through what is attached to an order: comments, follow-up tasks, pictures, links and the
 * contact person, then the forms for changing it. One comment, picture and link carry LONG, which
 * is also how the walk opens the first two.
 */
import { orderId } from '~host/demo/jobs';
import { LENA } from '~host/demo/people';
import { LONG, lookAtScreens } from '~tests/everyScreen';
import { logIn, untilReady } from '~tests/journey';

lookAtScreens('comments, pictures and links', async (page, { records }, look) => {
  const comment = records.get('Comment', 'COMMENT-6050-LENA');
  records.put('Comment', { ...comment, Text: LONG });
  const photo = records.get('Attachment', 'PHOTO-6050-BEFORE');
  records.put('Attachment', { ...photo, Description: LONG });
  const link = records.get('Link', 'PIPE-PLAN');
  records.put('Link', { ...link, Title: LONG, Url: `https://plans.example/${LONG}` });
  const order = records.get('WorkOrder', orderId(6050));
  records.put('WorkOrder', { ...order, Description: LONG });

  await logIn(page, LENA);
  await untilReady(page);
  await page.getByRole('textbox').first().fill('riser pipe');
  // The list has both parts of this order. The user's own comes first.
  await page.getByText('Hand over the new riser pipe').first().click();
  // The number of back presses follows the depth. After a picture was opened, the first back leads
  // to the pictures and the second to the order, where Links can be pressed.
  await look([
    [['start work', 'In work'], 'Status changed'],
    [['Comments'], 'Jonas Weber'],
    [[LONG], 'Comment Type'],
    [['Cancel', 'back', 'Follow-Up-Tasks', 'Add'], 'Task Type'],
    [['Cancel', 'back', 'Images'], '2 Images'],
    [[LONG], 'Save'],
    [['back', 'back', 'Links'], 'External links'],
    [['back', 'Contact Person'], 'Wiebke Sommer'],
    [['back', 'Add', 'Edit Work Order'], 'Priority'],
    [['Select Asset'], 'Pump hall'],
    [['Escape', 'Cancel', 'Add', 'Add Task'], 'Title'],
  ]);
});
