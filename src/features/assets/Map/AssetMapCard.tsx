import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Button, Card, Icon, Row, Text } from '~/components';
import { useAssetDetails } from '~/components/assets/useAssetDetails';
import { openNavigatorApp } from '~/core/helpers/maps';
import { generateKey } from '~/core/labels';
import { type RootState, store } from '~/core/store';
import type { IconName } from '~/headless/Glyph';
import { type TextKey, useTranslation } from '~/i18n';
import { type AssetListRow, getAssetTitle } from '~/models/assets/assetList';
import { getAssetDisplayId } from '~/models/assets/assets';
import type { LocatedAsset } from './AssetMap';

interface Props {
  asset: LocatedAsset;
  onPress: (row: AssetListRow) => void;
}

/** An asset on the map, with its address and the way there. */
export function AssetMapCard({ asset, onPress }: Props) {
  const { t } = useTranslation('commons');
  const { Asset, AssetTexts, Address, Location } = asset;
  const isFocused = useSelector(({ assets }: RootState) => assets.selectedId === Asset.AssetId);
  const marks = useAssetDetails(asset, false);
  const lines = [
    [Address.Street, Address.HouseNumber],
    [Address.PostalCode, Address.City],
  ].map(parts => parts.filter(Boolean).join(' '));

  function open() {
    store.dispatch.assets.insertAsset({ Asset, AssetTexts });
    onPress(asset);
  }
  return (
    <Card dir="column" focused={isFocused}>
      <Row justify="space-between" onPress={open} style={styles.asset}>
        <View style={styles.texts}>
          <Text type="h6">{getAssetTitle(asset)}</Text>
          <Text type="caption">{generateKey(getAssetDisplayId(Asset))}</Text>
        </View>
        {marks.hasMeasuringPoints && (
          <Mark
            icon="straighten"
            name="screens:AssetList.filter.measurementPoints"
            isDone={marks.measuringPointsCompleted}
          />
        )}
        {marks.hasClassifications && (
          <Mark
            icon="check"
            name="screens:AssetList.filter.classifications"
            isDone={marks.classificationsCompleted}
          />
        )}
        <Icon name="chevron-right" />
      </Row>
      <Row justify="space-between" style={styles.address}>
        <View style={styles.texts}>
          {lines.filter(Boolean).map((line, place) => (
            <Text key={place.toString()} type="body2">
              {line}
            </Text>
          ))}
        </View>
        <Button
          label={t('route')}
          icon="navigation"
          color="white"
          background="lightBlue500"
          onPress={() => openNavigatorApp(Location, Address)}
          style={styles.route}
        />
      </Row>
    </Card>
  );
}

/** Something that is to be done at the asset. */
function Mark({ icon, name, isDone }: { icon: IconName; name: TextKey; isDone?: boolean }) {
  const { t } = useTranslation();
  return (
    <Icon
      name={icon}
      color={isDone ? 'main' : 'grey500'}
      role="img"
      aria-label={isDone ? `${t(name)}: ${t('commons:completed')}` : t(name)}
    />
  );
}

const styles = StyleSheet.create({
  asset: { gap: 10, minHeight: 48 },
  texts: { flex: 1 },
  address: { gap: 10, marginTop: 10 },
  route: { borderRadius: 20 },
});
