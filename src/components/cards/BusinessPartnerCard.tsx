/*
 * Shows a customer in rows that are left out while their value is empty. Loading goes in two
 * steps: the partner is requested by its id, and once it is in the store, the id of its default
 * address starts the second request. Both results come back through selectors, so the card fills
 * up as they arrive.
 */
import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import { type RootState, store } from '~/core/store';
import { useTranslation } from '~/i18n';
import { selectAddress } from '~/models/people/address';
import { getBusinessesPartnerName } from '~/models/people/partners';
import { AddressType } from '~/schema';
import { Card } from '../Card';
import { CardSkeleton } from '../Skeleton';
import { styles } from './AddressCard';
import { cardHeading, Header, Item } from './MetaCard';

/** Loads and shows a customer: the name, and how and where to reach them. */
export function BusinessPartnerCard({ businessPartnerId }: { businessPartnerId: string }) {
  const { t } = useTranslation();
  const partner = useSelector(
    (state: RootState) => state.businessPartner.BusinessPartnersMap[businessPartnerId],
  );
  const isLoading = useSelector(
    ({ loading }: RootState) => loading.effects.businessPartner.getBusinessPartnersWithRoles,
  );
  // Stays undefined until the partner is there, or if it has no default address. The second effect
  // then requests nothing.
  const addressId = partner?.Addresses?.find(
    address => address.AddressType === AddressType.DEFAULT,
  )?.AddressId;
  const address = useSelector((state: RootState) => selectAddress(state, addressId));
  useEffect(() => {
    const businessPartners = [{ BusinessPartnerId: businessPartnerId }];
    store.dispatch.businessPartner.getBusinessPartnersWithRoles({ businessPartners });
  }, [businessPartnerId]);
  useEffect(() => {
    if (addressId) store.dispatch.address.getAddress([addressId]);
  }, [addressId]);
  // A partner that is already in the store stays visible while it is requested again.
  if (isLoading && !partner) return <CardSkeleton />;

  const { PhoneNumber, Email, Street, HouseNumber, PostalCode, City, Country } = address;
  // The phone and email come from the address, not from the partner. Street "Elm Road" with number
  // "5" gives "Elm Road 5", and without a number "Elm Road". Without a street the row is dropped,
  // even if a number is known.
  const values = [
    { title: t('commons:name'), value: partner && getBusinessesPartnerName(partner) },
    { title: t('screens:PartnerDetails.phone'), value: PhoneNumber },
    { title: t('screens:PartnerDetails.email'), value: Email },
    {
      title: t('screens:OrderDetails.address.street'),
      value: Street && [Street, HouseNumber].filter(Boolean).join(' '),
    },
    { title: t('screens:OrderDetails.address.postalCode'), value: PostalCode },
    { title: t('screens:OrderDetails.address.city'), value: City },
    { title: t('screens:OrderDetails.address.country'), value: Country },
  ];
  return (
    <Card dir="column" style={styles.container}>
      <Header {...cardHeading} title={t('screens:Assets.Asset.Customer')} />
      {values.map(
        ({ title, value }, place) => !!value && <Item key={place.toString()} title={title} value={value} />,
      )}
    </Card>
  );
}
