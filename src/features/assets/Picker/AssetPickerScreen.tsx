/*
 * Lists assets and locations by search or level by level, keeps the row that the user picks, and
 * returns it to the form through the onSelection callback in the route parameters. The rows come
 * from two queries, one for the search or open level and one for the form's present values, merged
 * into one list. The history holds the path of opened assets, and its current entry decides which
 * level is read. Nothing reaches the form before the save button is pressed.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Button } from '~/components';
import { useAssetTexts } from '~/components/assets/AssetListItem';
import { AssetRows, AssetStartSearchState, Line } from '~/components/assets/AssetRows';
import { useAssetRows } from '~/components/assets/useAssetRows';
import { FilterBar } from '~/components/FilterBar';
import { theme } from '~/components/theme';
import { store } from '~/core/store';
import { useIsTablet } from '~/hooks/useIsTablet';
import { useTranslation } from '~/i18n';
import { Asset as AssetRow, History, useFilters, useHistory } from '~/kit';
import type { AssetListRow } from '~/models/assets/assetList';
import { getFlattenExtensionFields } from '~/models/assets/extensionFieldValues';
import { useNavigation } from '~/routing/useNavigation';
import { useRouteParams } from '~/routing/useRouteParams';
import { EAssetType, ERoute } from '~/schema';

/** Lets the user choose an asset or a location, for a form. */
export function AssetPickerScreen() {
  const { t } = useTranslation();
  const { navigate, goBack } = useNavigation();
  const { onSelection, assetValueAsset, assetValueLocation } = useRouteParams(ERoute.ASSET_PICKER_VIEW);
  const history = useHistory();
  const { currentPath } = history;
  const isTablet = useIsTablet();
  const [search, setSearch] = useState('');
  const { control } = useFilters({ search, onSearch: setSearch });
  // Stays undefined until the user picks a row, which lets save tell an untouched form value from
  // a new choice.
  const [chosen, choose] = useState<AssetListRow>();
  const [isSaving, setSaving] = useState(false);
  const { data, isFetching, nextPage } = useAssetRows(
    { search, parentId: currentPath },
    { usePagination: true, pageSize: 50, isImmediate: currentPath !== '' },
  );

  const held = [assetValueLocation, assetValueAsset].filter(row => row !== undefined);
  const heldIds = held.map(({ Asset }) => Asset.AssetId ?? '');
  // Read by id and apart from the search, so the form's rows are there whatever the search text
  // says. Skipped when the form holds nothing.
  const ofForm = useAssetRows({ ids: heldIds }, { skip: !held.length, isImmediate: true });
  // A row picked here goes before those of the form. Without either there is no id, and the save
  // button is disabled.
  const selectedId = (chosen ?? held[0])?.Asset.AssetId;
  // Those of the form come first, even if the device lacks them.
  const rows: AssetListRow[] = [
    ...held.map(row => ofForm.data.find(({ Asset }) => Asset.AssetId === row.Asset.AssetId) ?? row),
    ...data.filter(({ Asset }) => !heldIds.includes(Asset.AssetId ?? '')),
  ];
  // The opened asset itself, which is framed above its children. At the top the path is empty and
  // no row counts as current.
  const current = rows.find(({ Asset }) => currentPath && Asset.AssetId === currentPath);

  function openChildren({ Asset }: AssetListRow) {
    // The superior asset goes in first, so that the user can step back to it even when the row was
    // found by searching. Opening the pump adds the hall, then the pump.
    if (Asset.SuperiorAssetId) history.addPath(Asset.SuperiorAssetId);
    history.addPath(Asset.AssetId ?? '');
  }
  // Calls the form with the asset first and the location second. An untouched choice passes both
  // route values on, a location goes alone with the asset undefined, and an asset waits for its
  // location to be looked up: the motor is returned with the hall.
  async function save() {
    setSaving(true);
    if (!chosen) onSelection?.(assetValueAsset, assetValueLocation);
    else if (chosen.Asset.Type === EAssetType.LOCATION) onSelection?.(undefined, chosen);
    else onSelection?.(chosen, await store.dispatch.assets.findLocation(chosen.Asset.AssetId ?? ''));
    // Comes last, so the form has its selection before the picker closes.
    goBack();
  }
  // Used for both the framed row and the list. The current row gets no way to open its children,
  // as they are already listed below it.
  const toItem = (row: AssetListRow) => (
    <PickerRow
      row={row}
      selected={row.Asset.AssetId === selectedId}
      onSelect={choose}
      onOpenChildren={row !== current && row.hasChildren ? openChildren : undefined}
    />
  );
  // The search bar exists only at the top. A scanned code goes into the same search text as typed
  // input.
  return (
    <View style={[styles.screen, isTablet && styles.dialog]}>
      {!currentPath && (
        <FilterBar
          control={control}
          disableSorting
          placeholder={t('commons:search')}
          onScanPress={() => navigate(ERoute.CAMERA, { mode: 'barcode', onDataReceived: setSearch })}
        />
      )}
      <Line />
      <History control={history} homeLabel={t('commons:home')} />
      <Line />
      {current && <View style={styles.current}>{toItem(current)}</View>}
      <AssetRows
        data={rows.filter(row => row !== current)}
        keyExtractor={({ Asset }) => Asset.AssetId ?? ''}
        renderItem={({ item }) => toItem(item)}
        isFetching={isFetching}
        nextPage={nextPage}
        empty={currentPath ? null : <AssetStartSearchState />}
      />
      <View style={styles.footer}>
        <Button
          label={t('cards:assets.picker.save')}
          disabled={!selectedId}
          loading={isSaving}
          onPress={save}
        />
      </View>
    </View>
  );
}

interface RowProps {
  row: AssetListRow;
  selected: boolean;
  onSelect: (row: AssetListRow) => void;
  /**
   * Left out for a row without children and for the current one.
   */
  onOpenChildren?: (row: AssetListRow) => void;
}

/**
 * A component of its own because useAssetTexts is a hook: called from toItem, the number of hook
 * calls in the screen would change with the number of rows.
 */
function PickerRow({ row, selected, onSelect, onOpenChildren }: RowProps) {
  const select = () => onSelect(row);
  return (
    <AssetRow
      {...useAssetTexts(row)}
      extensions={getFlattenExtensionFields(row.Asset).map(String)}
      selected={selected}
      onSelect={select}
      onPress={select}
      onOpenChildren={onOpenChildren && (() => onOpenChildren(row))}
    />
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: theme.colors.white },
  /** Lines up with the title. */
  dialog: { paddingHorizontal: 10 },
  current: { margin: 10, borderWidth: 1, borderColor: theme.colors.grey300, borderRadius: 4 },
  footer: { padding: 10, borderTopWidth: 1, borderColor: theme.colors.grey300 },
});
