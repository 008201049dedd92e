import {
  Api,
  type Change,
  edited,
  getStored,
  isFromCloud,
  readAccepted,
  readRefusalTest,
  save,
  sourceOf,
  whereIn,
} from '~/core/api';
import { inTurns } from '~/core/async';
import { emptyRecord } from '~/core/cachedSelector';
import { logFailure } from '~/core/log';
import { orReport, report } from '~/core/report';
import { createModel, type RootState, store } from '~/core/store';
import { ESync } from '~/core/sync';
import { isOnItsWay } from '~/core/sync/synced';
import { DataManager } from '~/platform';
import { EDataSource, type ExtensionFieldIdEnum, type RecordOf, toDescribedForm } from '~/schema';
import { getRelevantOrderTypes } from '../settings/workOrderSettings';
import { creationEffects } from './creation/orderCreation';
import { findInWork, findOrdersInWork, listBegun } from './inWork/ordersInWork';
import { loadOpenOrder, loadOpenTicket } from './openOrder';
import { tellAssigned } from './poolOrder';
import {
  isTakenAway,
  leaveOrder,
  noteWork,
  renewNote,
  restoreEarlierWork,
  restoreWork,
  toGivenUpChanges,
} from './takenAway';

type Order = RecordOf<'WorkOrder'>;
type Orders = Record<string, Order>;

interface State {
  /**
   * Orders by key. An edited order also has a copy with the edits under a key of its own; `selectOrder` chooses between
   * them.
   */
  byId: Orders;
  selectedId: string;
  /** Whether the user is entering time for an order or for something else. */
  timeType: 'WORKORDER' | 'OTHERS' | '';
  /** Set during the first load after a start, until the store has all that the cards of the orders show. */
  isIncomplete: boolean;
}

/** What the user can correct about an order. */
export interface OrderInput {
  Asset?: { assetId?: string; locationId?: string };
  Description?: string;
  Priority?: string;
}

/** The field of the order in which each text is stored. */
const fieldOf: Record<keyof Omit<OrderInput, 'Asset'>, keyof Order> = {
  Description: 'Description',
  Priority: 'PriorityId',
};

export const initialState: State = { byId: {}, selectedId: '', timeType: '', isIncomplete: false };

/** The orders whose types are in the settings, and those in work. */
export const orders = createModel({
  state: initialState,

  reducers: {
    setOrders: (state, byId: Orders) => ({
      ...state,
      byId,
      selectedId: byId[state.selectedId] ? state.selectedId : '',
    }),
    addOrders: (state, orders: Orders) => ({ ...state, byId: { ...state.byId, ...orders } }),
    setSelectedId: (state, selectedId: string) => ({ ...state, selectedId }),
    setTimeType: (state, timeType: State['timeType']) => ({ ...state, timeType }),
    beginLoad: state => ({ ...state, isIncomplete: state.isIncomplete || state.byId === initialState.byId }),
    endLoad: state => ({ ...state, isIncomplete: false }),
  },

  effects: dispatch => ({
    ...creationEffects(dispatch),

    async getOrders(_: undefined, { workOrderSettings }): Promise<void> {
      const ofType = whereIn('OrderTypeId', getRelevantOrderTypes(workOrderSettings));
      const inWork = whereIn('OrderId', await findOrdersInWork());
      // If the cloud has refused an edit, or a download has brought it back with the order itself, that version is shown. Of a
      // refused new order there is none.
      const isRefused = await readRefusalTest();
      const found = await Api.get('WorkOrder', {
        selection: `${ofType.selection} OR ${inWork.selection}`,
        selectionArgs: [...ofType.selectionArgs, ...inWork.selectionArgs],
      });
      if (!found || isOnItsWay(found)) return;
      const byId = [...found].filter(
        ([key, order]) =>
          key === order.OrderId || !(isFromCloud(order) || isRefused('WorkOrder', key, order)),
      );
      dispatch.orders.setOrders(Object.fromEntries(byId));
      if (found.size) await dispatch.address.getAddress();
    },

    /** These let the orders in work stay on the device, whatever a download removes. See `takenAway`. */
    listBegun: (user: string): Promise<void> => listBegun(user),
    noteWork: (): Promise<void> => noteWork(),
    renewNote: (): Promise<void> => renewNote(),
    restoreWork: (): Promise<void> => restoreWork(),
    restoreEarlierWork: (): Promise<unknown> => restoreEarlierWork(),
    toGivenUpChanges: (status: RecordOf<'Status'>): Promise<Change[]> => toGivenUpChanges(status),

    /** Removes an order that the user has left from the lists, if the office has taken it away. */
    async leave(id: string): Promise<void> {
      if (await leaveOrder(id)) await dispatch.app.syncAppData(ESync.ORDER);
    },

    /** Whether an assignment is in work, and whether the office has taken it away. */
    isInWork: async (id: string): Promise<boolean> => (await findInWork()).includes(id),
    isTakenAway: (assignment: RecordOf<'WorkOrderSchedulingAssignment'>): Promise<boolean> =>
      isTakenAway(assignment),

    /** Tells about pool orders that are the user's after all. See `poolOrder.ts`. */
    tellAssigned: (): Promise<void> => tellAssigned(),

    /** Loads everything that belongs to the open order and the open ticket. */
    async loadOpen(_: undefined, state): Promise<void> {
      const order = selectOrder(state);
      const ticketId = state.ticket.selectedId;
      await Promise.all([
        order.OrderId && loadOpenOrder(dispatch, order),
        ticketId && loadOpenTicket(dispatch, ticketId),
      ]);
    },

    /** Changes only the given fields. A field with the value undefined is emptied. */
    async editOrder({ Asset = {}, ...texts }: OrderInput, state): Promise<void> {
      // The cloud ignores missing fields, so an emptied field is sent with an empty value.
      await editOrder(state.orders.selectedId, {
        ...('assetId' in Asset && { AssetId: Asset.assetId ?? '' }),
        ...('locationId' in Asset && { AssetLocationId: Asset.locationId ?? '' }),
        ...Object.fromEntries(
          Object.entries(texts).map(([name, text]) => [fieldOf[name as keyof typeof texts], text ?? '']),
        ),
      });
    },

    async editOrderExtensionFields(
      fields: { [Field in ExtensionFieldIdEnum]?: string | string[] },
      state,
    ): Promise<void> {
      const changes = Object.entries(fields).map(([field, value]) => {
        const values = [value].flat();
        return [field, values.some(Boolean) ? values : null];
      });
      await editOrder(state.orders.selectedId, Object.fromEntries(changes));
    },
  }),
});

/** Edits run one after the other, so that each starts from the result of the last. */
const inTurn = inTurns();

async function editOrder(id: string, changes: Order): Promise<void> {
  const [key, next] = await inTurn(async () => {
    const [key, order] = await orReport(takeLatest(id));
    const next = edited(order, { ...changes, ...(key !== id && { ChangeIndicator: 'UPDATE' }) }, id);
    await orReport(save([{ place: { pool: 'WorkOrder', key }, apply: () => next }]));
    store.dispatch.orders.addOrders({ [key]: toDescribedForm('WorkOrder', next) });
    return [key, next] as const;
  });
  report('info', 'notifications:workOrder.changed');
  send(key, next).catch(failure => logFailure('Cannot send an edited order: ', failure));
}

/** Nobody waits for this. If the cloud refuses the edit, the user is told, and the office's version shows again. */
async function send(key: string, sent: Order) {
  await Api.uploadBosToCloud(['WorkOrder']);
  const isRefused = await readRefusalTest();
  if (isRefused('WorkOrder', key, sent)) await store.dispatch.orders.getOrders();
}

/**
 * The order with its earlier edits, exactly as it is stored: the cloud takes every difference for an edit. If the cloud
 * has refused the edits, or the order has come back with them, their copy is dropped, and this is the office's version with their
 * stamp. The key is the one under which the next edit is stored.
 */
async function takeLatest(id: string): Promise<[key: string, Order] | undefined> {
  const key = copyKey(id);
  const copy = await getStored('WorkOrder', key);
  const isRefused = await readRefusalTest();
  if (copy && !isFromCloud(copy) && !isRefused('WorkOrder', key, copy)) return [key, copy];
  // The host remembers for each record which version of the cloud its first unsent edit was based on. The next edit is
  // based on a newer one.
  if (copy) await DataManager.deleteBusinessObject('WorkOrder', null, key);
  const order = await getStored('WorkOrder', id);
  if (!order) return undefined;
  // The cloud refuses edits of a new order that it doesn't have. So these change the order itself, as it may have been refused.
  if (await isNew(id, order)) return [id, order];
  return [key, { ...order, ChangeControl: copy?.ChangeControl ?? order.ChangeControl }];
}

/** Whether the order was created on this device, and the cloud hasn't accepted it yet. */
async function isNew(key: string, order: Order): Promise<boolean> {
  if (sourceOf(order) !== EDataSource.MOBILE) return false;
  const isAccepted = await readAccepted();
  return !isAccepted({ poolname: 'WorkOrder', key, stamp: order.ChangeControl?.TimeStamp });
}

/** The key of the copy that holds the edits. It exists until the cloud has answered with its own version. */
const copyKey = (id: string) => `_${id}`;

export const findOrder = (orders: Orders, id: string): Order | undefined => orders[copyKey(id)] ?? orders[id];

/** The order with its edits. Without an id this is the selected order. */
export const selectOrder = (state: RootState, id = ''): Order =>
  findOrder(state.orders.byId, id || state.orders.selectedId) ?? emptyRecord;
