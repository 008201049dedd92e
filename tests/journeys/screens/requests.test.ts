/*
 * Walks through the tabs of one request: items, tasks, actions, comments, documents and pictures,
 * and last the choice of who reported it.
 */
import { LENA } from '~host/demo/people';
import { LONG, lookAtScreens, type Walk } from '~tests/everyScreen';
import { logIn, openMenu, untilReady } from '~tests/journey';

const screens: Walk = [
  [['Requests'], 'Well pump 2 starts slowly'],
  [[LONG], 'Reported By'],
  [['Items'], 'Position'],
  [['Position'], 'Damage text'],
  [['Cancel', 'back', 'Tasks'], 'Link with item'],
  [['Task'], 'Link with item'],
  [['Cancel', 'back', 'Actions'], 'Action'],
  [['back', 'Comment'], 'Write a comment'],
  [['back', 'Documents'], 'How to replace the seal.pdf'],
  [['back', 'Images'], '1 Image'],
  [['back', 'Reported By Lena Hofer'], 'Enter custom user or select one from the list'],
];

lookAtScreens('requests', async (page, cloud, look) => {
  const ticket = cloud.records.get('Ticket', 'REQUEST-1');
  // Only the damage text changes, so the items keep their positions and the link to their task.
  const Items = ticket?.Items?.map(item => ({ ...item, DamageDescription: LONG }));
  cloud.records.put('Ticket', {
    ...ticket,
    Title: LONG,
    Description: LONG,
    ExtensionFieldOne: [LONG],
    Items,
  });
  await logIn(page, LENA);
  await untilReady(page);
  // The walk begins with an entry of the menu, so the menu must be open.
  await openMenu(page);
  await look(screens);
});
