import { oneAtATime } from '~/core/async';
import { askInTurn, choose } from '~/core/questions';
import { orReport } from '~/core/report';
import { getGlobalT } from '~/i18n';
import { perSession } from '~/platform';
import type { LocalWorkOrder } from './newOrder';
import { letGo, replace, takeInHand } from './orderQueue';

let correct = async (_order: LocalWorkOrder): Promise<unknown> => undefined;

/** Registers a function that opens the form for a refused order, and answers when it is closed. */
export const registerCorrection = (open: typeof correct) => {
  correct = open;
};

/** The refusals that the user has seen since the start of the app. A corrected order can be refused for the same reason. */
const told = perSession(() => new Set<string>());

const nameRefusal = ({ workOrderTasks: [{ taskId }], createdOn, refusal }: LocalWorkOrder) =>
  `${taskId} ${createdOn} ${refusal}`;

/**
 * Tells the user why the cloud has refused orders, and offers to correct or to discard each of them. Orders are sent again
 * with every reload, but the same reason is shown only once in each run of the app.
 */
export const offerCorrections = oneAtATime(async () => {
  while (await askInTurn(offerNext));
});

/** Lets the next reload ask about all refused orders again. */
export const offerAgain = () => told().clear();

/** Answers false if there is nothing left to tell. */
async function offerNext(): Promise<boolean> {
  const order = await takeInHand(refused => !told().has(nameRefusal(refused)));
  if (!order) return false;
  told().add(nameRefusal(order));
  const t = getGlobalT();
  try {
    const choice = await choose(
      t('notifications:workOrder.error'),
      `${order.title}: ${order.refusal}`,
      {
        discard: { text: t('notifications:workOrder.discard'), type: 'text', color: 'red500' },
        correct: { text: t('commons:workOrderEdit'), type: 'contained' },
      },
      true,
    );
    if (choice === 'discard') await orReport(replace(order, []));
    if (choice === 'correct') await correct(order);
  } finally {
    letGo();
  }
  return true;
}
