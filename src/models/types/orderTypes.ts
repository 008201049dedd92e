import { createCachedSelector } from '~/core/cachedSelector';
import { getTranslationByDescription } from '~/core/labels';
import type { RecordOf } from '~/schema';
import { toChoice } from '../pickerItems';
import { createPoolModel } from '../poolModel';

export const orderTypes = createPoolModel('OrderType', 'OrderTypes');

/** How an order type is offered: "PM01 - Maintenance" */
export function getOrderTypeTitle({ OrderType, Descriptions }: RecordOf<'OrderType'>): string {
  return [OrderType, getTranslationByDescription(Descriptions)].filter(Boolean).join(' - ');
}

/** The types in which orders may be created, or follow others; null when no settings allow that. */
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
