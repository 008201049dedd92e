/*
 * Connects the histories to the rest of the app: it types the parameters of their routes, names
 * the screen of each route and adds two cards to those of an asset.
 */
import { selectAssetById } from '~/models/assets/assets';
import { getIsVisible } from '~/models/assets/mobileAssetConfiguration';
import { AssetDetailsFields } from '~/schema';
import { assetCards } from '../assets/rules/places';
import { OrderHistoryCard, TicketHistoryCard } from './HistoryCards';
import { TicketHistoryScreen } from './List/TicketHistoryScreen';
import { WorkOrderHistoryScreen } from './List/WorkOrderHistoryScreen';
import { OrderHistoryScreen } from './PastOrder/OrderHistoryScreen';

/**
 * Merged into the shared interface, so the route parameters are typed without the routing having
 * to know this feature. The keys must match those of historyScreens.
 */
declare module '~/routing/RouteParams' {
  interface RouteParams {
    /** The id of a past order. */
    HISTORY: { id: string };
    TICKET_HISTORY: { objectId: string; objectType: 'Asset' };
    WORK_ORDER_HISTORY: { objectId: string; objectType: 'Asset' };
  }
}

/** The screens of this feature, by their routes. */
export const historyScreens = {
  HISTORY: OrderHistoryScreen,
  TICKET_HISTORY: TicketHistoryScreen,
  WORK_ORDER_HISTORY: WorkOrderHistoryScreen,
};

// Runs when this module is first imported; until then the asset has neither card.
assetCards.register({
  OrderHistory: {
    // Each card has its own field in the configuration, so one history can be hidden without the
    // other.
    isShown: (state, { assetId }) =>
      getIsVisible(state, selectAssetById(state, assetId), AssetDetailsFields.WorkOrder_History),
    Card: OrderHistoryCard,
  },
  TicketHistory: {
    isShown: (state, { assetId }) =>
      getIsVisible(state, selectAssetById(state, assetId), AssetDetailsFields.Ticket_History),
    Card: TicketHistoryCard,
  },
});
