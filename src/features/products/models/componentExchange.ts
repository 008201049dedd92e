import { orReport } from '~/core/report';
import { createModel, store } from '~/core/store';
import { selectOrder } from '~/models/orders/orders';
import type { WosaRecords } from '~/models/orders/wosaRecords';
import { UtilsManager } from '~/platform';
import { EStagedProductMode } from '~/schema';
import { countUnits } from '../rules/components';
import type { StagedComponent, StagedEntry } from '../rules/ledger';
import { toEntry } from '../rules/rows';
import { getUnitsKey, selectComponent, selectExchanges, selectPlanned, selectUnits } from './orderParts';

type Exchanges = WosaRecords<'ComponentExchange'>;

interface State {
  data: Exchanges;
  /** The ids for planned units without a record, by order and product. They stay the same over all loads. */
  unitIds: Record<string, string[]>;
}

const initialState: State = { data: {}, unitIds: {} };

/** Units with a serial number of their own that are built in, one by one. */
export const componentExchange = createModel({
  state: initialState,

  reducers: {
    setData: (state, exchanges: Exchanges) => ({ ...state, data: { ...state.data, ...exchanges } }),
    setUnitIds: (state, ids: State['unitIds']) => ({ ...state, unitIds: { ...state.unitIds, ...ids } }),
  },

  effects: dispatch => ({
    /** Gives each planned unit of the open order an id. The rows of the products must be loaded. */
    async drawUnitIds(): Promise<void> {
      const state = store.getState();
      const { OrderId } = selectOrder(state);
      const stored = selectExchanges(state).map(({ ComponentExchangeId }) => ComponentExchangeId);
      for (const planned of selectPlanned(state)) {
        const key = getUnitsKey(OrderId, planned);
        // The id of a stored unit is never used again, also if the user takes that back.
        const ids = (store.getState().componentExchange.unitIds[key] ?? []).filter(
          id => !stored.includes(id),
        );
        const missing = countUnits(state.products.data, planned, selectUnits(state)) - ids.length;
        if (missing <= 0) continue;
        for (let i = 0; i < missing; i++) ids.push(await UtilsManager.generateUUID());
        dispatch.componentExchange.setUnitIds({ [key]: ids });
      }
    },

    /** Stages what the user has chosen for a unit. */
    async stageComponent(
      { batchId, extensions, ...component }: StagedComponent & Pick<StagedEntry, 'batchId' | 'extensions'>,
      state,
    ): Promise<void> {
      const { exchangeData, staged, ...unit } = await orReport(selectComponent(state, component.componentId));
      const cloudId = staged?.cloudId || exchangeData?.ProductConfirmationId || '';
      const entry = toEntry(unit, { mode: ADD, cloudId, quantity: 1, batchId, component, extensions });
      await dispatch.products.addStaged({ entries: [entry] });
      // From the first unit on, the planned ones can be listed one by one.
      await dispatch.componentExchange.drawUnitIds();
    },

    /** Removes a unit. If it is stored, that happens with the next save, together with its line. */
    async removeComponent(componentId: string, state): Promise<void> {
      const { exchangeData, ...unit } = await orReport(selectComponent(state, componentId));
      const entry = toEntry(unit, {
        mode: exchangeData ? REMOVE : ADD,
        cloudId: exchangeData?.ProductConfirmationId ?? '',
        quantity: 0,
        component: { componentId, serialId: '' },
      });
      await dispatch.products.addStaged({ entries: [entry] });
    },
  }),
});

const { ADD, REMOVE } = EStagedProductMode;
