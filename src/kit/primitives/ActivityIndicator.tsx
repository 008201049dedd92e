import type { ComponentProps } from 'react';
import { ActivityIndicator as NativeIndicator } from 'react-native';
import { colors } from '../theme';

/** For the eye alone: what it stands in says in words, or by `aria-busy`, that it is at work. */
export const ActivityIndicator = (props: ComponentProps<typeof NativeIndicator>) => (
  <NativeIndicator aria-hidden color={colors.primary} {...props} />
);
