import type { ComponentProps } from 'react';
import { ActivityIndicator } from '~/kit';
import { theme } from './theme';

/** The spinner in the app's colour. */
export const Spinner = (props: ComponentProps<typeof ActivityIndicator>) => (
  <ActivityIndicator color={theme.colors.main} {...props} />
);
