import { createNavigationContainerRef } from '@react-navigation/native';
import type { ParamList } from './RouteParams';

/** The navigation for code outside of screens. */
export const navigationRef = createNavigationContainerRef<ParamList>();
