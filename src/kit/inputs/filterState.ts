import { useCallback, useEffect, useRef, useState } from 'react';

interface FilterState {
  orderBy: 'asc' | 'desc';
  search: string;
  stage: 'search' | 'sort';
  /** The value of the chosen sort option. */
  sort?: string;
  /** How many filter values are chosen. */
  filters: number;
  /** Whether the list is sorted in another way than by default. */
  isDirty: boolean;
  /** Whether the user made the last change. */
  trigger: boolean;
}

interface Callbacks {
  onSearch?: (search: string) => void;
  onSort?: (sort: string) => void;
  onOrderBy?: (orderBy: FilterState['orderBy']) => void;
  changeStage?: (stage: FilterState['stage']) => void;
}

type Values = Partial<Pick<FilterState, 'orderBy' | 'search' | 'sort' | 'filters' | 'stage'>>;

export interface FilterControl extends Callbacks {
  trigger: (state: FilterState) => void;
  defaultState: Values;
}

type FilterEvent =
  | { type: 'change-stage' | 'change-order-by' }
  | { type: 'set-search' | 'set-sort'; value: string }
  | { type: 'set-state'; value: Partial<FilterState> };

const defaults: FilterState = {
  orderBy: 'asc',
  search: '',
  stage: 'search',
  filters: 0,
  isDirty: false,
  trigger: false,
};

const startState = (values: Values) => withDirty({ ...defaults, ...values });

const withDirty = (state: FilterState): FilterState => ({
  ...state,
  isDirty: Boolean(state.sort) || state.orderBy === 'desc',
});

function change(state: FilterState, event: FilterEvent): Partial<FilterState> {
  switch (event.type) {
    case 'change-stage':
      return { stage: state.stage === 'search' ? 'sort' : 'search' };
    case 'change-order-by':
      return { orderBy: state.orderBy === 'asc' ? 'desc' : 'asc' };
    case 'set-search':
      return { search: event.value };
    case 'set-sort':
      return { sort: event.value };
    case 'set-state':
      return event.value;
  }
}

/** The state of a filter bar. It reports what the user changes, and follows what the screen changes. */
export function useStateMachine(control: FilterControl) {
  const [state, setState] = useState(() => startState(control.defaultState));
  const latest = useRef({ state, control });
  latest.current.control = control;

  const dispatch = useCallback((event: FilterEvent) => {
    const { control } = latest.current;
    const trigger = event.type !== 'set-state';
    const next = withDirty({ ...latest.current.state, trigger, ...change(latest.current.state, event) });
    latest.current.state = next;
    setState(next);
    if (trigger) control.trigger(next);
    if (event.type === 'change-stage') control.changeStage?.(next.stage);
    if (event.type === 'change-order-by') control.onOrderBy?.(next.orderBy);
    if (event.type === 'set-sort') control.onSort?.(event.value);
    if (event.type === 'set-search') control.onSearch?.(event.value);
  }, []);

  const { filters = 0, sort = '', orderBy = 'asc', search } = control.defaultState;
  // Each has an effect of its own: a change of the filters must not reset a sort that the screen doesn't store.
  useEffect(() => dispatch({ type: 'set-state', value: { filters } }), [dispatch, filters]);
  useEffect(() => dispatch({ type: 'set-state', value: { sort } }), [dispatch, sort]);
  useEffect(() => dispatch({ type: 'set-state', value: { orderBy } }), [dispatch, orderBy]);
  useEffect(() => {
    if (search !== undefined && search !== latest.current.state.search)
      dispatch({ type: 'set-search', value: search });
  }, [dispatch, search]);

  return { state, dispatch };
}

/**
 * Connects a screen with its filter bar: the screen reads search and sort, and passes `control` to `Filter`. A screen
 * that keeps the search itself does so at once, since the bar would show a late one in place of newer typing.
 */
export function useFilters({
  onSearch,
  onSort,
  onOrderBy,
  changeStage,
  ...defaultState
}: Values & Callbacks = {}) {
  const [{ orderBy, search, sort, isDirty }, trigger] = useState(() => startState(defaultState));
  const control: FilterControl = { trigger, defaultState, onSearch, onSort, onOrderBy, changeStage };
  return { control, orderBy, search, sort, isDirty };
}
