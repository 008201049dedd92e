import { useEffect, useState } from 'react';
import { useSelector } from 'react-redux';
import { FormInputs } from '~/components/form';
import { type RootState, store } from '~/core/store';
import { useTranslation } from '~/i18n';
import { selectOrders, selectWosaOrders, toOrderItem } from '~/models/orders/orderList';
import { setSelection } from '~/models/orders/selection';
import { selectUserName } from '~/models/people/users';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute } from '~/schema';
import { TimeForm } from './TimeForm';

const { Picker, TextInput } = FormInputs;

/** Enters the user's own times, for any of their orders or for something else, or changes one. */
export function OwnTimeScreen() {
  const { timeId = '', date } = useRouteParams(ERoute.TIME_CONFIRMATION_EDIT_FORM);
  const { t } = useTranslation('screens:TimeCapture');
  const time = useSelector(({ times }: RootState) => times.dateRangeData[timeId]);
  const orders = useSelector(selectOrders);
  const [timeType, setTimeType] = useState(time && (time.OrderId ? 'WORKORDER' : 'OTHERS'));
  const [orderId, setOrderId] = useState(time?.OrderId ?? '');
  // The order of an earlier time may be finished, or gone from the device.
  const order = useSelector(({ orders }: RootState) => orders.byId[orderId]) ?? { OrderId: orderId };
  const isListed = !orderId || orders.some(({ key }) => key === orderId);
  const isOther = timeType === 'OTHERS';
  const reporter = useSelector((state: RootState) =>
    time && isOther ? selectUserName(state, time.UserId) : '',
  );
  const { timeConfirmations, times } = store.dispatch;

  useEffect(() => {
    times.setSelectedId(timeId);
    return () => {
      times.setSelectedId('');
      setSelection();
    };
  }, [timeId, times]);

  /** The form works on the order that is open. */
  function chooseOrder(id = '') {
    const assignment = selectWosaOrders(store.getState(), false, true).find(({ OrderId }) => OrderId === id);
    setSelection(assignment?.WorkOrderSchedulingAssignmentId);
    setOrderId(id);
  }
  return (
    <TimeForm
      key={[timeId, timeType, orderId].join('~')}
      start={{ time, orderId, isOther, isTool: Boolean(time?.ToolId), date }}
      isOwn
      isReady={isOther || Boolean(orderId)}
      write={time || isOther ? times.updateTime : timeConfirmations.addTimeConfirmation}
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
          chooseOrder();
          setTimeType(String(type));
        }}
      />
      {timeType === 'WORKORDER' && (
        <Picker
          label={t('workOrder')}
          required
          values={isListed ? orders : [...orders, toOrderItem(order)]}
          value={orderId}
          disabled={Boolean(time)}
          onChange={id => chooseOrder(String(id))}
        />
      )}
      {!!reporter && <TextInput label={t('reporter')} value={reporter} disabled />}
    </TimeForm>
  );
}
