import { createCachedSelector } from '~/core/cachedSelector';
import { getTranslationByDescription } from '~/core/labels';
import type { RecordOf } from '~/schema';
import { toChoice } from '../pickerItems';
import { createPoolModel } from '../poolModel';

export const orderTypes = createPoolModel('OrderType', 'OrderTypes');

/** The title of an order type in lists: "PM01 - Maintenance" */
export function getOrderTypeTitle({ OrderType, Descriptions }: RecordOf<'OrderType'>): string {
  return [OrderType, getTranslationByDescription(Descriptions)].filter(Boolean).join(' - ');
}

/** The types that a new order, or a follow-up order, can have. Null if no settings allow such orders. */
export const selectOrderTypesBySettings = createCachedSelector(
  (state, flag: 'IsCreation' | 'IsFollowOn') => [state.orderTypes, state.workOrderCreationSettings, flag],
  (orderTypes, creationSettings, flag) => {
    const allowing = Object.values(creationSettings).filter(settings => settings[flag]);
    if (!allowing.length) return null;
    const allowed = allowing.flatMap(({ OrderTypes }) => OrderTypes ?? []);
    return Object.values(orderTypes)
      .filter(({ OrderType = '' }) => allowed.includes(OrderType))
      .map(orderType => toChoice('OrderTypeId', orderType.OrderType, getOrderTypeTitle(orderType)));
  },
);
