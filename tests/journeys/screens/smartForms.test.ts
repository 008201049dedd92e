/*
 * Walks through the smart forms of an order, from a work permit to a form with sections. The
 * titles of the form, a section, a question and its answer become LONG.
 */
import { LENA } from '~host/demo/people';
import { text } from '~host/demo/words';
import { LONG, lookAtScreens, type Walk } from '~tests/everyScreen';
import { logIn, untilReady } from '~tests/journey';

const screens: Walk = [
  [['Start up the heat pump of the hotel'], '3 Smart Forms'],
  [['start work', 'In work'], 'Permit for soldering'],
  [['Power is off'], 'Who has switched it off?'],
  [['See more'], 'Submit'],
  [['Escape', 'back', 'back', 'Smart Forms'], 'Refrigerant log'],
  [['Filter'], 'Obligation'],
  [['Cancel', LONG], 'Where does it stand?'],
  [['Next'], 'Flow temperature in °C'],
  [['The first run'], 'Select Section'],
];

lookAtScreens('smart forms', async (page, cloud, look) => {
  const form = cloud.records.get('SmartForm', 'HEAT-PUMP');
  cloud.records.put('SmartForm', { ...form, Title: LONG });
  const section = cloud.records.get('SmartFormSection', 'HP-PLACE');
  cloud.records.put('SmartFormSection', { ...section, Title: text(LONG, LONG) });
  const question = cloud.records.get('SmartFormQuestion', 'HP-TIGHT');
  // This list replaces the question's answers, so a single one remains.
  const AnswerOptions = [{ AnswerId: 'GOOD', Title: text(LONG, LONG) }];
  cloud.records.put('SmartFormQuestion', { ...question, Title: text(LONG, LONG), AnswerOptions });

  await logIn(page, LENA);
  await untilReady(page);
  // The number narrows the list to the order that the walk opens first, where starting the work
  // brings up the permit.
  await page.getByPlaceholder('Search...').first().fill('6300');
  await look(screens);
});
