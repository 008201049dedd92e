import { createCachedSelector } from '~/core/cachedSelector';
import { getActivityUnit, isDistance } from '~/core/helpers/times';
import { getTranslationByDescription } from '~/core/labels';
import type { RootState } from '~/core/store';
import { type RecordOf, TimeConfirmationField } from '~/schema';
import { createPoolModel } from '../poolModel';
import { selectSettings } from '../settings/workOrderSettings';

/** The activities for which time can be recorded, such as work, travel or the use of a tool. */
export const activityTypes = createPoolModel('ActivityType', 'ActivityTypes');

/** The name in the details, or else that of the type itself: some back ends only fill one of them. */
const nameOf = ({ ActivityTypeDetails, Descriptions }: RecordOf<'ActivityType'> = {}) =>
  getTranslationByDescription(ActivityTypeDetails, 'Title') || getTranslationByDescription(Descriptions);

/** The types that a time entry can have: all types of a format, or those in the order's settings. */
export const selectTypes = (state: RootState, orderId?: string, format?: string) =>
  format ? selectTypesOfFormat(state, format) : selectListedTypes(state, orderId);

const selectTypesOfFormat = createCachedSelector(
  (state, format: string) => [state.activityTypes, format],
  (activityTypes, format) =>
    Object.values(activityTypes)
      .filter(({ Type }) => Type === format)
      .map(activityType => ({
        ...activityType,
        key: activityType.ActivityTypeId ?? '',
        value: activityType.ActivityTypeId ?? '',
        title: nameOf(activityType),
      })),
);

const selectListedTypes = createCachedSelector(
  (state, orderId?: string) => [state.activityTypes, selectEntries(state, orderId)],
  (activityTypes, entries) =>
    entries.map(({ HasText = false, Key, Type }) => {
      const activityType = activityTypes[Key ?? ''];
      return {
        HasText,
        Key,
        key: Key ?? '',
        value: Key ?? '',
        title: getTranslationByDescription(activityType?.Descriptions) || nameOf(activityType),
        IsGlobal: activityType?.IsGlobal ?? false,
        Organizations: activityType?.Organizations ?? [],
        IsActive: activityType?.IsActive ?? false,
        ActivityTypeDetails: activityType?.ActivityTypeDetails ?? [],
        Format: Type || activityType?.Format,
      };
    }),
);

/** Uses the selected order's list, if it has one. */
function selectEntries(state: RootState, orderId?: string) {
  const selected = selectSettings(state, 'TimeConfirmation.Types');
  if (Array.isArray(selected) && selected.length) return selected;
  const own = selectSettings(state, 'TimeConfirmation.Types', orderId);
  return Array.isArray(own) ? own : none;
}

const none: never[] = [];

/** An activity type with the values for a time entry. Null if neither the pool nor the settings have it. */
export const selectActivityType = createCachedSelector(
  (state, orderId?: string, id: string = '', forTool: boolean = false) => [
    state.activityTypes[id],
    selectListedTypes(state, orderId).find(({ Key }) => Key === id),
    forTool,
  ],
  (held, listed, forTool) => {
    if (!held && !listed) return null;
    const activityType = { ...held, ...listed };
    const { Format, Type, Unit } = activityType;
    const ActivityType = held?.ActivityTypeId ?? listed?.Key;
    const typeForTool = Type === 'TOOL' ? Format : TimeConfirmationField.TIME_FIELD_DROPDOWN;
    const typeOfTime = (forTool ? typeForTool : Format || Type) || '';
    return {
      ...activityType,
      ActivityType,
      Description: nameOf(activityType),
      Type: isDistance(ActivityType) ? TimeConfirmationField.TIME_FIELD_NUMBER : typeOfTime,
      Unit: getActivityUnit(ActivityType, Unit),
    };
  },
);
