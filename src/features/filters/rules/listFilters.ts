import type { ActiveFilter } from '~/models/orders/list/filters';
import type { FILTER_TYPES } from '~/schema';

export type Choice = ActiveFilter['filters'];

/** Additional behaviour of one list's filters. */
interface ListFilters {
  /** Called after each change. It can adjust other sections that depend on the changed one. */
  onChoose?: (choice: Choice, former: Choice) => Choice;
  /** Called after the choice was applied. */
  onApply?: () => void;
}

export const listFilters: { [List in FILTER_TYPES]?: ListFilters } = {};

/** Each feature registers the behaviour of its lists' filters in its `routes.ts`. */
export const registerListFilters = (lists: typeof listFilters) => void Object.assign(listFilters, lists);
