import { useSelector } from 'react-redux';
import type { RootState } from '~/core/store';
import { selectActivityType, selectTypes } from '~/models/types/activityTypes';

/** What time is entered for. */
export interface Purpose {
  /** The order, where it isn't the selected one. */
  orderId?: string;
  /** It has nothing to do with any order. */
  isOther?: boolean;
}

export const findActivity = (state: RootState, { orderId }: Purpose, id: string, isTool: boolean) =>
  selectActivityType(state, orderId, id, isTool) ?? undefined;
export type Activity = NonNullable<ReturnType<typeof findActivity>>;

/** The activities that the settings list for the purpose, as a picker wants them. */
export const selectActivities = (state: RootState, { orderId, isOther }: Purpose) =>
  selectTypes(state, orderId, isOther ? 'CUSTOM' : undefined);

/** Those that the user can choose, and the chosen one, whatever became of that. */
export function useActivityItems(purpose: Purpose, chosen: string, chosenTitle = '') {
  const listed = useSelector((state: RootState) => selectActivities(state, purpose));
  const organization = useSelector(({ app }: RootState) => app.user.MainOrganizationId ?? '');
  const offered = listed.filter(
    ({ title, IsActive, IsGlobal, Organizations }) =>
      title && IsActive && (IsGlobal || Organizations?.includes(organization)),
  );
  if (!chosen || offered.some(({ key }) => key === chosen)) return offered;
  return [...offered, { key: chosen, value: chosen, title: chosenTitle || chosen }];
}
