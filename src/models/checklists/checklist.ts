import { Api, whereIn } from '~/core/api';
import { latestOnly } from '~/core/async';
import { createCachedSelector } from '~/core/cachedSelector';
import { distinct } from '~/core/helpers/lists';
import { isOnline } from '~/core/network';
import { createModel, type RootState, store } from '~/core/store';
import type { CheckListType } from '~/schema';
import { selectAsset } from '../assets/assets';
import { selectOrder } from '../orders/orders';
import { selectCurrentTasks } from '../orders/tasks';
import { selectSettings } from '../settings/workOrderSettings';
import { bringDocuments, downloadDocument, readChecklist } from './checklistFiles';
import type { NormalizedChecklist } from './document';

interface State {
  /** The order to which all of this belongs. */
  orderId: string;
  byId: Record<string, NormalizedChecklist>;
  /** Checklists whose questions the device doesn't have yet. */
  missing: string[];
  /** The ids of the checklists for the order's assets, by asset. */
  ofAssets: Record<string, string[]>;
}

const initialState: State = { orderId: '', byId: {}, missing: [], ofAssets: {} };

/** The checklists that the open order needs. */
export const checklist = createModel({
  state: initialState,

  reducers: {
    setChecklists: (_, loaded: State) => loaded,
  },

  effects: dispatch => ({
    /** Downloads the questions of all checklists in advance, so that they can be answered without a connection. */
    async getChecklistBlobs(): Promise<void> {
      const found = await Api.get('CheckList');
      if (!found?.size || !(await isOnline())) return;
      await bringDocuments([...found.keys()]);
      if (store.getState().checklist.missing.length) await load();
    },

    /** Loads the checklists of the selected order. Those that the device lacks are downloaded in the background. */
    async getChecklists(): Promise<void> {
      await load();
      dispatch.checklist.getMissingChecklists();
    },

    /**
     * Loads again what has failed, and downloads what the selected order still lacks, if there is a connection. Set the flag if the
     * user waits for that.
     */
    async getMissingChecklists(isAwaited: boolean = false): Promise<void> {
      if (!selectLoaded(store.getState())) await load();
      const { app, checklist } = store.getState();
      if (!checklist.missing.length || !app.hasInternet) return;
      await Promise.all(checklist.missing.map(id => downloadDocument(id, isAwaited)));
      await load();
    },
  }),
});

const startLoad = latestOnly();

async function load(): Promise<void> {
  const state = store.getState();
  const { OrderId: orderId = '' } = selectOrder(state);
  const isLatest = startLoad();
  const ofAssets = await readAssetChecklists(state);
  const ofTasks = selectCurrentTasks(state).flatMap(task => [
    ...(task.CheckListIds ?? []),
    ...(task.WorkPermitCheckListIds ?? []),
    ...(task.WorkCompleteCheckListIds ?? []),
  ]);
  const ids = distinct([...ofTasks, ...selectProductForms(state), ...Object.values(ofAssets).flat()]);
  const records = ids.length ? await Api.get('CheckList', whereIn('CheckListId', ids)) : new Map();
  if (!records) return;

  const read = await Promise.all([...records].map(([id, record]) => readChecklist(id, record)));
  const byId = Object.fromEntries(read.flatMap(checklist => (checklist ? [[checklist.id, checklist]] : [])));
  const missing = [...records.keys()].filter(id => !byId[id]);
  if (isLatest()) store.dispatch.checklist.setChecklists({ orderId, byId, missing, ofAssets });
}

/** The checklists of the assets in the order's list, and those of its own asset and location. */
async function readAssetChecklists(state: RootState): Promise<State['ofAssets']> {
  const { AssetList = [], AssetId, AssetLocationId } = selectOrder(state);
  const own = distinct([AssetId, AssetLocationId]);
  const assets = await Promise.all(
    own.map(async id => selectAsset(state, id) ?? (await Api.get('Asset', id))),
  );
  const ofAssets: State['ofAssets'] = {};
  for (const { AssetId = '', CheckListIds = [] } of [...AssetList, ...assets.flatMap(asset => asset ?? [])])
    if (CheckListIds?.length) ofAssets[AssetId] = distinct([...(ofAssets[AssetId] ?? []), ...CheckListIds]);
  return ofAssets;
}

const selectProductForms = (state: RootState): string[] => {
  const ids = selectSettings(state, 'Product.ProductForms');
  return Array.isArray(ids) ? ids : [];
};

/** What was loaded for the selected order. Undefined until then. */
export const selectLoaded = ({ checklist, orders }: RootState): State | undefined =>
  checklist.orderId === orders.selectedId ? checklist : undefined;

export const selectChecklist = (state: RootState, id: string): NormalizedChecklist | undefined =>
  selectLoaded(state)?.byId[id];

/** The order's checklists of one kind, such as those to complete before the end of the work. */
export const selectChecklistsByType = createCachedSelector(
  (state, type: CheckListType) => [selectLoaded(state)?.byId, type],
  (byId = {}, type) => Object.values(byId).filter(checklist => checklist.type === type),
);
