import { Api } from '~/core/api';
import { report } from '~/core/report';
import { contains } from '~/core/search';
import { createModel, store } from '~/core/store';
import type { TextKey } from '~/i18n';
import type { AnswerChanges } from '~/models/checklists/storeAnswers';
import { UtilsManager } from '~/platform';
import { EStagedProductMode } from '~/schema';
import { withoutZeros } from '../rules/ids';
import { type StagedEntry, stageEntries } from '../rules/ledger';
import {
  addRows,
  generateTempProductStock,
  type Place,
  type ProductRow,
  type ProductRows,
  placeOf,
} from '../rules/rows';
import { selectConfirmations, selectPlanned, selectStaged } from './orderParts';
import { restageProcessed } from './processedLines';
import { getShownColumns, queryProducts, readRows } from './readRows';

/** What was answered in the form of a part that isn't in stock. */
export interface StagedForm {
  /** The id of its record. */
  productId: string;
  checklistId: string;
  changes: AnswerChanges;
}

interface State {
  /** The products that the opened orders plan, use or look at. */
  data: ProductRows;
  /** What the user has entered but not saved, by assignment. So no other order ever shows or stores it. */
  staged: Record<string, StagedEntry[]>;
  /** The same for parts that aren't in stock and are described by a form. */
  stagedForms: Record<string, StagedForm[]>;
}

const initialState: State = { data: {}, staged: {}, stagedForms: {} };

/** The products of the open order, and what the user has entered for them. `orderParts.ts` has the selectors. */
export const products = createModel({
  state: initialState,

  reducers: {
    addProducts: (state, rows: ProductRow[]) => ({ ...state, data: addRows(state.data, rows) }),

    setStaged: (state, { assignmentId, entries }: { assignmentId: string; entries: StagedEntry[] }) => ({
      ...state,
      staged: { ...state.staged, [assignmentId]: entries },
    }),

    setStagedForms: (state, { assignmentId, forms }: { assignmentId: string; forms: StagedForm[] }) => ({
      ...state,
      stagedForms: { ...state.stagedForms, [assignmentId]: forms },
    }),
  },

  effects: dispatch => ({
    /** Reads the products that the open order plans, and those at the given places. */
    async getProducts(places: Place[] | undefined, state): Promise<void> {
      const planned = selectPlanned(state).map(placeOf);
      const found = await readRows([...planned, ...(places ?? [])]);
      if (!found) return;
      const rows = Array.from(found, ([place, row]) => {
        const { storageLocation, organizationId } = place;
        if (row.ProductStock.ProductStockId || !planned.includes(place)) return row;
        const { ProductId } = row.Product;
        return {
          ...row,
          ProductStock: generateTempProductStock(ProductId, storageLocation, organizationId),
        };
      });
      dispatch.products.addProducts(rows.filter(({ ProductStock }) => ProductStock.ProductId));
    },

    /** Finds products in stock by what their rows show. At most 200. */
    async searchProducts(text: string): Promise<ProductRow[]> {
      const [selection, ...selectionArgs] = contains(getShownColumns(), text);
      const found = await queryProducts({ selection, selectionArgs, limit: '200' });
      return [...(found?.values() ?? [])];
    },

    /** Finds the product with a scanned id. If there is none, these are all products that contain the text. */
    async findProduct(code: string): Promise<ProductRow[]> {
      const found = await queryProducts({
        selection: `ltrim(${Api.getTableName('Product', 'ProductId')}, '0') = ?`,
        selectionArgs: [withoutZeros(code)],
      });
      return found?.size ? [...found.values()] : dispatch.products.searchProducts(code);
    },

    /** Drops all that is staged for the open order. */
    async discardStaged(_: undefined, state): Promise<void> {
      const assignmentId = state.workOrderSchedulingAssignment.selectedId;
      dispatch.products.setStaged({ assignmentId, entries: [] });
      dispatch.products.setStagedForms({ assignmentId, forms: [] });
    },

    /**
     * Stages what the user has entered for lines of the open order, and tells the user so. Pass all entries of one press
     * together. An entry with the quantity 0 removes its line. New lines get their ids here.
     */
    async addStaged({
      entries: given,
      text = 'notifications:product.changed',
    }: {
      entries: StagedEntry[];
      text?: TextKey;
    }): Promise<void> {
      const entries = await Promise.all(given.map(giveIds));
      const state = store.getState();
      dispatch.products.setStaged({
        assignmentId: state.workOrderSchedulingAssignment.selectedId,
        entries: stageEntries(selectStaged(state), entries, selectConfirmations(state)),
      });
      const refused = await restageProcessed();
      if (refused.length < entries.length) report('info', text);
    },
  }),
});

/** The form finds what is staged by these ids, to change it. */
async function giveIds(entry: StagedEntry): Promise<StagedEntry> {
  const { cloudId, component, mode } = entry;
  const draw = () => UtilsManager.generateUUID();
  return {
    ...entry,
    cloudId: cloudId || (await draw()),
    newLineId: mode === EStagedProductMode.REMOVE_RETURN ? await draw() : undefined,
    component: component && { ...component, componentId: component.componentId || (await draw()) },
  };
}
