/*
 * Shows one ContactCard for each partner id that selectContactPartners finds for the contact
 * person of the current order.
 */
import { ScrollView, StyleSheet } from 'react-native';
import { useSelector } from 'react-redux';
import type { RootState } from '~/core/store';
import { selectOrder } from '~/models/orders/orders';
import { ContactCard } from './ContactCard';
import { selectContactPartners } from './contactPartners';

/** The partners of the order's contact person. */
export function ContactsScreen() {
  const partners = useSelector((state: RootState) =>
    selectContactPartners(state, selectOrder(state).BusinessPartnerContactId ?? ''),
  );
  // The cards get neither onPress nor related, so a press does nothing here and only their mail
  // and phone links react.
  return (
    <ScrollView contentContainerStyle={styles.list}>
      {partners.map(id => (
        <ContactCard key={id} contactId={id} />
      ))}
    </ScrollView>
  );
}

const styles = StyleSheet.create({ list: { gap: 8, padding: 8 } });
