import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Text } from '~/components';
import { FramedList, FramedRow } from '~/components/FramedList';
import { Spinner } from '~/components/Spinner';
import { getAddress } from '~/core/helpers/maps';
import { getTranslationByDescription } from '~/core/labels';
import { type RootState, store } from '~/core/store';
import { selectOrder } from '~/models/orders/orders';
import { selectAddress } from '~/models/people/address';
import { selectBusinessPartnerWithRole } from '~/models/people/businessPartner';
import { getBusinessesPartnerName } from '~/models/people/partners';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute } from '~/schema';
import { getMainAddressId } from './mainAddress';

export type PartnerWithRole = ReturnType<typeof selectBusinessPartnerWithRole>[number];

/** Everybody who has to do with the order, each with a role. */
export function PartnerListScreen() {
  const { navigate } = useNavigation();
  const entries = useSelector((state: RootState) => selectOrder(state).BusinessPartners);
  const partners = useSelector((state: RootState) => selectBusinessPartnerWithRole(state, entries));
  const isLoading = useSelector(
    ({ loading }: RootState) => loading.effects.businessPartner.getBusinessPartnersWithRoles,
  );
  useEffect(() => {
    if (entries?.length)
      store.dispatch.businessPartner.getBusinessPartnersWithRoles({ businessPartners: entries });
  }, [entries]);
  return (
    <View style={styles.screen}>
      {isLoading && <Spinner />}
      <FramedList
        data={partners}
        // The same partner can have two roles.
        keyExtractor={(_, place) => String(place)}
        renderItem={({ item }) => (
          <PartnerRow
            partnerData={item}
            onPress={() => navigate(ERoute.PARTNER_DETAILS, { partnerData: item })}
          />
        )}
      />
    </View>
  );
}

function PartnerRow({ partnerData, onPress }: { partnerData: PartnerWithRole; onPress: () => void }) {
  const { BusinessPartner, BusinessPartnerRole } = partnerData;
  const addressId = getMainAddressId(BusinessPartner);
  const address = useSelector((state: RootState) => selectAddress(state, addressId));
  useEffect(() => {
    if (addressId) store.dispatch.address.getAddress([addressId]);
  }, [addressId]);
  return (
    <FramedRow
      title={BusinessPartner ? getBusinessesPartnerName(BusinessPartner) : ''}
      subtitle={addressId ? getAddress(address) : ''}
      right={
        <Text type="caption" color="black60">
          {getTranslationByDescription(BusinessPartnerRole?.Descriptions)}
        </Text>
      }
      onPress={onPress}
    />
  );
}

const styles = StyleSheet.create({ screen: { flex: 1 } });
