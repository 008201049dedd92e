import { memo } from 'react';
import { useSelector } from 'react-redux';
import { generateKey } from '~/core/labels';
import { type RootState, store } from '~/core/store';
import { useTranslation } from '~/i18n';
import { Asset as AssetRow } from '~/kit';
import { type AssetListRow, getAssetTitle } from '~/models/assets/assetList';
import { getAssetDisplayId } from '~/models/assets/assets';
import { EAssetType } from '~/schema';
import { useAssetDetails } from './useAssetDetails';

interface Props {
  row: AssetListRow;
  isAssetBrowser: boolean;
  onPress: (row: AssetListRow) => void;
  /** Without this the row has no button to go down to what is below the asset. */
  onOpenChildren?: (row: AssetListRow) => void;
}

/** An asset in a list, with marks for what is to be done at it. */
export const AssetListItem = memo(({ row, isAssetBrowser, onPress, onOpenChildren }: Props) => {
  const { Asset, AssetTexts } = row;
  const isFocused = useSelector(({ assets }: RootState) => assets.selectedId === Asset.AssetId);
  const details = useAssetDetails(row, isAssetBrowser);
  const open = () => {
    store.dispatch.assets.insertAsset({ Asset, AssetTexts });
    onPress(row);
  };
  return (
    <AssetRow
      {...useAssetTexts(row)}
      {...details}
      focused={isFocused}
      onPress={open}
      onOpenChildren={onOpenChildren && (() => onOpenChildren(row))}
    />
  );
});

/** What all rows for an asset say about it. */
export function useAssetTexts(row: AssetListRow) {
  const { t } = useTranslation('cards');
  const { Asset, parent } = row;
  return {
    label: getAssetTitle(row),
    sublabel: generateKey(getAssetDisplayId(Asset)),
    parent,
    assetType: Asset.Type
      ? t(Asset.Type === EAssetType.LOCATION ? 'assets.fields.location' : 'assets.fields.asset')
      : '',
  };
}
