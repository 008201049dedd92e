import { ScrollView, StyleSheet } from 'react-native';
import { useSelector } from 'react-redux';
import type { RootState } from '~/core/store';
import { selectOrder } from '~/models/orders/orders';
import { selectContact } from '~/models/people/contacts';
import { ContactCard } from './ContactCard';

/** The partners of the order's contact person. */
export function ContactsScreen() {
  const contact = useSelector((state: RootState) =>
    selectContact(state, selectOrder(state).BusinessPartnerContactId),
  );
  return (
    <ScrollView contentContainerStyle={styles.list}>
      {contact?.BusinessPartners?.map(({ BusinessPartnerId = '' }) => (
        <ContactCard key={BusinessPartnerId} contactId={BusinessPartnerId} />
      ))}
    </ScrollView>
  );
}

const styles = StyleSheet.create({ list: { gap: 8, padding: 8 } });
