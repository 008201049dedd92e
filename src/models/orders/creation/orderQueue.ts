import { Api, type Change, save, variableOf } from '~/core/api';
import { changeVariables, GlobalContext } from '~/core/globalContext';
import { Integration, IntegrationError, isAboutRecords, reasonOf } from '~/core/integration';
import { logFailure } from '~/core/log';
import { store } from '~/core/store';
import { ESync } from '~/core/sync';
import { downloadRecords } from '~/core/sync/download';
import { perSession } from '~/platform';
import { formOf } from '~/schema';
import type { LocalWorkOrder } from './newOrder';
import { toBelongingChanges } from './orderBelongings';

const taskIdOf = (order: LocalWorkOrder) => order.workOrderTasks[0].taskId;

const isSame = (one: LocalWorkOrder) => (other: LocalWorkOrder) => taskIdOf(one) === taskIdOf(other);

const current = perSession(
  (): {
    /** The order about which the user decides at the moment. It isn't sent meanwhile. */
    inHand?: LocalWorkOrder;
    /** The order that is being sent. */
    sending?: Promise<unknown>;
  } => ({}),
);

/** The user's own queued orders, oldest first. After a login the queue may still hold orders of other users. */
async function readOwn(): Promise<LocalWorkOrder[]> {
  const queue = (await GlobalContext.readOrThrow<LocalWorkOrder[]>('WorkOrders')) ?? [];
  return Promise.all(
    queue.filter(({ userId }) => userId === store.getState().app.user.Email).map(withDownloadedId),
  );
}

/** If the cloud hasn't answered the id of an accepted order, a download tells it: it brings the order's task. */
async function withDownloadedId(order: LocalWorkOrder): Promise<LocalWorkOrder> {
  if (!order.isAccepted) return order;
  const task = await Api.get('WorkOrderTask', taskIdOf(order));
  return { ...order, orderId: task?.OrderId || undefined };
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

/** Replaces an order in the queue, or takes it out. The changes in `more` are part of the same save. */
export const replace = (order: LocalWorkOrder, replacement: LocalWorkOrder[], more?: Change[]) =>
  changeQueue(queue => {
    const place = queue.findIndex(isSame(order));
    if (place < 0) throw new Error('The order has left the queue.');
    return queue.toSpliced(place, 1, ...replacement);
  }, more);

/** The order as it waits to be created in the cloud; undefined if that is done. */
export const findWaiting = (queue: LocalWorkOrder[], order: LocalWorkOrder) =>
  queue.find(held => isSame(order)(held) && !held.orderId && !held.isAccepted);

/** Finds a refused order and keeps it from being sent until `letGo`. It may just be on its way: then this waits. */
export async function takeInHand(
  isWanted: (order: LocalWorkOrder) => boolean,
): Promise<LocalWorkOrder | undefined> {
  const own = current();
  const find = async () =>
    (await readOwn()).find(order => order.refusal && !order.orderId && isWanted(order));
  let found = await find();
  while (found) {
    own.inHand = found;
    await own.sending;
    found = await find();
    if (found && isSame(found)(own.inHand)) return found;
  }
  letGo();
  return undefined;
}

export function letGo(): void {
  current().inHand = undefined;
}

/**
 * Sends the queued orders and answers those that are left. Only one run at a time is allowed. `onRefused` is called if the
 * cloud has refused some of them, now or earlier.
 */
export async function sendQueue(onRefused: () => unknown): Promise<LocalWorkOrder[]> {
  const own = current();
  const tried: LocalWorkOrder[] = [];
  let left = await readOwn();
  let isOnline = true;
  const findNext = () =>
    left
      .filter(({ isAccepted, orderId }) => !isAccepted || orderId)
      .find(order => ![...tried, own.inHand].some(other => other && isSame(order)(other)));
  for (let order = findNext(); order && isOnline; order = findNext()) {
    tried.push(order);
    const sending = trySending(order);
    own.sending = sending;
    isOnline = await sending;
    left = await readOwn();
  }
  if (left.some(({ refusal }) => refusal)) onRefused();
  if (!tried.length || !isOnline) return left;
  await Api.uploadBosToCloud(['ObjectRelation']);
  // The download also tells the ids that the cloud hasn't answered. The reload after it then sends the queue again.
  const isCreated = tried.some(
    order => !order.isAccepted && !left.some(held => isSame(order)(held) && !held.isAccepted),
  );
  if (isCreated) await fetchOrders();
  // Pictures can take minutes, so nothing waits for them.
  const { sendRecords, bringPictures } = store.dispatch.app;
  const sent = sendRecords();
  if (isCreated) void sent.then(() => bringPictures());
  return left;
}

/** Answers false if there is no connection or no session. Then the next orders would fail, too. */
async function trySending(order: LocalWorkOrder): Promise<boolean> {
  try {
    const orderId = order.orderId ?? (await send(order));
    if (orderId) await replace(order, [], await toBelongingChanges(order, orderId));
  } catch (failure) {
    logFailure('Cannot send a queued order: ', failure);
    if (isCutOff(failure)) return false;
    // An overloaded cloud tells nothing about the order.
    const refusal = isAboutRecords(failure) ? reasonOf(failure) : order.refusal;
    if (refusal !== order.refusal) await replace(order, [{ ...order, refusal }]);
  }
  return true;
}

/**
 * Creates the order in the cloud, and stores at once that it is there, so that it isn't sent again. Answers its id. If the cloud
 * hasn't answered one, the order only stays in the queue for its belongings.
 */
async function send(order: LocalWorkOrder): Promise<string | undefined> {
  const { images, relation, orderId, isAccepted, refusal, ...asked } = order;
  const answer = await Integration.change<unknown>('write-work-orders-mobile', asked).catch(failure => {
    // An order that has an id was created, whatever else the answer says.
    if (findId(failure.data)) return failure.data;
    throw failure;
  });
  const made = findId(answer);
  if (made) await replace(order, [{ ...order, orderId: made }]);
  else if (!images.length && !relation) await replace(order, []);
  else await replace(order, [{ ...order, isAccepted: true, refusal: undefined }]);
  return made;
}

const toAnswer = formOf<{ OrderIds?: string[] }>({ OrderIds: ['text'] });

const findId = (answer: unknown) => toAnswer(answer)?.OrderIds?.find(Boolean);

/** Whether there is no connection or no session. Any other error concerns only this order. */
const isCutOff = (failure: unknown) =>
  failure instanceof IntegrationError
    ? !failure.status || failure.status === 401
    : !(failure instanceof Error);

/** Downloads the new orders. The cloud has given them numbers and assignments, which the lists need. */
async function fetchOrders() {
  try {
    await downloadRecords();
    await store.dispatch.app.syncAppData(ESync.ORDER);
  } catch (failure) {
    logFailure('Cannot fetch the new orders: ', failure);
  }
}
