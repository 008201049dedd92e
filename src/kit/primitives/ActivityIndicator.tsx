import type { ComponentProps } from 'react';
import { ActivityIndicator as NativeIndicator } from 'react-native';
import { colors } from '../theme';

/** Hidden from screen readers: the component around it has a text or `aria-busy` for them. */
export const ActivityIndicator = (props: ComponentProps<typeof NativeIndicator>) => (
  <NativeIndicator aria-hidden color={colors.primary} {...props} />
);
