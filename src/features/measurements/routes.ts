import { selectAssetById } from '~/models/assets/assets';
import { getIsVisible } from '~/models/assets/mobileAssetConfiguration';
import { selectMeasuringByAsset } from '~/models/readings/measuringDefinitions';
import { AssetDetailsFields } from '~/schema';
import { assetCards } from '../assets/rules/places';
import { AssetMeasurementCard } from './AssetMeasurementCard';
import { MeasurementPointsScreen } from './MeasurementPointsScreen';

declare module '~/routing/RouteParams' {
  interface RouteParams {
    MEASUREMENT_POINTS: { assetId: string };
  }
}

/** The screens of this feature, by their routes. */
export const measurementScreens = { MEASUREMENT_POINTS: MeasurementPointsScreen };

assetCards.register({
  Measurement: {
    isShown: (state, { assetId }) =>
      getIsVisible(state, selectAssetById(state, assetId), AssetDetailsFields.Asset_MeasurementPoints) &&
      selectMeasuringByAsset(state, assetId).length > 0,
    Card: AssetMeasurementCard,
  },
});
