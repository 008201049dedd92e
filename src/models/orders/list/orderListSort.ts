import { getGlobalT, type TextKey } from '~/i18n';
import { EStatusOrder } from '~/schema';

/** The sort options of the Orders list, in the order in which the screen shows them. */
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

/** The sort option, or the first one if this list doesn't have it. */
export const getValidSortOption = (sort: string | undefined, isPool: boolean): string =>
  sortOptions.find(({ value, isForPool }) => value === sort && (isForPool || !isPool))?.value ?? 'OrderId';

/** The position of a status among the others. Unknown statuses come first. */
export const getStatusOrder = (status = ''): number =>
  EStatusOrder[status as keyof typeof EStatusOrder] ?? -1;
