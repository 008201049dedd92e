import { createContext, type ReactNode, use, useEffect, useState, useSyncExternalStore } from 'react';
import { type RootState, store } from '~/core/store';
import type { ThemeColor } from '../theme';
import { createChecks, type OpenOrder, passed, type ValidationResult, type Validator } from './checks';

type Checks = ReturnType<typeof createChecks>;

const ChecksContext = createContext<Checks | undefined>(undefined);

interface ValidationProviderProps {
  /** Reads the open order from the store; handed in by the app root. */
  getOrder: (state: RootState) => OpenOrder;
  children?: ReactNode;
}

/** Holds the completion checks of the open order for everything below it. */
export function ValidationProvider({ getOrder, children }: ValidationProviderProps) {
  const [checks] = useState(() => createChecks(store.getState, getOrder));
  useEffect(() => store.subscribe(checks.repeat), [checks]);
  return <ChecksContext value={checks}>{children}</ChecksContext>;
}

export function useValidationContext(): Checks {
  const checks = use(ChecksContext);
  if (!checks) throw new Error('There is no ValidationProvider above.');
  return checks;
}

/** Registers the check of a card when it mounts, and answers what came out of it last. */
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
