import type { RootState } from '~/core/store';
import { createPoolModel } from '../poolModel';

/** The settings of the form for a new order, by order type. */
export const workOrderCreationSettings = createPoolModel(
  'WorkOrderCreationSettings',
  'WorkOrderCreationSettings',
);

/** The settings for a type. Those for this use and for an organisation of the user go first. */
export function selectWorkOrderCreationSettings(
  { app, workOrderCreationSettings }: RootState,
  orderType: string,
  flag?: 'IsCreation' | 'IsFollowOn',
) {
  const found = Object.values(workOrderCreationSettings).filter(it => it.OrderTypes?.includes(orderType));
  const isOwn = (settings: (typeof found)[number]) =>
    (!flag || settings[flag]) && settings.Organizations?.some(id => app.user.Organizations?.includes(id));
  return found.find(isOwn) ?? found[0];
}

/** The first settings with which the user's organisations may create orders or follow-up orders. */
export const selectWocsByUserOrganization = (
  { app, workOrderCreationSettings }: RootState,
  flag: 'IsCreation' | 'IsFollowOn',
) =>
  Object.values(workOrderCreationSettings).find(
    settings => settings[flag] && settings.Organizations?.some(id => app.user.Organizations?.includes(id)),
  );
