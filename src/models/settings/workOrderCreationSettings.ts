import type { RootState } from '~/core/store';
import { createPoolModel } from '../poolModel';

/** The settings of the form for a new order, by order type. */
export const workOrderCreationSettings = createPoolModel(
  'WorkOrderCreationSettings',
  'WorkOrderCreationSettings',
);

/** The first settings for this order type, whatever organisation they are for. */
export const selectWorkOrderCreationSettings = (
  { workOrderCreationSettings }: RootState,
  orderType: string,
) => Object.values(workOrderCreationSettings).find(({ OrderTypes }) => OrderTypes?.includes(orderType));

/** The first settings with which the user's organisations may create orders or follow-up orders. */
export const selectWocsByUserOrganization = (
  { app, workOrderCreationSettings }: RootState,
  flag: 'IsCreation' | 'IsFollowOn',
) =>
  Object.values(workOrderCreationSettings).find(
    settings => settings[flag] && settings.Organizations?.some(id => app.user.Organizations?.includes(id)),
  );
