import { save } from '~/core/api';
import { dialogs } from '~/core/dialogs';
import { changeVariables, GlobalContext } from '~/core/globalContext';
import { Integration, isRefusal } from '~/core/integration';
import { isOnline } from '~/core/network';
import { orReport } from '~/core/report';
import { showFailure } from '~/core/showFailure';
import { type RootState, store } from '~/core/store';
import { Sync } from '~/core/sync';
import { getGlobalT, type TextKey } from '~/i18n';
import { perSession } from '~/platform';
import { IntegrationName, MobileStatuses } from '~/schema';
import { selectOrder } from './orders';
import { findOwner, forgetStatuses, keptChangeOf } from './takenAway';
import { selectWosa } from './workOrderSchedulingAssignment';

/** Whether this status change takes a pool order. That needs the cloud, which must agree and sends further data. */
export const selectTakesPoolOrder = (state: RootState, assignmentId: string, status: MobileStatuses) => {
  const { OrderId } = selectWosa(state, assignmentId);
  return status === MobileStatuses.IN_PROGRESS && Boolean(OrderId && selectOrder(state, OrderId).IsPoolOrder);
};

/**
 * Assigns a pool order to the user in the cloud, and downloads the records that belong to it. This can take minutes, so
 * a refusal is only shown if `isWanted` still answers true. A user who no longer waits for the order is told that it is
 * theirs.
 */
export async function takePoolOrder(assignmentId: string, isWanted = () => true): Promise<void> {
  if (!(await isOnline())) {
    if (isWanted()) Sync.showOffline();
    throw new Error('Only the cloud can assign a pool order.');
  }
  const forgotten = await orReport(forgetStatuses(assignmentId));
  await whileAsked(assignmentId, wasAsked => take(assignmentId, isWanted, wasAsked)).catch(async failure => {
    // Somebody else has taken it, and may not keep it.
    if (isRefusal(failure)) await save(forgotten.map(keptChangeOf));
    throw failure;
  });
  if (isWanted()) await forgetAsked([assignmentId]);
  else await tellAssigned();
}

async function take(wosaId: string, isWanted: () => boolean, wasAsked: boolean) {
  const payload = { wosaId, email: store.getState().app.user.Email };
  let failure: unknown;
  try {
    await Integration.change(IntegrationName.INITIALIZE_POOL_ORDER_TRANSACTIONAL_DATA, payload);
  } catch (cause) {
    failure = cause;
  }
  // If an answer is missing, only the records tell whose the order is. A refusal can then mean that it is the user's already.
  const isRefused = isRefusal(failure) && !wasAsked;
  if (isRefused) await forgetAsked([wosaId]);
  else await download(wosaId, isWanted);
  const owner = isRefused ? 'other' : await findOwner(wosaId);
  if (!failure || owner === 'user') return;
  if (isWanted()) {
    if (owner === 'other' && !isRefusal(failure)) tellOfOrder(wosaId, 'notifications:workOrder.takenAway');
    // Shows the cloud's reason, such as that somebody else has taken the order.
    else showFailure(failure);
  }
  throw failure;
}

async function download(wosaId: string, isWanted: () => boolean) {
  const { workOrderSchedulingAssignment, orders, tasks } = store.dispatch;
  try {
    await Sync.download(false);
  } catch (failure) {
    if (isWanted()) tellOfOrder(wosaId, 'notifications:workOrder.unanswered');
    throw failure;
  }
  await workOrderSchedulingAssignment.getWorkOrderSchedulingAssignments();
  await orders.getOrders();
  await tasks.getTasks();
}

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
async function whileAsked(id: string, request: (wasAsked: boolean) => Promise<void>): Promise<void> {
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
const forgetAsked = (ids: string[]): Promise<string[]> =>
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
function tellOfOrder(id: string, text: TextKey) {
  const state = store.getState();
  const { OrderId = '' } = selectWosa(state, id);
  const t = getGlobalT();
  dialogs.showModal({
    title: (OrderId && selectOrder(state, OrderId).Title) || t('screens:OrderDetails.navHeader'),
    showClose: true,
    children: t(text),
  });
}
