/*
 * Gives an asset two cards that lead to its past orders and its past tickets. Both hand over the
 * asset's id with the object type 'Asset', and each is focused while its own history is the
 * current route.
 */
import { Card } from '~/components';
import { useTranslation } from '~/i18n';
import { useCurrentRoute } from '~/routing/useCurrentRoute';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute } from '~/schema';
import type { AssetView } from '../assets/rules/places';

/** The cards of an asset that open its histories. */

export function OrderHistoryCard({ assetId }: AssetView) {
  const { t } = useTranslation('screens');
  const { navigate } = useNavigation();
  // The route is named for the focus and for the press. Both must agree, or the card would light
  // up for another screen.
  return (
    <Card
      type="navigation"
      title={t('Assets.orderHistory')}
      focused={useCurrentRoute(ERoute.WORK_ORDER_HISTORY)}
      onPress={() => navigate(ERoute.WORK_ORDER_HISTORY, { objectId: assetId, objectType: 'Asset' })}
    />
  );
}

export function TicketHistoryCard({ assetId }: AssetView) {
  const { t } = useTranslation('screens');
  const { navigate } = useNavigation();
  return (
    <Card
      type="navigation"
      title={t('Assets.ticketHistory')}
      focused={useCurrentRoute(ERoute.TICKET_HISTORY)}
      onPress={() => navigate(ERoute.TICKET_HISTORY, { objectId: assetId, objectType: 'Asset' })}
    />
  );
}
