/*
 * Connects the measurements feature to the app: it types the route's parameters, maps the route to
 * its screen and, as soon as the module loads, registers the card for an asset.
 */
import { selectAssetById } from '~/models/assets/assets';
import { getIsVisible } from '~/models/assets/mobileAssetConfiguration';
import { selectMeasuringByAsset } from '~/models/readings/measuringDefinitions';
import { AssetDetailsFields } from '~/schema';
import { isDemanded } from '../assets/rules/isDemanded';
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
    // A demanded measurement shows the card even where the configuration hides it, but an asset
    // without points gets none either way.
    isShown: (state, view) =>
      (getIsVisible(
        state,
        selectAssetById(state, view.assetId),
        AssetDetailsFields.Asset_MeasurementPoints,
      ) ||
        isDemanded(state, view, 'MeasuringDocument')) &&
      selectMeasuringByAsset(state, view.assetId).length > 0,
    Card: AssetMeasurementCard,
  },
});
