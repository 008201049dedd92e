/*
 * Keeps the pool of follow-up task types and narrows it to those in the settings.
 */
import { createCachedSelector } from '~/core/cachedSelector';
import { toItem } from '../pickerItems';
import { createPoolModel } from '../poolModel';
import { selectSettings } from '../settings/workOrderSettings';

export const followUpTaskTypes = createPoolModel('FollowUpTaskType', 'FollowUpTaskTypes');

/** The types that the selected order's settings allow. */
export const selectFollowUpTaskTypesBySettings = createCachedSelector(
  state => [state.followUpTaskTypes, selectSettings(state, 'FollowUpTask.Types')],
  (types, allowed) => {
    // A missing setting allows nothing, so the result is an empty list and never null.
    const ids = Array.isArray(allowed) ? allowed : [];
    // The item is spread last, so its fields win over fields of the same name in the record.
    return Object.values(types)
      .filter(({ FollowUpTaskTypeId = '' }) => ids.includes(FollowUpTaskTypeId))
      .map(type => ({ ...type, ...toItem(type.FollowUpTaskTypeId, type.Descriptions) }));
  },
);
