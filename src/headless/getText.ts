import { Children, type ReactNode } from 'react';

/** The text of children that are texts and numbers alone, such as `Add {count}`; nothing where there are elements. */
export function getText(children: ReactNode): string | undefined {
  const parts = Children.toArray(children);
  return parts.every(part => typeof part === 'string' || typeof part === 'number')
    ? parts.join('')
    : undefined;
}
