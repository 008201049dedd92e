import type { RootState } from '~/core/store';
import { selectOrder } from '~/models/orders/orders';
import { selectSettings } from '~/models/settings/workOrderSettings';
import type { RecordOf } from '~/schema';

type Settings = RecordOf<'WorkOrderSettings'>;

/** The block of the order's settings under a check's key; not every check has one. */
type SettingsOf<Key extends string> = Key extends keyof Settings ? Settings[Key] : undefined;

/** What must be there before an order may take a new status. Each card that shows such work brings its own. */
export interface Validator<Key extends string = string, Preserved = unknown> {
  /** Its name, and the name of its block in the order's settings. */
  key: Key;
  isMandatory(settings: SettingsOf<Key>): boolean;
  /** Nothing means that it has no opinion on this status. It reads the state as it is, and waits for nothing. */
  validation(
    now: { status: string; settings: SettingsOf<Key>; rootState: RootState },
    preserved?: Preserved,
  ): { isValid: boolean; [shown: string]: unknown } | undefined;
  /** What `validation` wants to compare with: taken when the card is first shown. */
  preservedState?(rootState: RootState): Preserved;
}

export interface ValidationResult {
  isMandatory: boolean;
  isValid: boolean;
  [shown: string]: unknown;
}

export const passed: ValidationResult = { isValid: true, isMandatory: false };

/**
 * The checks of the open order. The status flow enables them when it opens an order, cards register theirs for as
 * long as they are shown, and `validate` answers whether the order may take a status.
 */
export function createChecks(getState: () => RootState) {
  const listeners = new Set<() => void>();
  const registry = new Map<string, { validator: Validator; preserved: unknown; shownCards: number }>();
  let results: Record<string, ValidationResult> = {};
  let isEnabled = false;
  let cachedStatus = '';

  /** The store changes often and the results rarely: cards draw again only for new ones. */
  function setResults(next: typeof results) {
    if (JSON.stringify(next) === JSON.stringify(results)) return;
    results = next;
    for (const listener of listeners) listener();
  }

  function restart(enabled: boolean) {
    isEnabled = enabled;
    registry.clear();
    setResults({});
  }

  /** Several cards can bring the same check, which counts while one of them is shown. The answered function ends that. */
  function register(validator: Validator): () => void {
    const rootState = getState();
    if (!isEnabled || selectOrder(rootState).IsPoolOrder) return () => undefined;
    // A card that comes back goes on comparing with how it was at first.
    const check = registry.get(validator.key) ?? {
      validator,
      preserved: validator.preservedState?.(rootState),
      shownCards: 0,
    };
    registry.set(validator.key, check);
    check.shownCards++;
    repeat();
    return () => {
      check.shownCards--;
      repeat();
    };
  }

  function validate(status?: string): boolean {
    if (!status) return true;
    cachedStatus = status;
    if (!registry.size) return true;
    const rootState = getState();
    const orderSettings: Record<string, unknown> = selectSettings(rootState);
    const next: typeof results = {};
    for (const [key, { validator, preserved, shownCards }] of registry) {
      const settings = orderSettings[key] as undefined;
      if (!shownCards || !validator.isMandatory(settings)) continue;
      const answer = validator.validation({ status, settings, rootState }, preserved);
      if (answer) next[key] = { isMandatory: true, ...answer };
    }
    setResults(next);
    return Object.values(next).every(({ isValid }) => isValid);
  }

  /** Checks again what was asked last, so that cards show at once what has been done. */
  function repeat() {
    if (isEnabled) validate(cachedStatus);
  }

  return {
    /** Each order begins with no checks, whatever the last one left. */
    enable: () => restart(true),
    disable: () => restart(false),
    register,
    validate,
    getValidationResult: (key: string) => results[key],
    /** Ends the checking at every change that `validate` began. */
    resetCachedStatus: () => {
      cachedStatus = '';
    },
    repeat,
    /** Calls the listener whenever there are new results. */
    subscribe: (listener: () => void) => {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
  };
}
