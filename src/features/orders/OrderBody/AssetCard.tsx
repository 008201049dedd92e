/*
 * Shows up to two rows in one card, the location above the asset, each only if the order names it.
 * OrderAsset looks up the record for an id and passes its texts to AssetRow; a press opens the
 * asset screen for that id.
 */
import { useSelector } from 'react-redux';
import { CheckedAssetCard } from '~/components/assets/CheckedAssetCard';
import { generateKey } from '~/core/labels';
import type { RootState } from '~/core/store';
import type { IconName } from '~/headless/Glyph';
import { useTranslation } from '~/i18n';
import { getAssetDisplayId, selectAssetById } from '~/models/assets/assets';
import { selectOrder } from '~/models/orders/orders';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute } from '~/schema';
import { AssetRow } from './AssetRow';

/** The asset and the location of the order. */
export function AssetCard() {
  const { t } = useTranslation();
  const { AssetId, AssetLocationId } = useSelector((state: RootState) => selectOrder(state));
  return (
    <CheckedAssetCard
      title={t('cards:assets.fields.asset')}
      icon="precision-manufacturing"
      dir="column"
      disableChildrenPadding
      testID="asset-container"
    >
      {!!AssetLocationId && <OrderAsset id={AssetLocationId} icon="settings" testID="asset-location-id" />}
      {!!AssetId && <OrderAsset id={AssetId} icon="miscellaneous-services" testID="asset-id" />}
    </CheckedAssetCard>
  );
}

/**
 * This is a component of its own because hooks can't be called conditionally: it is mounted only
 * for an id that isn't empty. An asset with the number 0042 and the title "Pump cellar" is shown
 * as 42 above that title. The title from the asset's texts goes before its own.
 */
function OrderAsset({ id, icon, testID }: { id: string; icon: IconName; testID: string }) {
  const { jumpOnStack } = useNavigation();
  const asset = useSelector((state: RootState) => selectAssetById(state, id));
  // Marks the row while its asset is the selected one in the store.
  const isFocused = useSelector((state: RootState) => state.assets.selectedId === id);
  return (
    <AssetRow
      icon={icon}
      title={generateKey(getAssetDisplayId(asset))}
      subtitle={asset.AssetTexts?.Title || asset.Title || ''}
      isFocused={isFocused}
      onPress={() => jumpOnStack(ERoute.ASSETS, { assetId: id })}
      testID={testID}
    />
  );
}
