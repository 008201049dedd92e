import { createNavigationContainerRef, type ParamListBase } from '@react-navigation/native';

/** The navigation for code outside of screens. */
export const navigationRef = createNavigationContainerRef<ParamListBase>();
