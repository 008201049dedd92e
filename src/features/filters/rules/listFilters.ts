import type { ActiveFilter } from '~/models/orders/filters';
import type { FILTER_TYPES } from '~/schema';

export type Choice = ActiveFilter['filters'];

/** Additional behaviour of one list's filters. */
interface ListFilters {
  /** Adjusts a choice that has just changed, where one section depends on another. */
  onChoose?: (choice: Choice, former: Choice) => Choice;
  /** Called once the choice is applied. */
  onApply?: () => void;
}

export const listFilters: { [List in FILTER_TYPES]?: ListFilters } = {};

/** The feature that owns a list says in its `routes.ts` what the list's filters do. */
export const registerListFilters = (lists: typeof listFilters) => void Object.assign(listFilters, lists);
