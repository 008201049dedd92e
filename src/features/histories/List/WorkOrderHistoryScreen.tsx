import { useTranslation } from '~/i18n';
import { useFilters } from '~/kit';
import { useNavigation } from '~/routing/useNavigation';
import { useOpenParams, useRouteParams } from '~/routing/useRouteParams';
import { ERoute, IntegrationName } from '~/schema';
import { type OrderHistoryEntry, toOrderHistory } from '../answers';
import { HistoryOrderCard } from '../HistoryOrderCard';
import { HistoryList } from './HistoryList';
import { useHistory } from './useHistory';

const getId = ({ orderId }: OrderHistoryEntry) => orderId;

/** The finished orders of an asset, also those of others. */
export function WorkOrderHistoryScreen() {
  const { t } = useTranslation();
  const { navigate } = useNavigation();
  const { objectId } = useRouteParams(ERoute.WORK_ORDER_HISTORY);
  const { control, search, sort, orderBy } = useFilters();
  const openId = useOpenParams(ERoute.HISTORY)?.id;
  const history = useHistory<OrderHistoryEntry>({
    integration: IntegrationName.READ_ORDER_HISTORIES_BASIC,
    assetFields: ['AssetId.key', 'AssetLocationId.key'],
    assetId: objectId,
    searchFields: ['Title', 'OrderId'],
    search,
    sort: sort || 'OrderId',
    orderBy,
    toEntries: toOrderHistory,
    getId,
  });
  return (
    <HistoryList
      history={history}
      control={control}
      sorts={[
        { label: t('commons:title'), value: 'Title' },
        { label: t('commons:priority'), value: 'PriorityId' },
        { label: t('commons:type'), value: 'OrderTypeId' },
        { label: t('commons:status'), value: 'OrderStatus' },
        { label: t('screens:Ticket.organization'), value: 'OrganizationId' },
        { label: t('commons:address'), value: 'AddressId' },
      ]}
      getId={getId}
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
