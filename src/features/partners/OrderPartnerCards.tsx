/*
 * Provides two cards that summarise the people of an order and lead to their lists. Both read the
 * order from the store, jump to their route on a press and are focused while that route is the
 * current one.
 */
import { useSelector } from 'react-redux';
import { Card } from '~/components';
import type { RootState } from '~/core/store';
import { useTranslation } from '~/i18n';
import { selectOrder } from '~/models/orders/orders';
import { useCurrentRoute } from '~/routing/useCurrentRoute';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute } from '~/schema';
import { ContactCard } from './ContactCard';
import { selectContactPartners } from './contactPartners';

/** The order's contact person. A press shows the partners of that person, if there are any. */
export function OrderContactCard() {
  const { jumpOnStack } = useNavigation();
  const isOpen = useCurrentRoute(ERoute.CONTACTS);
  const contactId = useSelector((state: RootState) => selectOrder(state).BusinessPartnerContactId ?? '');
  // Counts only the partners that ContactsScreen would list. With 0 the card gets no onPress, so
  // it can't lead to an empty screen.
  const related = useSelector((state: RootState) => selectContactPartners(state, contactId)).length;
  return (
    <ContactCard
      contactId={contactId}
      related={related}
      focused={isOpen}
      onPress={related ? () => jumpOnStack(ERoute.CONTACTS) : undefined}
    />
  );
}

/** The number of partners of the order. A press lists them. */
export function PartnersCard() {
  const { t } = useTranslation('cards');
  // This counts entries, not people: a partner with two roles counts as 2, just as
  // PartnerListScreen shows two rows.
  const total = useSelector((state: RootState) => selectOrder(state).BusinessPartners?.length ?? 0);
  const { jumpOnStack } = useNavigation();
  const isOpen = useCurrentRoute(ERoute.PARTNER_LIST);
  return (
    <Card
      type="navigation"
      title={t('partners.title')}
      subtitle={String(total)}
      icon="account-group"
      focused={isOpen}
      onPress={() => jumpOnStack(ERoute.PARTNER_LIST)}
    />
  );
}
