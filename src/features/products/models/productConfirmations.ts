import { upToDate } from '~/core/api';
import { createModel } from '~/core/store';
import { selectWosaGroupIds } from '~/models/orders/workOrderSchedulingAssignment';
import { readWosaRecords, type WosaRecords } from '~/models/orders/wosaRecords';
import { placeOf } from '../rules/rows';
import { restageProcessed } from './processedLines';
import { storeStaged } from './storeStaged';

type Confirmations = WosaRecords<'ProductConfirmation'>;

const initialState: { data: Confirmations } = { data: {} };

/** What was taken for orders, and returned from them. The parts of a split order share these lines. */
export const productConfirmations = createModel({
  state: initialState,

  reducers: {
    setProductConfirmation: ({ data }, lines: Confirmations) => ({ data: { ...data, ...lines } }),
  },

  effects: dispatch => ({
    /** Reads the lines and exchanges of the open order, and the products that they name. */
    async getProductConfirmations(_: undefined, state): Promise<void> {
      const ids = selectWosaGroupIds(state);
      const { lines, exchanges } = await upToDate(['ProductConfirmation', 'ComponentExchange'], async () => {
        const [lines, exchanges] = await Promise.all([
          readWosaRecords('ProductConfirmation', ids),
          readWosaRecords('ComponentExchange', ids),
        ]);
        await dispatch.products.getProducts([
          ...valuesOf(lines).map(placeOf),
          ...valuesOf(exchanges).map(({ NewProductId, StorageLocation }) => ({
            productId: NewProductId,
            storageLocation: StorageLocation,
          })),
          ...(state.products.staged[state.workOrderSchedulingAssignment.selectedId] ?? []),
        ]);
        return { lines, exchanges };
      });
      if (exchanges) dispatch.componentExchange.setData(exchanges);
      await dispatch.componentExchange.drawUnitIds();
      if (lines) dispatch.productConfirmations.setProductConfirmation(lines);
      await restageProcessed();
    },

    /** Stores what is staged for the open order, and answers the number of lines. If some of it fails, that stays staged. */
    addStagedProductConfirmations: (): Promise<number> => storeStaged(),
  }),
});

const valuesOf = <Stored>(records: Record<string, Record<string, Stored>> = {}): Stored[] =>
  Object.values(records).flatMap(ofAssignment => Object.values(ofAssignment));
