import { Api, whereIn } from '~/core/api';
import { inTurns } from '~/core/async';
import { emptyRecord } from '~/core/cachedSelector';
import { edited } from '~/core/helpers/records';
import { orReport, report } from '~/core/report';
import { createModel, type RootState, store } from '~/core/store';
import type { ExtensionFieldIdEnum, RecordOf } from '~/schema';
import { getRelevantOrderTypes } from '../settings/workOrderSettings';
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
    setOrders: (state, byId: Orders) => ({ ...state, byId }),
    addOrders: (state, orders: Orders) => ({ ...state, byId: { ...state.byId, ...orders } }),
    setSelectedId: (state, selectedId: string) => ({ ...state, selectedId }),
    setTimeType: (state, timeType: State['timeType']) => ({ ...state, timeType }),
    /** At every full reload and at logout. Whatever belongs to single orders answers "orders/reset" too. */
    reset: () => initialState,
  },

  effects: dispatch => ({
    ...creationEffects(dispatch),

    async getOrders(_: undefined, { workOrderSettings }): Promise<void> {
      const types = getRelevantOrderTypes(workOrderSettings);
      const found = await Api.get('WorkOrder', whereIn('OrderTypeId', types));
      dispatch.orders.setOrders(Object.fromEntries(found ?? []));
      if (found?.size) await dispatch.address.getAddress();
    },

    async editOrder(
      {
        Asset,
        Description,
        Priority,
      }: { Asset: { assetId?: string; locationId?: string }; Description?: string; Priority?: string },
      state,
    ): Promise<void> {
      // The cloud leaves alone what is missing. An emptied field must be there, and empty.
      await editOrder(state.orders.selectedId, {
        AssetId: Asset.assetId ?? '',
        AssetLocationId: Asset.locationId ?? '',
        Description: Description ?? '',
        PriorityId: Priority ?? '',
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
  await inTurn(async () => {
    const order = await orReport(findOrder(store.getState().orders.byId, id));
    const copy = edited(order, { ...changes, ChangeIndicator: 'UPDATE' }, id);
    await orReport(Api.patch('WorkOrder', copy, copyKey(id)));
    store.dispatch.orders.addOrders({ [copyKey(id)]: copy });
  });
  await Api.uploadBosToCloud(['WorkOrder']);
  report('info', 'notifications:workOrder.changed');
}

/** Under this key lies an order as edited here, until the cloud has answered with its own version. */
const copyKey = (id: string) => `_${id}`;

export const findOrder = (orders: Orders, id: string): Order | undefined => orders[copyKey(id)] ?? orders[id];

/** The order with what was edited here; without an id the selected one. */
export const selectOrder = (state: RootState, id = ''): Order =>
  findOrder(state.orders.byId, id || state.orders.selectedId) ?? emptyRecord;
