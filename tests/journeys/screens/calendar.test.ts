/*
 * Looks at the calendar and the map with LONG as the title of an order, an event type and the
 * comment of an event. Both screens are opened by their tabs, and the looks follow.
 */
import { testIds } from '~/components/testIds';
import { orderId } from '~host/demo/jobs';
import { LENA } from '~host/demo/people';
import { LONG, lookAtScreens } from '~tests/everyScreen';
import { logIn, untilReady } from '~tests/journey';

lookAtScreens('the calendar and the map', async (page, { records }, look) => {
  const order = records.get('WorkOrder', orderId(4711));
  records.put('WorkOrder', { ...order, Title: LONG });
  const type = records.get('UserEventType', 'MEETING');
  records.put('UserEventType', { ...type, Title: [{ Language: 'EN', Text: LONG }] });
  const [event] = records.list('UserEvent').filter(({ UserId }) => UserId === LENA);
  // Starting the event now makes it appear in the calendar on whatever day the test runs.
  const today = { StartDate: Date.now(), EventType: 'MultiDayEvent', WorkingDays: [] };
  records.put('UserEvent', { ...event, ...today, Comment: LONG });

  // Permission and position are set before the map opens, so no dialog about a refused position
  // gets in the way.
  await page.context().grantPermissions(['camera', 'geolocation']);
  await page.context().setGeolocation({ latitude: 54.32, longitude: 10.13 });
  await logIn(page, LENA);
  await untilReady(page);
  await page.getByTestId(testIds.tabs.calendar).click();
  await look([
    [[], 'Today'],
    [['Calendar'], LONG],
  ]);
  await page.getByTestId(testIds.tabs.map).click();
  // Neighbouring pins cover each other at this scale, so the keyboard chooses this one.
  await page.getByRole('button', { name: LONG }).press('Enter');
  // An empty list of names looks at the screen as it stands.
  await look([[[], LONG]]);
});
