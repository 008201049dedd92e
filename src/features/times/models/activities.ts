import { createCachedSelector } from '~/core/cachedSelector';
import { selectActivityType } from '~/models/types/activityTypes';
import type { RecordOf } from '~/schema';
import { findKind } from '../rules/entry';

type Time = RecordOf<'TimeConfirmation'>;

/**
 * The activity of a booking. Once its order has left the device, the order's settings can't tell any more how the amount is
 * entered. The booking itself does.
 */
export const selectActivityOf = createCachedSelector(
  (state, time: Time, forTool: boolean = false) => [
    selectActivityType(state, time.OrderId, time.ActivityType, forTool),
    time,
    Boolean(time.OrderId && !state.orders.byId[time.OrderId]),
  ],
  (activity, time, isOrderGone) =>
    activity && isOrderGone ? { ...activity, Type: findKind(time, activity.Type) } : activity,
);
