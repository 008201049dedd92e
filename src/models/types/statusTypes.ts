import { createCachedSelector } from '~/core/cachedSelector';
import { getLanguage } from '~/i18n';
import { createPoolModel } from '../poolModel';

/** The colours and labels of statuses. */
export const statusTypes = createPoolModel('StatusType', 'StatusTypes');

/** A status type with its label in the app's language, if it has one. */
export const selectStatusType = createCachedSelector(
  (state, id: string = '') => [state.statusTypes[id]],
  statusType =>
    statusType && {
      ...statusType,
      Text: statusType.Descriptions?.find(({ Language }) => Language === getLanguage())?.Text,
    },
);
