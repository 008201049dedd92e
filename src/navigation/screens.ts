import type { ComponentType } from 'react';
import '~/features/backlog/routes';
import '~/features/inventory/routes';
import { documentScreens } from '~/features/documents/routes';
import { FiltersModal } from '~/features/filters/FiltersModal';
import { orderScreens } from '~/features/orders/routes';
import type { ERoute } from '~/schema';

/**
 * The screen behind each route, whatever stack that is in. A route that isn't built yet shows `ComingScreen`. The tables
 * in `routes` say what else there is to a route.
 */
export const screens: { [Name in ERoute]?: ComponentType } = {
  FILTERS: FiltersModal,
  ...documentScreens,
  ...orderScreens,
};
