import { useId } from 'react';

interface Input {
  label?: string;
  required?: boolean;
  error?: string;
}

/** What a screen reader tells of an input: its name, whether it must be filled in, and what is wrong with it. */
export function useInputAria({ label, required = false, error }: Input) {
  const errorId = useId();
  const aria = {
    // Without a label the placeholder names it, not the test id.
    'aria-label': label ?? '',
    'aria-required': required,
    'aria-invalid': Boolean(error),
    'aria-describedby': error ? errorId : undefined,
  };
  /** The error text takes the id. */
  return { aria, errorId };
}
