/*
 * Lists the partners of the order, one row for each entry, and loads what the rows need in two
 * steps. The screen first requests the partners and roles for the order's entries; once a row's
 * partner is there and has a default address, the row requests that address itself. A press hands
 * the row's records on to the details screen.
 */
import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import { Text } from '~/components';
import { FramedList, FramedRow } from '~/components/FramedList';
import { Spinner } from '~/components/Spinner';
import { getAddress } from '~/core/helpers/maps';
import { type RootState, store } from '~/core/store';
import { selectOrder } from '~/models/orders/orders';
import { selectAddress } from '~/models/people/address';
import { selectBusinessPartnerWithRole } from '~/models/people/businessPartner';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute } from '~/schema';
import { describePartner, type PartnerWithRole } from './partnerTexts';

/** The partners of the open order. The same partner can have several roles. */
export function PartnerListScreen() {
  const entries = useSelector((state: RootState) => selectOrder(state).BusinessPartners);
  const partners = useSelector((state: RootState) => selectBusinessPartnerWithRole(state, entries));
  const isLoading = useSelector(
    ({ loading }: RootState) => loading.effects.businessPartner.getBusinessPartnersWithRoles,
  );
  // An order without the BusinessPartners field starts no request. New entries in the store start
  // another.
  useEffect(() => {
    if (entries) store.dispatch.businessPartner.getBusinessPartnersWithRoles({ businessPartners: entries });
  }, [entries]);
  // Above the list it would push the partners down that are already there.
  if (isLoading && !partners.some(({ BusinessPartner }) => BusinessPartner)) return <Spinner />;
  // The index serves as key because a partner with two roles appears twice, so the partner's id
  // would not be unique.
  return (
    <FramedList
      data={partners}
      keyExtractor={(_, index) => String(index)}
      renderItem={({ item }) => <PartnerRow partnerData={item} />}
    />
  );
}

/**
 * A component of its own, so that each row can use hooks for its own address.
 */
function PartnerRow({ partnerData }: { partnerData: PartnerWithRole }) {
  const { navigate } = useNavigation();
  const { name, role, addressId } = describePartner(partnerData);
  const address = useSelector((state: RootState) => selectAddress(state, addressId));
  // The id is undefined until the partner is loaded, so the effect does nothing at first and runs
  // again when the id appears.
  useEffect(() => {
    if (addressId) store.dispatch.address.getAddress([addressId]);
  }, [addressId]);
  return (
    <FramedRow
      title={name}
      subtitle={getAddress(address)}
      right={
        !!role && (
          <Text type="caption" color="black60">
            {role}
          </Text>
        )
      }
      onPress={() => navigate(ERoute.PARTNER_DETAILS, { partnerData })}
    />
  );
}
