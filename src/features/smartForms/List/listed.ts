import { createCachedSelector } from '~/core/cachedSelector';
import { matchesSearch } from '~/core/helpers/text';
import { getChosen } from '~/models/orders/filters';
import { selectSmartForms } from '~/models/smartForms/smartForm';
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
  ],
  (entries, forms, requiredIds, { search, filters }) => {
    const isMandatory = getChosen(filters, 'Obligation').includes('MANDATORY');
    return entries.filter(
      ({ SmartFormId, AssetId, TaskId }) =>
        (!isMandatory || requiredIds.includes(SmartFormId)) &&
        matchesSearch(search, AssetId, TaskId, forms[SmartFormId]?.Title),
    );
  },
);
