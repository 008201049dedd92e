import { createCachedSelector } from '~/core/cachedSelector';
import { getTranslationByDescription } from '~/core/labels';
import { toChoice } from '../pickerItems';
import { createPoolModel } from '../poolModel';

export const workTypes = createPoolModel('WorkType', 'WorkTypes');

/** The kinds of work that orders of a type can have. */
export const selectWorkTypes = createCachedSelector(
  (state, orderType: string = '') => [state.workTypes, state.orderTypes[orderType]?.WorkTypes],
  (workTypes, allowed) =>
    Object.values(workTypes)
      .filter(({ WorkTypeId = '' }) => allowed?.includes(WorkTypeId))
      .map(({ WorkTypeId, Descriptions }) =>
        toChoice('WorkTypeId', WorkTypeId, getTranslationByDescription(Descriptions)),
      ),
);
