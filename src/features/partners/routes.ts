import { selectOrder } from '~/models/orders/orders';
import { isOn } from '~/models/settings/workOrderSettings';
import { detailsCards } from '../orders/rules/places';
import { ContactsScreen } from './ContactsScreen';
import { OrderContactCard, PartnersCard } from './OrderPartnerCards';

/** The screens of this feature, by their routes. */
export const partnerScreens = { CONTACTS: ContactsScreen };

detailsCards.register({
  ContactCard: {
    isShown: state =>
      isOn(state, 'Contact.IsVisible') && Boolean(selectOrder(state).BusinessPartnerContactId),
    Card: OrderContactCard,
  },
  PartnersCard: {
    isShown: state => Boolean(selectOrder(state).BusinessPartners?.length),
    Card: PartnersCard,
  },
});
