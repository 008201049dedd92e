import { useId } from 'react';

interface Input {
  label?: string;
  /** The name of an input without a label, if its title is shown elsewhere. */
  'aria-label'?: string;
  required?: boolean;
  error?: string;
}

/** Properties by which screen readers tell an input's name, whether it is required, and its error. */
export function useInputAria({ label, 'aria-label': name, required = false, error }: Input) {
  const errorId = useId();
  const aria = {
    // An empty name makes screen readers use the placeholder, and not the test id.
    'aria-label': label ?? name ?? '',
    'aria-required': required,
    'aria-invalid': Boolean(error),
    'aria-describedby': error ? errorId : undefined,
  };
  /** `errorId` is the id for the error text. */
  return { aria, errorId };
}
