import { createElement, type ElementType, type ReactNode } from 'react';

/** A component that takes children, and its other properties. */
type Provider = readonly [Component: ElementType, properties?: object];

/** Combines several providers into one component. The first is the outermost. */
export const combineProviders =
  (providers: readonly Provider[]) =>
  ({ children }: { children?: ReactNode }): ReactNode =>
    providers.reduceRight(
      (inside, [Component, properties]) => createElement(Component, properties, inside),
      children,
    );
