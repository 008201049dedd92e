/*
 * Keeps the pool of work types and offers those that an order type lists, in the order of the
 * pool. Without an order type, or without a list in it, there are no choices, whereas priorities
 * without a type are all offered.
 */
import { createCachedSelector } from '~/core/cachedSelector';
import { getTranslationByDescription } from '~/core/labels';
import { toChoice } from '../pickerItems';
import { createPoolModel } from '../poolModel';

export const workTypes = createPoolModel('WorkType', 'WorkTypes');

/** The types of work that are possible in orders of this type. */
export const selectWorkTypes = createCachedSelector(
  (state, orderType: string = '') => [state.workTypes, state.orderTypes[orderType]?.WorkTypes],
  (workTypes, allowed) =>
    Object.values(workTypes)
      .filter(({ WorkTypeId = '' }) => allowed?.includes(WorkTypeId))
      .map(({ WorkTypeId, Descriptions }) =>
        toChoice('WorkTypeId', WorkTypeId, getTranslationByDescription(Descriptions)),
      ),
);
