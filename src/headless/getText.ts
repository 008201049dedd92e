import { Children, type ReactNode } from 'react';

/** Joins children such as `Add {count}` to one text. Answers undefined if there are elements among them. */
export function getText(children: ReactNode): string | undefined {
  const parts = Children.toArray(children);
  return parts.every(part => typeof part === 'string' || typeof part === 'number')
    ? parts.join('')
    : undefined;
}
