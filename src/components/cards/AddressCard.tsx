/*
 * Shows the address behind an id as a card with a row for each part that is known. The id goes two
 * ways: the selector reads the address from the store at each render, and an effect asks the store
 * to fetch it. When the fetched address reaches the store, the selector brings it in and the card
 * appears.
 */
import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import { type RootState, store } from '~/core/store';
import { useTranslation } from '~/i18n';
import { createStylesheet } from '~/kit';
import { selectAddress } from '~/models/people/address';
import { Card } from '../Card';
import { cardHeading, Header, Item } from './MetaCard';

interface AddressCardProps {
  addressId?: string;
  showIcon?: boolean;
}

/** Loads and shows an address. */
export function AddressCard({ addressId, showIcon = false }: AddressCardProps) {
  const { t } = useTranslation('screens');
  const address = useSelector((state: RootState) => selectAddress(state, addressId));
  // Runs on mount and again when the id changes. Without an id nothing is requested.
  useEffect(() => {
    if (addressId) store.dispatch.address.getAddress([addressId]);
  }, [addressId]);
  // The selector must give an object even without an id, since Object.keys throws on undefined. An
  // empty one draws no card.
  if (!Object.keys(address).length) return null;

  const { Street, HouseNumber, City, PostalCode, Country } = address;
  return (
    <Card dir="column" style={styles.container}>
      <Header {...cardHeading} title={t('Assets.address')} icon={showIcon ? 'map-marker' : undefined} />
      {!!Street && (
        <Item
          title={t('OrderDetails.address.street')}
          value={HouseNumber ? `${Street} ${HouseNumber}` : Street}
        />
      )}
      {!!City && <Item title={t('OrderDetails.address.city')} value={City} />}
      {!!PostalCode && <Item title={t('OrderDetails.address.postalCode')} value={PostalCode} />}
      {!!Country && <Item title={t('OrderDetails.address.country')} value={Country} />}
    </Card>
  );
}

/** Also used by other cards, so that they line up with this one. */
export const styles = createStylesheet(({ spacing }) => ({
  container: { marginTop: spacing.m },
}));
