import { useCallback, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { AssetListItem } from '~/components/assets/AssetListItem';
import { AssetListEmptyState, AssetRows, Line } from '~/components/assets/AssetRows';
import { theme } from '~/components/theme';
import { getTranslationByDescription } from '~/core/labels';
import { type RootState, store } from '~/core/store';
import { getPlatform } from '~/device/launch';
import { useTranslation } from '~/i18n';
import { Filter, History, SegmentedControl, useFilters, useHistory } from '~/kit';
import type { AssetListRow } from '~/models/assets/assetList';
import { selectExtensionFieldList } from '~/models/assets/extensionField';
import { getChosen, selectFilters } from '~/models/orders/list/filters';
import { useNavigation } from '~/routing/useNavigation';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute, FILTER_TYPES } from '~/schema';
import { AssetMap } from '../Map/AssetMap';
import { AssetListMode, useAssetList } from './useAssetList';

/** The assets of the selected order, or all assets on the device. */
export function AssetListScreen() {
  const { t } = useTranslation('screens');
  const { navigate } = useNavigation();
  const { isAssetBrowser = false, isLocked } = useRouteParams(ERoute.ASSET_LIST);
  const history = useHistory();
  const { currentPath, addPath } = history;
  const [mode, setMode] = useState<AssetListMode>(AssetListMode.List);
  const [search, setSearch] = useState('');
  const [sort, setSort] = useState('');
  const [orderBy, setOrderBy] = useState<'asc' | 'desc'>('asc');
  const { filters, count } = useSelector((state: RootState) => selectFilters(state, FILTER_TYPES.assets));
  const { control } = useFilters({
    search,
    sort,
    orderBy,
    filters: count,
    onSearch: setSearch,
    onSort: setSort,
    onOrderBy: setOrderBy,
  });
  const { rows, isFetching, nextPage } = useAssetList({
    mode,
    isAssetBrowser,
    search,
    sort,
    orderBy,
    parentId: currentPath,
    filters: getChosen(filters, 'Assets'),
  });

  useEffect(() => {
    if (isAssetBrowser) store.dispatch.assetUpdate.getAssetUpdate();
    else store.dispatch.extensionField.getExtensionField('Asset');
  }, [isAssetBrowser]);

  const openAsset = useCallback(
    ({ Asset, entry }: AssetListRow) => {
      const assetId = Asset.AssetId ?? '';
      const assetListItemId = (!isAssetBrowser && entry?.AssetListId) || '';
      navigate(ERoute.ASSETS, {
        assetId,
        assetListItemId,
        isAssetBrowser,
        isLocked,
        move: ERoute.ASSET_LIST,
      });
    },
    [navigate, isAssetBrowser, isLocked],
  );
  const openChildren = useCallback(
    ({ Asset }: AssetListRow) => {
      if (mode !== AssetListMode.Hierarchy && Asset.SuperiorAssetId) addPath(Asset.SuperiorAssetId);
      addPath(Asset.AssetId ?? '');
    },
    [mode, addPath],
  );
  async function openFilters() {
    await store.dispatch.filters.getAssetListFilters();
    navigate(ERoute.FILTERS, { type: FILTER_TYPES.assets });
  }

  const sortOptions = useSortOptions(isAssetBrowser);
  const current = rows.find(({ Asset }) => currentPath && Asset.AssetId === currentPath);
  const toItem = (row: AssetListRow) => {
    const canOpen = row !== current && (mode !== AssetListMode.Hierarchy || row.children?.length);
    return (
      <AssetListItem
        row={row}
        isAssetBrowser={isAssetBrowser}
        onPress={openAsset}
        onOpenChildren={canOpen ? openChildren : undefined}
      />
    );
  };
  return (
    <View style={styles.screen}>
      {!currentPath && (
        <View style={styles.bar}>
          <Filter
            control={control}
            data={sortOptions}
            prefix={t('AssetList.sort')}
            placeholder={t('AssetList.searchPlaceholder')}
            onFilterPress={openFilters}
            onScanPress={() => navigate(ERoute.CAMERA, { mode: 'barcode', onDataReceived: setSearch })}
          />
          {!isAssetBrowser && (
            <SegmentedControl
              items={[
                { key: 'list', title: t('AssetList.list') },
                { key: 'hierarchy', title: t('AssetList.hierarchy') },
                getPlatform() !== 'windows' && { key: 'map', title: t('AssetList.map') },
              ]}
              index={mode}
              onChange={index => setMode(index as AssetListMode)}
            />
          )}
        </View>
      )}
      <Line />
      <History control={history} homeLabel={t('commons:home')} />
      <Line />
      {current && <View style={styles.current}>{toItem(current)}</View>}
      {mode === AssetListMode.Map && !currentPath ? (
        <AssetMap rows={rows} onPress={openAsset} />
      ) : (
        <AssetRows
          data={current ? rows.filter(row => row !== current) : rows}
          keyExtractor={({ Asset, entry }) => entry?.AssetListId ?? Asset.AssetId ?? ''}
          renderItem={({ item }) => toItem(item)}
          isFetching={isFetching}
          nextPage={nextPage}
          empty={currentPath ? null : <AssetListEmptyState />}
        />
      )}
    </View>
  );
}

/** By what the list can be sorted: in an order also by the category and the fields that each customer defines. */
function useSortOptions(isAssetBrowser: boolean) {
  const { t } = useTranslation('screens');
  const fields = useSelector((state: RootState) => selectExtensionFieldList(state, 'Asset'));
  const options = [
    { label: t('AssetList.filter.title'), value: 'AssetTexts.Title' },
    { label: t('AssetList.filter.id'), value: 'AssetTexts.AssetId' },
  ];
  if (isAssetBrowser) return options;
  return [
    ...options,
    { label: t('AssetList.filter.category'), value: 'Asset.AssetCategoryId' },
    ...fields.map(({ Title, Property }) => ({
      label: getTranslationByDescription(Title),
      value: `Asset.${Property}`,
    })),
  ];
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: theme.colors.white },
  bar: { gap: 6, paddingHorizontal: 10, paddingBottom: 10 },
  /** The asset whose parts the list shows. */
  current: { margin: 10, borderWidth: 1, borderColor: theme.colors.grey300, borderRadius: 4 },
});
