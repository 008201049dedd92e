import type { ComponentType } from 'react';
import { FiltersModal } from '~/features/filters/FiltersModal';
import { orderScreens } from '~/features/orders/routes';
import type { ERoute } from '~/schema';
import { HomeTabs } from './HomeTabs';

type Screens<Props> = { [Name in ERoute]?: ComponentType<Props> };

/** Each screen knows the parameters of its own route. */
const built: Screens<never> = {
  ORDERS: HomeTabs,
  FILTERS: FiltersModal,
  ...orderScreens,
};

/** The screen behind each route, whatever stack that is in. A route that isn't built yet shows `ComingScreen`. */
export const screens = built as Screens<object>;
