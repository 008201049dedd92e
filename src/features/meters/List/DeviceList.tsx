import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { AssetListEmptyState, AssetRows } from '~/components/assets/AssetRows';
import { FilterBar } from '~/components/FilterBar';
import { theme } from '~/components/theme';
import type { RootState } from '~/core/store';
import { useTranslation } from '~/i18n';
import { useFilters } from '~/kit';
import type { AssetRow } from '~/models/assets/assetRows';
import { selectAsset } from '~/models/assets/assets';
import { selectOrder } from '~/models/orders/orders';
import { selectSettings } from '~/models/settings/workOrderSettings';
import { useNavigation } from '~/routing/useNavigation';
import { EMobileWorkOrderUtilitiesManagementProcessTypes, ERoute } from '~/schema';
import { DeviceRow } from './DeviceRow';
import { useDevices } from './useDevices';

interface DeviceListProps {
  taken: string[];
  /** The ids of the devices that are chosen. With these, a press chooses a device or takes it out. */
  chosen?: string[];
  /** The id of the device that is open beside the list. */
  openId?: string;
  onPress: (row: AssetRow) => void;
}

/** All devices that can be installed in the open order. */
export function DeviceList({ taken, chosen, openId, onPress }: DeviceListProps) {
  const { t } = useTranslation();
  const { navigate } = useNavigation();
  const [search, setSearch] = useState('');
  const [sort, setSort] = useState('');
  const [orderBy, setOrderBy] = useState<'asc' | 'desc'>('asc');
  const { control } = useFilters({
    search,
    sort,
    orderBy,
    onSearch: setSearch,
    onSort: setSort,
    onOrderBy: setOrderBy,
  });
  const divisionId = useSelector(selectDivision);
  const { data, isFetching, nextPage } = useDevices(
    { search, sort, orderBy, divisionId, taken },
    { usePagination: true, pageSize: 50 },
  );
  return (
    <View style={styles.screen}>
      <FilterBar
        control={control}
        placeholder={t('commons:search')}
        prefix={t('commons:sortBy')}
        data={[
          { label: t('screens:MeterDetails.serialNumber'), value: 'Asset.SerialNumber' },
          { label: t('commons:name'), value: 'AssetTexts.Title' },
        ]}
        onScanPress={() => navigate(ERoute.CAMERA, { mode: 'barcode', onDataReceived: setSearch })}
      />
      <AssetRows
        data={data}
        extraData={chosen ?? openId}
        keyExtractor={({ Asset }) => Asset.AssetId ?? ''}
        renderItem={({ item }) => (
          <DeviceRow
            row={item}
            action={chosen && (chosen.includes(item.Asset.AssetId ?? '') ? 'remove' : 'add')}
            focused={item.Asset.AssetId === openId}
            onPress={() => onPress(item)}
          />
        )}
        isFetching={isFetching}
        nextPage={nextPage}
        empty={<AssetListEmptyState />}
      />
    </View>
  );
}

/**
 * The division of the devices to install: that of the device that goes, or gas where none does. All divisions if the old
 * device doesn't tell its own.
 */
function selectDivision(state: RootState): string {
  const { INSTALLATION } = EMobileWorkOrderUtilitiesManagementProcessTypes;
  const type = selectSettings(state, 'UtilitiesManagement.UtilitiesManagementProcessType');
  const { AssetId } = selectOrder(state);
  if (!type || type === INSTALLATION || !AssetId) return 'G';
  return selectAsset(state, AssetId)?.Metering?.Division?.DivisionId ?? '';
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: theme.colors.white },
});
