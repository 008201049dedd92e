/*
 * Turns the cloud's summary of a past order into what `OrderCardView` needs. Only the priority and
 * the status are looked up in the store; the texts, the address and the tasks are put together
 * from the summary.
 */
import type { ComponentProps } from 'react';
import { StyleSheet } from 'react-native';
import { useSelector } from 'react-redux';
import { type Card, Tag } from '~/components';
import { OrderCardView } from '~/components/OrderCard/OrderCardView';
import { toTaskLabel } from '~/components/OrderCard/selectors';
import { dateTime } from '~/core/dateTime';
import type { RootState } from '~/core/store';
import { getBusinessesPartnerName } from '~/models/people/partners';
import { selectPriority } from '~/models/types/priority';
import { selectStatusType } from '~/models/types/statusTypes';
import { MobileStatuses } from '~/schema';
import type { OrderSummary } from './answers';

type Props = OrderSummary & Pick<ComponentProps<typeof Card>, 'onPress' | 'focused'>;

/** The card of a past order. It shows only what the cloud has answered, since the device doesn't have the order. */
export function HistoryOrderCard(props: Props) {
  // The defaults let the card be drawn from an incomplete answer. They replace undefined only, not
  // null.
  const { workOrder = {}, businessPartner = {}, addresses = [], taskCounters = [] } = props;
  const priority = useSelector((state: RootState) => selectPriority(state, workOrder.PriorityId));
  // A past order is shown as finished, whatever status the summary may hold.
  const status = useSelector((state: RootState) => selectStatusType(state, MobileStatuses.FINISHED));
  // The last address counts. Without any, all four parts are undefined and the address text is
  // empty.
  const { Street, HouseNumber, PostalCode, City } = addresses.at(-1) ?? {};
  const street = [Street, HouseNumber].filter(Boolean).join(' ');
  // An asset without a text is shown by its id. The comma belongs to the street: 'Elm Road', '5',
  // '100' and 'Oslo' give "Elm Road 5, 100 Oslo", and without a street only "100 Oslo" is left.
  return (
    <OrderCardView
      order={{ ...workOrder, AssetId: props.assetId, AssetLocationId: props.assetLocationId }}
      status={status}
      priority={priority}
      tasks={toTaskLabel(taskCounters.map(({ TaskCounter }) => TaskCounter).toSorted())}
      assetText={{ Title: props.assetText || props.assetId }}
      assetLocationText={{ Title: props.assetLocationText || props.assetLocationId }}
      partnerText={getBusinessesPartnerName(businessPartner)}
      addressText={[street && `${street},`, PostalCode, City].filter(Boolean).join(' ')}
      FooterComponent={
        workOrder.StartDate ? (
          <Tag
            type="contained"
            background="grey300"
            color="grey700"
            icon="calendar"
            label={dateTime(workOrder.StartDate).toDateTimeFormat()}
            style={styles.date}
          />
        ) : undefined
      }
      focused={props.focused}
      onPress={props.onPress}
    />
  );
}

const styles = StyleSheet.create({ date: { alignSelf: 'flex-start' } });
