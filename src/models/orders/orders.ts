import { Api, readRefusalTest, whereIn } from '~/core/api';
import { inTurns } from '~/core/async';
import { emptyRecord } from '~/core/cachedSelector';
import { edited } from '~/core/helpers/records';
import { orReport, report } from '~/core/report';
import { createModel, type RootState, store } from '~/core/store';
import type { ExtensionFieldIdEnum, RecordOf } from '~/schema';
import { getRelevantOrderTypes } from '../settings/workOrderSettings';
import { loadOpenOrder, loadOpenTicket } from './openOrder';
import { creationEffects } from './orderCreation';

type Order = RecordOf<'WorkOrder'>;
type Orders = Record<string, Order>;

interface State {
  /** By their keys. Beside an order may stand its copy with what was edited here; `selectOrder` knows which counts. */
  byId: Orders;
  selectedId: string;
  /** Whether time is being entered for an order or for something else. */
  timeType: 'WORKORDER' | 'OTHERS' | '';
}

export const initialState: State = { byId: {}, selectedId: '', timeType: '' };

/** The orders of the types that the settings name. */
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
  },

  effects: dispatch => ({
    ...creationEffects(dispatch),

    async getOrders(_: undefined, { workOrderSettings }): Promise<void> {
      const types = getRelevantOrderTypes(workOrderSettings);
      // Where the cloud has refused an edit, the office's version counts.
      const isRefused = await readRefusalTest();
      const found = await Api.get('WorkOrder', whereIn('OrderTypeId', types));
      if (!found) return;
      const byId = [...found].filter(([key, order]) => !isRefused('WorkOrder', key, order));
      dispatch.orders.setOrders(Object.fromEntries(byId));
      if (found.size) await dispatch.address.getAddress();
    },

    /** Loads what belongs to the open order and to the open ticket. */
    async loadOpen(_: undefined, state): Promise<void> {
      const order = selectOrder(state);
      const ticketId = state.ticket?.selectedId;
      await Promise.all([
        order.OrderId && loadOpenOrder(dispatch, order),
        ticketId && loadOpenTicket(dispatch, ticketId),
      ]);
    },

    /** Changes the fields that are given, and only those. One that is given as undefined was emptied. */
    async editOrder(
      {
        Asset = {},
        ...given
      }: { Asset?: { assetId?: string; locationId?: string }; Description?: string; Priority?: string },
      state,
    ): Promise<void> {
      // The cloud leaves alone what is missing. An emptied field must be there, and empty.
      await editOrder(state.orders.selectedId, {
        ...('assetId' in Asset && { AssetId: Asset.assetId ?? '' }),
        ...('locationId' in Asset && { AssetLocationId: Asset.locationId ?? '' }),
        ...('Description' in given && { Description: given.Description ?? '' }),
        ...('Priority' in given && { PriorityId: given.Priority ?? '' }),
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

/** One edit follows the other, so that each starts from what the last one has stored. */
const inTurn = inTurns();

async function editOrder(id: string, changes: Order): Promise<void> {
  const key = copyKey(id);
  const copy = await inTurn(async () => {
    const order = await orReport(readLatest(id));
    const copy = edited(order, { ...changes, ChangeIndicator: 'UPDATE' }, id);
    await orReport(Api.patch('WorkOrder', copy, key));
    store.dispatch.orders.addOrders({ [key]: copy });
    return copy;
  });
  await Api.uploadBosToCloud(['WorkOrder']);
  const isRefused = await readRefusalTest();
  // The upload tells of a refusal. What the office says is shown again.
  if (isRefused('WorkOrder', key, copy)) return store.dispatch.orders.getOrders();
  report('info', 'notifications:workOrder.changed');
}

/** The order with what was edited here before, unless the cloud has refused that. Then only the stamp of it counts. */
async function readLatest(id: string): Promise<Order | undefined> {
  const copy = await Api.get('WorkOrder', copyKey(id));
  const isRefused = await readRefusalTest();
  if (copy && !isRefused('WorkOrder', copyKey(id), copy)) return copy;
  const order = await Api.get('WorkOrder', id);
  return order && { ...order, ChangeControl: copy?.ChangeControl ?? order.ChangeControl };
}

/** Under this key lies an order as edited here, until the cloud has answered with its own version. */
const copyKey = (id: string) => `_${id}`;

export const findOrder = (orders: Orders, id: string): Order | undefined => orders[copyKey(id)] ?? orders[id];

/** The order with what was edited here; without an id the selected one. */
export const selectOrder = (state: RootState, id = ''): Order =>
  findOrder(state.orders.byId, id || state.orders.selectedId) ?? emptyRecord;
