import type { ComponentProps } from 'react';
import { ActivityIndicator as NativeIndicator } from 'react-native';
import { colors } from '../theme';

export const ActivityIndicator = (props: ComponentProps<typeof NativeIndicator>) => (
  <NativeIndicator color={colors.primary} {...props} />
);
