/*
 * Connects the ticket feature to the rest of the app: it maps routes to screens, adds the card to
 * the order's details and offers a new ticket among the things to add. Both `register` calls run
 * when this module is first imported, so without that import neither the card nor the entry
 * exists. Their conditions take the state as an argument and can be asked again whenever it
 * changes.
 */
import { canPerformAction } from '~/core/permissions';
import { store } from '~/core/store';
import { selectOrder } from '~/models/orders/orders';
import { isOn } from '~/models/settings/workOrderSettings';
import { selectTicketSettingsByOrderId } from '~/models/tickets/ticketSettings';
import { EPERMISSION_LEVEL, EPERMISSIONS_MOBILE, ERoute, type FILTER_TYPES } from '~/schema';
import { additions, detailsCards } from '../orders/rules/places';
import { TicketCommentsScreen } from './Comments/TicketCommentsScreen';
import { TicketItemEditScreen } from './Form/Items/TicketItemEditScreen';
import { TicketSubItemListScreen } from './Form/Items/TicketSubItemListScreen';
import { TicketFormScreen } from './Form/TicketFormScreen';
import { TicketListScreen } from './List/TicketListScreen';
import { TicketsCard } from './TicketsCard';

declare module '~/routing/RouteParams' {
  // TypeScript merges these entries into the interface of that module. They exist for type checks
  // only and do nothing at run time.
  interface RouteParams {
    /** With an `objectId` the list holds only the requests from which this order was created. */
    TICKET_LIST: { type?: FILTER_TYPES; objectId?: string };
    TICKET_LIST_DETAILS: { type?: FILTER_TYPES; objectId?: string };
  }
}

/** The screens of this feature, by their routes. */
export const ticketScreens = {
  TICKET: TicketFormScreen,
  TICKET_COMMENT_LIST: TicketCommentsScreen,
  TICKET_ACTION_LIST: TicketSubItemListScreen,
  TICKET_ITEM_EDIT: TicketItemEditScreen,
  TICKET_ITEM_LIST: TicketSubItemListScreen,
  TICKET_TASK_LIST: TicketSubItemListScreen,
  TICKET_LIST: TicketListScreen,
  TICKET_LIST_DETAILS: TicketListScreen,
};

// This setting decides whether the card is used at all. A card that is used can still draw
// nothing, when the order has no tickets.
detailsCards.register({
  TicketsCard: { isShown: state => isOn(state, 'Ticket.IsVisible'), Card: TicketsCard },
});

additions.register({
  AddTicket: {
    icon: 'bell',
    label: 'cards:services.create',
    // All three must hold: the permission to write, the setting, and at least one ticket setting
    // for follow-ons of the selected order. The last one matters because `open` starts a ticket
    // with the creation type `IsFollowOn`.
    isOffered: state =>
      canPerformAction(EPERMISSIONS_MOBILE.CREATE_TICKET, EPERMISSION_LEVEL.WRITE) &&
      isOn(state, 'TicketCreation.IsVisible') &&
      selectTicketSettingsByOrderId(state, state.orders.selectedId, 'IsFollowOn').length > 0,
    open: ({ jumpOnStack }) => {
      // The order is read from the store at the moment of the press, as hooks can't be used in
      // this callback.
      const { AssetId: assetId, AssetLocationId: locationId } = selectOrder(store.getState());
      jumpOnStack(ERoute.TICKET, { fullscreen: true, creationType: 'IsFollowOn', assetId, locationId });
    },
  },
});
