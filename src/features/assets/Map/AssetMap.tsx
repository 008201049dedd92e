import { useEffect, useMemo, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { getArea, getViewFrom } from '~/components/map/getArea';
import { usePosition } from '~/components/map/usePosition';
import { theme } from '~/components/theme';
import { distinct, groupBy } from '~/core/helpers/lists';
import { type RootState, store } from '~/core/store';
import { MapView } from '~/device/map/MapView';
import { useTranslation } from '~/i18n';
import { type AssetListRow, getAssetTitle } from '~/models/assets/assetList';
import { selectAssetsWithLocation } from '~/models/assets/assetSelectors';
import { AssetMapCard } from './AssetMapCard';
import { WarningBanner } from './WarningBanner';

export type LocatedAsset = ReturnType<typeof selectAssetsWithLocation>[number];

interface Props {
  rows: AssetListRow[];
  /** Opens an asset. */
  onPress: (row: AssetListRow) => void;
}

/** The assets on a map. Those at the same position share a pin. A press on it shows them below the map. */
export function AssetMap({ rows, onPress }: Props) {
  const { t } = useTranslation();
  const isReady = useAddresses(rows);
  const located = useSelector((state: RootState) => selectAssetsWithLocation(state, rows));
  const { isRefused, position, first } = usePosition();
  const [selected, setSelected] = useState('');

  // The map doesn't move when other assets are listed, since the user may be looking at something.
  // biome-ignore lint/correctness/useExhaustiveDependencies: only the first positions count
  const view = useMemo(() => {
    const positions = located.map(({ Location }) => Location);
    return (first && getViewFrom(first, positions)) ?? getArea(positions);
  }, [isReady, first]);
  const places = useMemo(
    () => groupBy(located, ({ Location }) => `${Location.latitude},${Location.longitude}`),
    [located],
  );
  const pins = useMemo(
    () =>
      Array.from(places, ([id, assets]) => ({
        id,
        latitude: assets[0]?.Location.latitude ?? 0,
        longitude: assets[0]?.Location.longitude ?? 0,
        label: assets.map(getAssetTitle).join(', '),
        isSelected: id === selected,
        color: theme.colors[id === selected ? 'lightBlue500' : 'red500'],
      })),
    [places, selected],
  );
  const shown = places.get(selected) ?? [];
  return (
    <View style={styles.screen}>
      <View style={styles.map}>
        {isReady && (
          <MapView
            view={view}
            pins={pins}
            position={position}
            onPress={(pin = '') => setSelected(pin === selected ? '' : pin)}
          />
        )}
      </View>
      {isReady && !located.length && (
        <WarningBanner>
          {t(rows.length ? 'screens:AssetList.noAddress' : 'screens:AssetList.empty.label')}
        </WarningBanner>
      )}
      {isRefused && <WarningBanner>{t('commons:noLocationPermission')}</WarningBanner>}
      {shown.length > 0 && (
        <ScrollView style={styles.cards} contentContainerStyle={styles.inner}>
          {shown.map(asset => (
            <AssetMapCard
              key={asset.entry?.AssetListId ?? asset.Asset.AssetId}
              asset={asset}
              onPress={onPress}
            />
          ))}
        </ScrollView>
      )}
    </View>
  );
}

/** Loads the addresses of the assets, and answers whether that has happened. */
function useAddresses(rows: AssetListRow[]) {
  const [isReady, setReady] = useState(false);
  const ids = distinct(rows.map(({ Asset }) => Asset.AddressId));
  // biome-ignore lint/correctness/useExhaustiveDependencies: only other addresses have to be loaded
  useEffect(() => {
    if (ids.length) store.dispatch.address.getAddress(ids).finally(() => setReady(true));
  }, [ids.join()]);
  return isReady || !ids.length;
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  map: { flex: 1, overflow: 'hidden' },
  cards: { flexGrow: 0, maxHeight: '50%', backgroundColor: theme.colors.grey100 },
  inner: { gap: 8, padding: 10 },
});
