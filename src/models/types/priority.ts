/*
 * Keeps the pool of priorities and offers those that an order type lists. No type means no filter,
 * while a type that is unknown or has no list gives no priorities.
 */
import { createCachedSelector, emptyRecord } from '~/core/cachedSelector';
import { getTranslationByDescription } from '~/core/labels';
import type { RootState } from '~/core/store';
import type { RecordOf } from '~/schema';
import { toChoice } from '../pickerItems';
import { createPoolModel } from '../poolModel';

export const priority = createPoolModel('Priority', 'Priorities');

/** The priorities for orders of this type. Without a type all of them. */
export const selectPriorities = createCachedSelector(
  (state, orderType: string = '') => [
    state.priority,
    orderType ? (state.orderTypes[orderType]?.Priorities ?? none) : undefined,
  ],
  (priorities, allowed) =>
    Object.values(priorities)
      .filter(({ PriorityId = '' }) => !allowed || allowed.includes(PriorityId))
      .map(({ PriorityId, Descriptions }) =>
        toChoice('PriorityId', PriorityId, getTranslationByDescription(Descriptions)),
      ),
);

/**
 * A shared array, so that the selector's input stays the same object from call to call.
 */
const none: string[] = [];

/**
 * An unknown id gives an empty record, so callers can read its fields without a check.
 */
export const selectPriority = ({ priority }: RootState, id = ''): RecordOf<'Priority'> =>
  priority[id] ?? emptyRecord;
