/*
 * Walks through an order's checklists, from a refused completion over the list of forms to one
 * checklist with its sections. The looks are split where a step needs typing or a certain link,
 * which a walk can't express by names alone.
 */
import { testIds } from '~/components/testIds';
import { LENA } from '~host/demo/people';
import { LONG, lookAtScreens, press, type Walk } from '~tests/everyScreen';
import { logIn, untilReady } from '~tests/journey';

const CHECKLIST = 'Service of a heating circuit';

const screens: Walk = [
  [['Service of the heating circuits in the school'], '0 of 3 finished'],
  [['start work', 'In work', 'Complete'], 'Is the harness in order? is required'],
  [['Yes', 'Who secures you?'], 'Work on the roof'],
];

lookAtScreens('checklists', async (page, cloud, look) => {
  const task = cloud.records.get('WorkOrderTask', 'TASK-6200-1');
  // Without permits, no such form takes part in this walk.
  cloud.records.put('WorkOrderTask', { ...task, Title: `Circuit ${LONG}`, WorkPermitSmartFormIds: [] });
  const checklist = cloud.records.get('CheckList', 'HEATING-SERVICE');
  // The link below is found by CHECKLIST alone, since a name matches by part of its text. The
  // title must therefore keep that beginning.
  cloud.records.put('CheckList', { ...checklist, Title: `${CHECKLIST} ${LONG}` });
  await logIn(page, LENA);
  await untilReady(page);
  await page.getByPlaceholder('Search...').first().fill('6200');
  await look(screens);
  // The answer completes the question that the walk has just opened, before Complete is pressed
  // again.
  await page.getByLabel('Who secures you?').fill('Jonas');
  await look([
    [['Complete', 'Smart Form'], 'Ventilation unit 2'],
    [['Sort by:'], 'Status'],
    [['Close'], 'Circuit of the gym'],
  ]);
  await page.getByRole('link', { name: CHECKLIST }).first().click();
  await look([
    [['Heating circuit'], 'What does it heat?'],
    [['Pump'], 'Does it run quietly?'],
    [['No'], 'Is the cable undamaged?'],
    [['At the end'], 'Your signature'],
    [['back'], 'You are about to leave without saving'],
  ]);
  await press(page, 'Save and leave');
  // The test ends only after the alert has closed.
  await page.getByTestId(testIds.common.alert.container).waitFor({ state: 'detached' });
});
