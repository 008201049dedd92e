import { createElement, type ElementType, type ReactNode } from 'react';

/** A component that takes children, and what else it is given. */
type Provider = readonly [Component: ElementType, properties?: object];

/** One component in place of many around each other; the first is the outermost. */
export const combineProviders =
  (providers: readonly Provider[]) =>
  ({ children }: { children?: ReactNode }): ReactNode =>
    providers.reduceRight(
      (inside, [Component, properties]) => createElement(Component, properties, inside),
      children,
    );
