/*
 * Lets the user enter a time of their own or open an earlier one, and hands the actual form to
 * `TimeForm`. This screen holds just two choices, the kind of time and the order. From these it
 * derives the assignment, whether the form is ready, and which store action writes the booking.
 * For an earlier time both choices are fixed.
 */
import { useEffect, useState } from 'react';
import { useSelector } from 'react-redux';
import { FormInputs } from '~/components/form';
import { type RootState, store } from '~/core/store';
import { useTranslation } from '~/i18n';
import { selectOrders, selectWosaOrders, toOrderItem } from '~/models/orders/list/orderList';
import { selectUserName } from '~/models/people/users';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute } from '~/schema';
import type { Booking } from '../models/writeTimes';
import { TimeForm } from './TimeForm';

const { Picker, TextInput } = FormInputs;

/** The form for the user's own times, which belong to one of their orders or to none. */
export function OwnTimeScreen() {
  // A new time has no id. The empty string then finds no entry in `dateRangeData`, so `time` is
  // undefined.
  const { timeId = '', date } = useRouteParams(ERoute.TIME_CONFIRMATION_EDIT_FORM);
  const { t } = useTranslation('screens:TimeCapture');
  const time = useSelector(({ times }: RootState) => times.dateRangeData[timeId]);
  const orders = useSelector(selectOrders);
  // Undefined for a new time, so the user has to choose. The stored time sets this and `orderId`
  // at the first render only.
  const [timeType, setTimeType] = useState(time && (time.OrderId ? 'WORKORDER' : 'OTHERS'));
  const [orderId, setOrderId] = useState(time?.OrderId ?? '');
  // The order of an earlier time may be finished, or gone from the device.
  const order = useSelector(({ orders }: RootState) => orders.byId[orderId]) ?? { OrderId: orderId };
  // The list has a split order once for each of its parts.
  const items = new Map([...orders, ...(orderId ? [toOrderItem(order)] : [])].map(item => [item.key, item]));
  const assignmentId = useSelector((state: RootState) => selectOwnPart(state, orderId));
  const isOther = timeType === 'OTHERS';
  const reporter = useSelector((state: RootState) =>
    time && isOther ? selectUserName(state, time.UserId) : '',
  );
  const { timeConfirmations, times } = store.dispatch;

  // The store knows the open time while this screen shows it. The clean-up also runs before
  // another `timeId` is set, so the old id doesn't linger.
  useEffect(() => {
    times.setSelectedId(timeId);
    return () => times.setSelectedId('');
  }, [timeId, times]);

  // `assignmentId` comes after the spread and so wins over one in the booking.
  const addToOrder = (booking: Booking) =>
    timeConfirmations.addTimeConfirmation({ ...booking, assignmentId });
  // The key makes React build a new form when the time, its kind or the order changes, so that it
  // starts from the new `start`. For a new time, choosing order A turns the key from `~WORKORDER~`
  // into `~WORKORDER~A`. Only a new time on an order goes through `addToOrder`. Earlier times, and
  // those without an order, go through `updateTime`.
  return (
    <TimeForm
      key={[timeId, timeType, orderId].join('~')}
      start={{ time, orderId, assignmentId, isOther, isTool: Boolean(time?.ToolId), date }}
      isOwn
      isReady={isOther || Boolean(orderId)}
      write={time || isOther ? times.updateTime : addToOrder}
      remove={times.deleteTime}
    >
      <Picker
        label={t('type')}
        required
        values={[
          { key: 'OTHERS', value: 'OTHERS', title: t('others') },
          { key: 'WORKORDER', value: 'WORKORDER', title: t('workOrder') },
        ]}
        value={timeType}
        disabled={Boolean(time)}
        onChange={type => {
          // The order is cleared with each change of the kind, or a time of the kind `OTHERS`
          // would still carry the order chosen before.
          setOrderId('');
          setTimeType(String(type));
        }}
      />
      {timeType === 'WORKORDER' && (
        <Picker
          label={t('workOrder')}
          required
          values={[...items.values()]}
          value={orderId}
          disabled={Boolean(time)}
          onChange={id => setOrderId(String(id))}
        />
      )}
      {!!reporter && <TextInput label={t('reporter')} value={reporter} disabled />}
    </TimeForm>
  );
}

/** The assignment of an order on which the user books time: of a split order the user's own part. */
function selectOwnPart(state: RootState, orderId: string): string {
  // A split order gives several parts with the same `OrderId`.
  const parts = selectWosaOrders(state, false, true).filter(({ OrderId }) => OrderId === orderId);
  // The user may be the main person of a part or one of the additional ones. Both are compared
  // with the user's email.
  const own = parts.find(({ UserId, AdditionalUserIds = [] }) =>
    [UserId, ...AdditionalUserIds].includes(state.app.user.Email),
  );
  // If no part is the user's own, the first one is taken. Without any part the result is an empty
  // string.
  return (own ?? parts[0])?.WorkOrderSchedulingAssignmentId ?? '';
}
