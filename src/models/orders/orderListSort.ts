import { getGlobalT, type TextKey } from '~/i18n';
import { EStatusOrder } from '~/schema';

/** What the Orders list can be sorted by, in the order in which it is offered. */
const sortOptions: { value: string; label: TextKey; isForPool?: boolean }[] = [
  { value: 'OrderId', label: 'screens:Orders.sort.orderId', isForPool: true },
  { value: 'PriorityId', label: 'screens:Orders.sort.priority', isForPool: true },
  { value: 'Status', label: 'screens:Orders.sort.status', isForPool: true },
  { value: 'PlannedStartDate', label: 'commons:plannedStartDate' },
  { value: 'PlannedEndDate', label: 'commons:plannedEndDate' },
  { value: 'PreferredStartDate', label: 'commons:preferredStartDate' },
  { value: 'PreferredEndDate', label: 'commons:preferredEndDate' },
];

/** The sort options of the Orders list or of the Pool list. */
export function getOrderSort(isPool: boolean) {
  const t = getGlobalT();
  return sortOptions
    .filter(({ isForPool }) => isForPool || !isPool)
    .map(({ value, label }) => ({ value, label: t(label) }));
}

/** The sort option if that list offers it, else its first one. */
export const getValidSortOption = (sort: string | undefined, isPool: boolean): string =>
  sortOptions.find(({ value, isForPool }) => value === sort && (isForPool || !isPool))?.value ?? 'OrderId';

/** Where a status stands among the others; those without a place come before them. */
export const getStatusOrder = (status = ''): number =>
  EStatusOrder[status as keyof typeof EStatusOrder] ?? -1;
