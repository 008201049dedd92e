/*
 * Connects the partner screens and cards with the rest of the app. Importing it is enough to
 * register the two cards, as that call runs at module level.
 */
import { selectOrder } from '~/models/orders/orders';
import { isOn } from '~/models/settings/workOrderSettings';
import { detailsCards } from '../orders/rules/places';
import { ContactsScreen } from './ContactsScreen';
import { OrderContactCard, PartnersCard } from './OrderPartnerCards';
import { PartnerDetailsScreen } from './PartnerDetailsScreen';
import { PartnerListScreen } from './PartnerListScreen';
import type { PartnerWithRole } from './partnerTexts';

/**
 * Merges into the shared interface and exists only for the type checker.
 */
declare module '~/routing/RouteParams' {
  interface RouteParams {
    PARTNER_DETAILS: { partnerData: PartnerWithRole };
  }
}

/** The screens of this feature, by their routes. */
export const partnerScreens = {
  CONTACTS: ContactsScreen,
  PARTNER_DETAILS: PartnerDetailsScreen,
  PARTNER_LIST: PartnerListScreen,
};

// Each isShown decides from the state alone. The contact card needs both the setting and a contact
// person, the partners card at least one entry.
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
