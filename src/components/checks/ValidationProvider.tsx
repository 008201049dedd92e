import { createContext, type ReactNode, use, useEffect, useState, useSyncExternalStore } from 'react';
import { store } from '~/core/store';
import type { ThemeColor } from '../theme';
import { createChecks, passed, type ValidationResult, type Validator } from './checks';

type Checks = ReturnType<typeof createChecks>;

const ChecksContext = createContext<Checks | undefined>(undefined);

/** Holds the completion checks of the open order for everything below it. */
export function ValidationProvider({ children }: { children?: ReactNode }) {
  const [checks] = useState(() => createChecks(() => store.getState()));
  useEffect(() => store.subscribe(checks.repeat), [checks]);
  return <ChecksContext value={checks}>{children}</ChecksContext>;
}

export function useValidationContext(): Checks {
  const checks = use(ChecksContext);
  if (!checks) throw new Error('There is no ValidationProvider above.');
  return checks;
}

/** Has the check of a card count while that is mounted, and answers what came out of it last. */
export function useValidation(validator: Validator): ValidationResult {
  const checks = useValidationContext();
  // biome-ignore lint/correctness/useExhaustiveDependencies: only when the card mounts
  useEffect(() => checks.register(validator), []);
  return useSyncExternalStore(checks.subscribe, () => checks.getValidationResult(validator.key)) ?? passed;
}

/** Whether the card lacks work that the asked status needs. */
export const getIsRequired = (result?: ValidationResult) => !!result?.isMandatory && !result.isValid;

/** The colour of the card's icon. */
export function getValidationColors(result?: ValidationResult): ThemeColor {
  if (!result?.isMandatory) return 'grey500';
  return result.isValid ? 'main' : 'red500';
}
