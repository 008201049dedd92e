import { Api, type Change, orThrow, save, variableOf } from '~/core/api';
import { changeVariables, GlobalContext } from '~/core/globalContext';
import { Integration, IntegrationError } from '~/core/integration';
import { logFailure } from '~/core/log';
import { store } from '~/core/store';
import { ESync, Sync } from '~/core/sync';
import { keepWork } from '~/core/sync/download';
import { getGlobalT } from '~/i18n';
import { SyncManager, SyncType } from '~/platform';
import type { LocalWorkOrder } from './newOrder';
import { toBelongingChanges } from './orderBelongings';

const taskIdOf = (order: LocalWorkOrder) => order.workOrderTasks[0].taskId;

/** The user's own queued orders, oldest first. After a login the queue may still hold orders of other users. */
async function readOwn(): Promise<LocalWorkOrder[]> {
  const queue = (await GlobalContext.readOrThrow<LocalWorkOrder[]>('WorkOrders')) ?? [];
  return queue.filter(({ userId }) => userId === store.getState().app.user.Email);
}

/**
 * Changes the stored queue, together with `more`. `change` gets its present content, since orders may have been added or
 * removed since it was last read.
 */
const changeQueue = (change: (queue: LocalWorkOrder[]) => LocalWorkOrder[], more: Change[] = []) =>
  changeVariables(() =>
    save([variableOf('WorkOrders', (held: LocalWorkOrder[] = []) => change(held)), ...more]),
  );

export const enqueue = (order: LocalWorkOrder) => changeQueue(queue => [...queue, order]);

/** Replaces an order in the queue, or takes it out. */
const replace = (order: LocalWorkOrder, replacement: LocalWorkOrder[], more?: Change[]) =>
  changeQueue(queue => {
    const place = queue.findIndex(held => taskIdOf(held) === taskIdOf(order));
    if (place < 0) throw new Error('The order has left the queue.');
    return queue.toSpliced(place, 1, ...replacement);
  }, more);

/** Whether the order still has to be created in the cloud. */
export const isWaiting = (queue: LocalWorkOrder[], order: LocalWorkOrder) =>
  queue.some(held => taskIdOf(held) === taskIdOf(order) && !held.orderId);

/** Sends the queued orders and answers those that are left. Only one run at a time is allowed. */
export async function sendQueue(): Promise<LocalWorkOrder[]> {
  const tried = new Set<string>();
  let left = await readOwn();
  for (let order = left[0]; order; order = left.find(other => !tried.has(taskIdOf(other)))) {
    tried.add(taskIdOf(order));
    try {
      const orderId = order.orderId ?? (await send(order));
      await replace(order, [], await toBelongingChanges(order, orderId));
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

/** Creates the order in the cloud, and stores the answered id at once. */
async function send(order: LocalWorkOrder): Promise<string> {
  const { images, relation, orderId, refusal, ...asked } = order;
  const { OrderIds } = await Integration.call<{ OrderIds?: string[] }>('write-work-orders-mobile', asked);
  const made = await orThrow(OrderIds?.[0]);
  await replace(order, [{ ...order, orderId: made }]);
  return made;
}

/** Without a connection or a session the next orders would fail, too. Any other error concerns only this order. */
const isCutOff = (failure: unknown) =>
  failure instanceof IntegrationError
    ? !failure.status || failure.status === 401
    : !(failure instanceof Error);

/**
 * Tells the user why the order was refused. It is sent again with every reload, but the same reason is shown only once.
 */
async function tellRefusal(order: LocalWorkOrder, refusal: string) {
  if (order.refusal === refusal) return;
  Sync.showError(getGlobalT()('notifications:workOrder.error'), `${order.title}: ${refusal}`);
  await replace(order, [{ ...order, refusal }]);
}

/** Downloads the new orders. The cloud has given them numbers and assignments, which the lists need. */
async function fetchOrders() {
  try {
    await keepWork(() => SyncManager.startSync(SyncType.DownloadBusinessObjectsOnly));
    await store.dispatch.app.syncAppData(ESync.ORDER);
  } catch (failure) {
    logFailure('Cannot fetch the new orders: ', failure);
  }
}
