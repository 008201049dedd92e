import { StyleSheet } from 'react-native';
import { useSelector } from 'react-redux';
import { Card, Text } from '~/components';
import type { RootState } from '~/core/store';
import { useToday } from '~/hooks/useToday';
import { useTranslation } from '~/i18n';
import { countOwnReadings, selectMeasuringByAsset } from '~/models/readings/measuringDefinitions';
import { countReadings } from '~/models/readings/measuringDocuments';
import { useCurrentRoute } from '~/routing/useCurrentRoute';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute } from '~/schema';
import type { AssetView } from '../assets/rules/places';

/**
 * How many of an asset's measuring points have been read: for the open order, or in the asset browser today. A press opens
 * them.
 */
export function AssetMeasurementCard({ assetId, isAssetBrowser, isLocked }: AssetView) {
  const { t } = useTranslation('screens');
  const { navigate } = useNavigation();
  const isOpen = useCurrentRoute(ERoute.MEASUREMENT_POINTS);
  const points = useSelector((state: RootState) => selectMeasuringByAsset(state, assetId));
  // In the asset browser only the readings of the present day count.
  useToday();
  const ids = points.map(({ MeasuringDefinitionId = '' }) => MeasuringDefinitionId);
  const read = useSelector((state: RootState) =>
    isAssetBrowser ? countOwnReadings(state, ids) : countReadings(state, ids),
  );
  return (
    <Card
      type="navigation"
      icon="set-square"
      title={t('Assets.measurement.title')}
      focused={isOpen}
      onPress={() => navigate(ERoute.MEASUREMENT_POINTS, { assetId, isAssetBrowser, isLocked })}
      Right={
        <Text color="black" style={styles.count}>
          <Text color="main">{read}</Text>/{ids.length}
        </Text>
      }
    />
  );
}

const styles = StyleSheet.create({ count: { marginRight: 8 } });
