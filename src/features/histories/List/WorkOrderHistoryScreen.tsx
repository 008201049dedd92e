/*
 * Lists the past orders of one asset through HistoryList, with toOrderHistory to read the answers
 * and HistoryOrderCard to draw them. A press only navigates with the id of the order;
 * OrderHistoryScreen then reads the details itself.
 */
import { useTranslation } from '~/i18n';
import { useNavigation } from '~/routing/useNavigation';
import { useOpenParams, useRouteParams } from '~/routing/useRouteParams';
import { ERoute, IntegrationName } from '~/schema';
import { toOrderHistory } from '../answers';
import { HistoryOrderCard } from '../HistoryOrderCard';
import { HistoryList } from './HistoryList';

/** The finished orders of an asset, also those of others. */
export function WorkOrderHistoryScreen() {
  const { t } = useTranslation();
  const { navigate } = useNavigation();
  const { objectId } = useRouteParams(ERoute.WORK_ORDER_HISTORY);
  // The id in the params of the open HISTORY route, by which the card of that order is marked.
  // Without such params it is undefined, and no entry with an id is marked.
  const openId = useOpenParams(ERoute.HISTORY)?.id;
  // Each entry is known by `orderId` at the top of the answer, not by the `OrderId` within
  // `workOrder`.
  return (
    <HistoryList
      integration={IntegrationName.READ_ORDER_HISTORIES_BASIC}
      assetFields={['AssetId.key', 'AssetLocationId.key']}
      assetId={objectId}
      searchFields={['Title', 'OrderId']}
      sort="OrderId"
      toEntries={toOrderHistory}
      getId={({ orderId }) => orderId}
      sorts={[
        { label: t('commons:title'), value: 'Title' },
        { label: t('commons:priority'), value: 'PriorityId' },
        { label: t('commons:type'), value: 'OrderTypeId' },
        { label: t('commons:status'), value: 'OrderStatus' },
        { label: t('screens:Ticket.organization'), value: 'OrganizationId' },
        { label: t('commons:address'), value: 'AddressId' },
      ]}
      renderEntry={entry => (
        <HistoryOrderCard
          {...entry}
          focused={entry.orderId === openId}
          onPress={() => navigate(ERoute.HISTORY, { move: ERoute.WORK_ORDER_HISTORY, id: entry.orderId })}
        />
      )}
    />
  );
}
