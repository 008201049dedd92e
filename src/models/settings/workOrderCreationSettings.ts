import type { RootState } from '~/core/store';
import { createPoolModel } from '../poolModel';

/** How the form for a new order looks, by its type. */
export const workOrderCreationSettings = createPoolModel(
  'WorkOrderCreationSettings',
  'WorkOrderCreationSettings',
);

export const selectWorkOrderCreationSettings = (
  { workOrderCreationSettings }: RootState,
  orderType: string,
) => Object.values(workOrderCreationSettings).find(({ OrderTypes }) => OrderTypes?.includes(orderType));

/** The first settings by which the user's organisations may create orders, or orders that follow others. */
export const selectWocsByUserOrganization = (
  { app, workOrderCreationSettings }: RootState,
  flag: 'IsCreation' | 'IsFollowOn',
) =>
  Object.values(workOrderCreationSettings).find(
    settings => settings[flag] && settings.Organizations?.some(id => app.user.Organizations?.includes(id)),
  );
