/*
 * Shows the name, role, mail address, phone number and address of the partner that comes with the
 * route. The partner is taken from the route parameters and only the address from the store, under
 * the id that describePartner finds.
 */
import { ScrollView, StyleSheet } from 'react-native';
import { useSelector } from 'react-redux';
import { Card, Text } from '~/components';
import { AddressRowsCard } from '~/components/cards/AddressRowsCard';
import { FieldRow } from '~/components/FieldRow';
import type { RootState } from '~/core/store';
import { useTranslation } from '~/i18n';
import { selectAddress } from '~/models/people/address';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute } from '~/schema';
import { describePartner } from './partnerTexts';

/** How and where to reach a partner. */
export function PartnerDetailsScreen() {
  const { t } = useTranslation('screens:PartnerDetails');
  const { partnerData } = useRouteParams(ERoute.PARTNER_DETAILS);
  const { name, role, addressId } = describePartner(partnerData);
  // This component dispatches no request for the address. PartnerRow has asked for the same id
  // before its press leads here, and the rows appear once the store has the record.
  const address = useSelector((state: RootState) => selectAddress(state, addressId));
  const { Email, PhoneNumber } = address;
  // The name row is shown even when empty, the others only with a value. The double negation turns
  // an empty string into false, since a bare string outside Text is an error in React Native.
  return (
    <ScrollView contentContainerStyle={styles.content}>
      <Card dir="column">
        <Text type="h6" color="black87" numberOfLines={2} role="heading">
          {t('details')}
        </Text>
        <FieldRow field={`${t('name')}:`} value={name} />
        {!!role && <FieldRow field={`${t('role')}:`} value={role} />}
        {!!Email && <FieldRow field={`${t('email')}:`} value={Email} />}
        {!!PhoneNumber && <FieldRow field={`${t('phone')}:`} value={PhoneNumber} />}
      </Card>
      <AddressRowsCard screen="PartnerDetails" {...address} />
    </ScrollView>
  );
}

const styles = StyleSheet.create({ content: { gap: 10, padding: 10 } });
