import { useSelector } from 'react-redux';
import type { RootState } from '~/core/store';
import { selectActivityType, selectTypes } from '~/models/types/activityTypes';
import type { RecordOf } from '~/schema';
import { selectActivityOf } from '../models/activities';

/** What the time is booked for. */
export interface Purpose {
  /** The order, where it isn't the selected one. */
  orderId?: string;
  /** The time belongs to no order. */
  isOther?: boolean;
}

/** An activity for a new time, or for the one to change. */
export const findActivity = (
  state: RootState,
  { orderId, time }: Purpose & { time?: RecordOf<'TimeConfirmation'> },
  id: string,
  isTool: boolean,
) =>
  (time && time.ActivityType === id
    ? selectActivityOf(state, time, isTool)
    : selectActivityType(state, orderId, id, isTool)) ?? undefined;
export type Activity = NonNullable<ReturnType<typeof findActivity>>;

/** The activities in the settings for this purpose, as items of a picker. */
export const selectActivities = (state: RootState, { orderId, isOther }: Purpose) =>
  selectTypes(state, orderId, isOther ? 'CUSTOM' : undefined);

type Listed = ReturnType<typeof selectActivities>[number];

/** Whether a user of this organisation can choose the activity. */
const isOffered = ({ title, IsActive, IsGlobal, Organizations }: Listed, organization = '') =>
  title && IsActive && (IsGlobal || Organizations?.includes(organization));

/** Whether the user can book a time on the selected order. */
export const canBook = (state: RootState) =>
  selectActivities(state, {}).some(activity => isOffered(activity, state.app.user.MainOrganizationId));

/** The activities that the user can choose. The chosen one is included even if it is no longer offered. */
export function useActivityItems(purpose: Purpose, chosen: string, chosenTitle = '') {
  const listed = useSelector((state: RootState) => selectActivities(state, purpose));
  const organization = useSelector(({ app }: RootState) => app.user.MainOrganizationId);
  const offered = listed.filter(activity => isOffered(activity, organization));
  if (!chosen || offered.some(({ key }) => key === chosen)) return offered;
  return [...offered, { key: chosen, value: chosen, title: chosenTitle || chosen }];
}
