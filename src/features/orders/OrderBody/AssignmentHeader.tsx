/*
 * Puts the card with the order's fields above its address, which depends on a setting.
 */
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { AddressCard } from '~/components/cards/AddressCard';
import type { RootState } from '~/core/store';
import { selectOrder } from '~/models/orders/orders';
import { isOn } from '~/models/settings/workOrderSettings';
import { OrderFieldsCard } from './OrderFieldsCard';

/** The fields and the address of the order. */
export function AssignmentHeader() {
  // A hidden address becomes an empty id. The address card is mounted in both cases and has to
  // cope with that.
  const addressId = useSelector((state: RootState) =>
    isOn(state, 'WorkOrderDetails.Fields.ADDRESS.IsVisible') ? selectOrder(state).AddressId : '',
  );
  return (
    <View>
      <OrderFieldsCard />
      <AddressCard addressId={addressId} showIcon />
    </View>
  );
}
