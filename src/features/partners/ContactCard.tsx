import { useEffect } from 'react';
import { StyleSheet } from 'react-native';
import { useSelector } from 'react-redux';
import { Card, Text } from '~/components';
import { type RootState, store } from '~/core/store';
import { useTranslation } from '~/i18n';
import { selectAddress, selectContactAddress } from '~/models/people/address';
import { selectContact } from '~/models/people/contacts';
import { getContactName } from './contactPartners';

interface ContactCardProps {
  contactId: string;
  /** The number of partners that a press on the card shows. */
  related?: number;
  focused?: boolean;
  /** Without this the card can't be pressed, but its links can. */
  onPress?: () => void;
}

/** Somebody to ask about the order: the name, and links to write or call. Without a name there is no card. */
export function ContactCard({ contactId, related = 0, ...card }: ContactCardProps) {
  const { t } = useTranslation();
  const contact = useSelector((state: RootState) => selectContact(state, contactId));
  const addressId = useSelector((state: RootState) => selectContactAddress(state, contactId));
  const { Email, PhoneNumber } = useSelector((state: RootState) => selectAddress(state, addressId));
  useEffect(() => {
    if (addressId) store.dispatch.address.getAddress([addressId]);
  }, [addressId]);

  const name = getContactName(contact);
  if (!name) return null;
  return (
    <Card {...card} title={t('cards:contacts.title')} icon="account" dir="column">
      <Text type="body2" style={styles.line}>
        {name}
      </Text>
      {!!Email && (
        <Text type="body2" link={`mailto:${Email}`} style={styles.line}>
          {Email}
        </Text>
      )}
      {!!PhoneNumber && (
        <Text type="body2" link={`tel:${PhoneNumber.replace(/\s/g, '')}`} style={styles.line}>
          {PhoneNumber}
        </Text>
      )}
      {related > 0 && (
        <Text type="body2" color="grey500" style={styles.line}>
          {t('commons:showMoreWithNumber', { value: related })}
        </Text>
      )}
    </Card>
  );
}

const styles = StyleSheet.create({ line: { alignSelf: 'flex-start', maxWidth: '100%', paddingVertical: 6 } });
