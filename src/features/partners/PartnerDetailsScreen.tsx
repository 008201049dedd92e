import { ScrollView, StyleSheet } from 'react-native';
import { useSelector } from 'react-redux';
import { Card } from '~/components';
import { FieldRow } from '~/components/FieldRow';
import { getTranslationByDescription } from '~/core/labels';
import type { RootState } from '~/core/store';
import { useTranslation } from '~/i18n';
import { selectAddress } from '~/models/people/address';
import { getBusinessesPartnerName } from '~/models/people/partners';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute } from '~/schema';
import { getMainAddressId } from './mainAddress';

/** How to reach a partner of the order. */
export function PartnerDetailsScreen() {
  const { t } = useTranslation('screens:PartnerDetails');
  const { partnerData } = useRouteParams(ERoute.PARTNER_DETAILS);
  const { BusinessPartner, BusinessPartnerRole } = partnerData;
  const address = useSelector((state: RootState) => selectAddress(state, getMainAddressId(BusinessPartner)));
  const { Street, HouseNumber, City, Country, PostalCode, Email, PhoneNumber } = address;
  const role = getTranslationByDescription(BusinessPartnerRole?.Descriptions);
  return (
    <ScrollView contentContainerStyle={styles.cards}>
      <Card dir="column" title={t('details')}>
        <FieldRow
          field={`${t('name')}:`}
          value={BusinessPartner ? getBusinessesPartnerName(BusinessPartner) : ''}
        />
        {!!role && <FieldRow field={`${t('role')}:`} value={role} />}
        {!!Email && <FieldRow field={`${t('email')}:`} value={Email} />}
        {!!PhoneNumber && <FieldRow field={`${t('phone')}:`} value={PhoneNumber} />}
      </Card>
      {!!(Street || HouseNumber || City || Country || PostalCode) && (
        <Card dir="column" title={t('address')}>
          <FieldRow field={`${t('street')}:`} value={[Street, HouseNumber].filter(Boolean).join(' ')} />
          <FieldRow field={`${t('city')}:`} value={City} />
          <FieldRow field={`${t('postalCode')}:`} value={PostalCode} />
          <FieldRow field={`${t('country')}:`} value={Country} />
        </Card>
      )}
    </ScrollView>
  );
}

const styles = StyleSheet.create({ cards: { gap: 10, padding: 10 } });
