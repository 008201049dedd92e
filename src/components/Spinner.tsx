import type { ComponentProps } from 'react';
import { ActivityIndicator } from '~/kit';
import { theme } from './theme';

/** Turns while something is under way. */
export const Spinner = (props: ComponentProps<typeof ActivityIndicator>) => (
  <ActivityIndicator color={theme.colors.main} {...props} />
);
