import { dialogs } from '~/core/dialogs';
import { changeVariables, GlobalContext } from '~/core/globalContext';
import { store } from '~/core/store';
import { getGlobalT, type TextKey } from '~/i18n';
import { perSession } from '~/platform';
import { selectOrder } from './orders';
import { findOwner } from './takenAway';
import { selectWosa } from './workOrderSchedulingAssignment';

/**
 * The cloud can assign a pool order to a user who doesn't hear of it: its answer gets lost, or the user leaves the order or
 * closes the app before it comes. So the device keeps a list of the orders that the user has asked for, until the user
 * knows what has become of them.
 */
const variable = () => `askedOrders~${store.getState().app.user.Email}`;

const read = async () => (await GlobalContext.readOrThrow<string[]>(variable())) ?? [];

/** The requests that the cloud hasn't answered yet. A user who gives one up can start the same order again meanwhile. */
const running = perSession(() => new Set<{ id: string }>());

/** Runs the request for an assignment. It gets told whether an answer to an earlier one is missing. */
export async function whileAsked(id: string, request: (wasAsked: boolean) => Promise<void>): Promise<void> {
  const wasAsked = await changeVariables(async () => {
    const asked = await read();
    if (!asked.includes(id)) await GlobalContext.write(variable(), [...asked, id]);
    return asked.includes(id);
  });
  const own = { id };
  running().add(own);
  await request(wasAsked).finally(() => running().delete(own));
}

/** Answers which of the assignments were still in the list. */
export const forgetAsked = (ids: string[]): Promise<string[]> =>
  changeVariables(async () => {
    const asked = await read();
    const left = asked.filter(id => !ids.includes(id));
    if (left.length) await GlobalContext.write(variable(), left);
    else if (asked.length) await GlobalContext.clear(variable());
    return asked.filter(id => ids.includes(id));
  });

/** Tells about the orders that the cloud has assigned to the user after all. Call this after each load of the orders. */
export async function tellAssigned(): Promise<void> {
  const asked = (await read()).filter(id => ![...running()].some(request => request.id === id));
  if (!asked.length) return;
  const owners = new Map(await Promise.all(asked.map(async id => [id, await findOwner(id)] as const)));
  const known = await forgetAsked(asked.filter(id => owners.get(id) !== 'nobody'));
  for (const id of known) if (owners.get(id) === 'user') tellOfOrder(id, 'notifications:workOrder.assigned');
}

/** Shows a text below the title of the order. */
export function tellOfOrder(id: string, text: TextKey) {
  const state = store.getState();
  const { OrderId = '' } = selectWosa(state, id);
  const t = getGlobalT();
  dialogs.showModal({
    title: (OrderId && selectOrder(state, OrderId).Title) || t('screens:OrderDetails.navHeader'),
    showClose: true,
    children: t(text),
  });
}
