import { createCachedSelector } from '~/core/cachedSelector';
import type { RootState } from '~/core/store';
import type { RecordOf } from '~/schema';
import { selectChecklists } from '../checklists/listed';
import { selectOrder } from '../orders/orders';
import { selectWorkOrderUpdateByObjectId } from '../orders/workOrderUpdate';
import { isFinished, selectSmartFormStatus, selectSmartForms } from '../smartForms/smartForm';

type Entries = NonNullable<RecordOf<'WorkOrder'>['AssetList']>;
/** An asset in an order's list. The same asset can be in the list twice. */
export type AssetListEntry = Entries[number];

/**
 * The ids of the entries in the selected order's asset list that are confirmed: as the technician has decided, or else as
 * the order says.
 */
export const selectConfirmedEntries = createCachedSelector(
  state => [selectOrder(state).AssetList, selectWorkOrderUpdateByObjectId(state, 'AssetList')],
  (list: Entries = [], update) => {
    const changed = update?.UpdatedFields?.find(({ Key }) => Key === 'AssetList')?.Value;
    const own = new Map(
      ((changed ?? []) as Entries).map(({ AssetListId, IsConfirmed }) => [AssetListId, IsConfirmed]),
    );
    const confirmed = list.filter(entry => own.get(entry.AssetListId) ?? entry.IsConfirmed);
    return new Set(confirmed.map(({ AssetListId = '' }) => AssetListId));
  },
);

/** How many checklists and smart forms belong to an entry, and how many of them are finished. */
function countForms(state: RootState, entry: AssetListEntry) {
  const { AssetId = '', CheckListIds = [], SmartFormIds = [] } = entry;
  const checklists = selectChecklists(state, AssetId).filter(
    ({ isDone, owner }) => isDone && CheckListIds.includes(owner.checklistId),
  );
  const forms = selectSmartForms(state, AssetId).filter(
    ({ SmartFormId, SmartFormDataId }) =>
      SmartFormIds.includes(SmartFormId) && isFinished(selectSmartFormStatus(state, SmartFormDataId)),
  );
  return { total: CheckListIds.length + SmartFormIds.length, done: checklists.length + forms.length };
}

/** The same for all assets in the selected order's list. */
export function countListForms(state: RootState) {
  const counts = (selectOrder(state).AssetList ?? []).map(entry => countForms(state, entry));
  const sum = (name: 'total' | 'done') => counts.reduce((all, count) => all + count[name], 0);
  return { total: sum('total'), done: sum('done') };
}

export const hasForms = ({ CheckListIds = [], SmartFormIds = [] }: AssetListEntry = {}) =>
  CheckListIds.length + SmartFormIds.length > 0;

export function areFormsDone(state: RootState, entry: AssetListEntry) {
  const { total, done } = countForms(state, entry);
  return done === total;
}
