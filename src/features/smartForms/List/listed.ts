/*
 * Decides which forms a list shows. The selector first gathers the entries of the mode and asset
 * with the parts of the store that describe them, then keeps the entries that match both the
 * obligation filter and the search.
 */
import { createCachedSelector } from '~/core/cachedSelector';
import { searchFor } from '~/core/search';
import { getAssetDisplayId } from '~/models/assets/assets';
import { findAssetText } from '~/models/assets/assetsText';
import { getChosen } from '~/models/orders/list/filters';
import { type SmartFormEntry, selectSmartForms } from '~/models/smartForms/smartForm';
import { FILTER_TYPES, type SMARTFORM_TYPES } from '~/schema';

/** Each kind of list has a search and filters of its own. */
export const filterKeys = {
  SMARTFORM: FILTER_TYPES.order_smartforms,
  WORK_PERMIT: FILTER_TYPES.order_permits,
  WORK_COMPLETE: FILTER_TYPES.order_complete,
} as const satisfies { [Type in SMARTFORM_TYPES]: FILTER_TYPES };

/** The forms that the user is looking for. */
export const selectListedForms = createCachedSelector(
  (state, mode: SMARTFORM_TYPES, assetId: string) => [
    selectSmartForms(state, assetId, mode),
    state.smartForm.forms,
    state.smartForm.requiredIds,
    state.filters.activeFilters[filterKeys[mode]],
    state.tasks.byId,
    state.assets.byId,
    state.assetsText,
  ],
  (entries, forms, requiredIds, { search, filters }, tasks, assets, texts) => {
    const isFound = searchFor(search);
    // Gathers the words by which the owners of a form can be found. An entry may have no task or
    // no asset, so each lookup may come back undefined. A title from the asset texts takes
    // precedence over the asset's own.
    const nameOwner = ({ TaskId = '', AssetId = '' }: SmartFormEntry) => {
      const [task, asset] = [tasks[TaskId], assets[AssetId]];
      const title = findAssetText(texts, AssetId).Title || asset?.Title;
      return [task?.TaskCounter, task?.Title, AssetId, getAssetDisplayId(asset), title];
    };
    const isMandatory = getChosen(filters, 'Obligation').includes('MANDATORY');
    // If only mandatory forms are wanted and requiredIds holds just HEAT, an entry for POWER is
    // dropped even when the search matches it. Without that choice the search alone decides.
    return entries.filter(
      entry =>
        (!isMandatory || requiredIds.includes(entry.SmartFormId)) &&
        isFound(forms[entry.SmartFormId]?.Title, entry.TaskId, ...nameOwner(entry)),
    );
  },
);
