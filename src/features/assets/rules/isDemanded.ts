import type { RootState } from '~/core/store';
import { isOn } from '~/models/settings/workOrderSettings';
import type { AssetView } from './places';

/**
 * Whether the order can only be finished with an asset's classifications or readings. Their card is then shown whatever
 * the asset's configuration says, or there would be no place to enter them.
 */
export const isDemanded = (
  state: RootState,
  { isAssetBrowser }: AssetView,
  data: 'Classifications' | 'MeasuringDocument',
) => !isAssetBrowser && isOn(state, `Asset.${data}.IsMandatory`);
