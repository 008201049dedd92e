import type { StackNavigationOptions } from '@react-navigation/stack';

/** For screens that open on top of another one, which stays visible. */
export const floatingOptions: StackNavigationOptions = {
  presentation: 'transparentModal',
  cardOverlayEnabled: false,
  cardStyle: { flex: 1, backgroundColor: 'transparent' },
};
