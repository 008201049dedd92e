import { Api, orThrow } from '~/core/api';
import { changeVariables, GlobalContext } from '~/core/globalContext';
import { Integration, IntegrationError } from '~/core/integration';
import { logFailure } from '~/core/log';
import { store } from '~/core/store';
import { ESync, Sync } from '~/core/sync';
import { getGlobalT } from '~/i18n';
import { SyncManager, SyncType } from '~/platform';
import type { LocalWorkOrder } from './newOrder';
import { storeBelongings } from './orderBelongings';

const taskIdOf = (order: LocalWorkOrder) => order.workOrderTasks[0].taskId;

const read = async () => (await GlobalContext.readOrThrow<LocalWorkOrder[]>('WorkOrders')) ?? [];

/** The user's own, oldest first: at a login, those of others may not have been put aside yet. */
const readOwn = async () => (await read()).filter(({ userId }) => userId === store.getState().app.user.Email);

/** Starts from the queue as it is now: orders may have been added since it was read, or their owner have left. */
const changeQueue = (change: (queue: LocalWorkOrder[]) => LocalWorkOrder[]) =>
  changeVariables(async () => orThrow(GlobalContext.write('WorkOrders', change(await read()))));

export const enqueue = (order: LocalWorkOrder) => changeQueue(queue => [...queue, order]);

const replace = (order: LocalWorkOrder, ...replacement: LocalWorkOrder[]) =>
  changeQueue(queue => {
    const place = queue.findIndex(held => taskIdOf(held) === taskIdOf(order));
    if (place < 0) throw new Error('The order has left the queue.');
    return queue.toSpliced(place, 1, ...replacement);
  });

/** Whether the cloud still has to make the order. */
export const isWaiting = (queue: LocalWorkOrder[], order: LocalWorkOrder) =>
  queue.some(held => taskIdOf(held) === taskIdOf(order) && !held.orderId);

/** Sends what is queued and answers what is left of it. Only one run at a time may do so. */
export async function sendQueue(): Promise<LocalWorkOrder[]> {
  const tried = new Set<string>();
  let left = await readOwn();
  for (let order = left[0]; order; order = left.find(other => !tried.has(taskIdOf(other)))) {
    tried.add(taskIdOf(order));
    try {
      const orderId = order.orderId ?? (await send(order));
      await storeBelongings(order, orderId);
      await replace(order);
    } catch (failure) {
      logFailure('Cannot send a queued order: ', failure);
      if (isCutOff(failure)) return left;
      if (failure instanceof IntegrationError) await tellRefusal(order, failure.message);
    }
    left = await readOwn();
  }
  if (tried.size) await Api.uploadBosToCloud(['Attachment', 'ObjectRelation']);
  if (tried.size > left.length) await fetchOrders();
  return left;
}

/** Has the cloud make the order, and keeps its id at once. */
async function send(order: LocalWorkOrder): Promise<string> {
  const { images, relation, orderId, refusal, ...asked } = order;
  const { OrderIds } = await Integration.call<{ OrderIds?: string[] }>('write-work-orders-mobile', asked);
  const made = await orThrow(OrderIds?.[0]);
  await replace(order, { ...order, orderId: made });
  return made;
}

/** Without a connection or a session the others would fail, too. Any other refusal concerns one order alone. */
const isCutOff = (failure: unknown) =>
  failure instanceof IntegrationError
    ? !failure.status || failure.status === 401
    : !(failure instanceof Error);

/** The order is tried again with every reload, but the user hears of it once. */
async function tellRefusal(order: LocalWorkOrder, refusal: string) {
  if (order.refusal === refusal) return;
  Sync.showError(getGlobalT()('notifications:workOrder.error'), `${order.title}: ${refusal}`);
  await replace(order, { ...order, refusal });
}

/** The cloud has numbered and assigned them, and the lists show only what is on the device. */
async function fetchOrders() {
  try {
    await SyncManager.startSync(SyncType.DownloadBusinessObjectsOnly);
    await store.dispatch.app.syncAppData(ESync.ORDER);
  } catch (failure) {
    logFailure('Cannot fetch the new orders: ', failure);
  }
}
