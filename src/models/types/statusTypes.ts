import { createCachedSelector } from '~/core/cachedSelector';
import { getLanguage } from '~/i18n';
import { createPoolModel } from '../poolModel';

/** The colours and labels of the statuses. */
export const statusTypes = createPoolModel('StatusType', 'StatusTypes');

/** A status type with its label, if it has one in the language of the app. */
export const selectStatusType = createCachedSelector(
  (state, id: string = '') => [state.statusTypes[id]],
  statusType =>
    statusType && {
      ...statusType,
      Text: statusType.Descriptions?.find(({ Language }) => Language === getLanguage())?.Text,
    },
);
