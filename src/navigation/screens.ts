import type { ComponentType } from 'react';
import type { ERoute } from '~/schema';
import { HomeTabs } from './HomeTabs';

/** The screen behind each route, whatever stack it is in. A route without one shows `ComingScreen`. */
export const screens: { [Name in ERoute]?: ComponentType<never> } = {
  ORDERS: HomeTabs,
};
