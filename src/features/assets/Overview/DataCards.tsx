/*
 * Renders the cards of an asset's overview that show its stored values as text: details,
 * manufacturer, address and warranties. The cards get the asset's id and read the rest through
 * selectors and field hooks, so they follow the store. Where editing is possible, a card hands
 * AssetDataCard an onEdit callback that navigates to the edit route, and hands it undefined when
 * the view is locked or nothing may be edited.
 */
import { useSelector } from 'react-redux';
import { Card, Text } from '~/components';
import { dateTime } from '~/core/dateTime';
import type { RootState } from '~/core/store';
import { useIsTablet } from '~/hooks/useIsTablet';
import { useTranslation } from '~/i18n';
import { selectAsset } from '~/models/assets/assets';
import { canEditExtensionFields, getIsEditable } from '~/models/assets/mobileAssetConfiguration';
import { selectAddress } from '~/models/people/address';
import { selectMainOrganization } from '~/models/people/organization';
import { useNavigation } from '~/routing/useNavigation';
import { AssetDetailsFields, ERoute } from '~/schema';
import type { AssetView } from '../rules/places';
import { useDetailFields, useManufacturerFields } from '../useAssetFields';
import { useExtensionFields } from '../useExtensionFields';
import { AssetDataCard } from './AssetDataCard';

/** The asset's own fields, and those that the customer has defined. */
export function DetailsCard({ assetId, isAssetBrowser, isLocked }: AssetView) {
  const { t } = useTranslation('screens');
  const { navigate } = useNavigation();
  const isModal = useIsTablet();
  const rows = useDetailFields(assetId);
  const fields = useExtensionFields(assetId);
  // An editable status or editable extension fields are enough to offer editing. The selector
  // gives a boolean, so this subscription causes a new render only when the answer flips. An asset
  // that isn't found counts as not editable.
  const canEdit = useSelector((state: RootState) => {
    const asset = selectAsset(state, assetId);
    if (!asset) return false;
    return (
      getIsEditable(state, asset, AssetDetailsFields.Asset_AssetStatusId) ||
      canEditExtensionFields(state, asset)
    );
  });
  const edit = () => navigate(ERoute.ASSET_DETAILS, { assetId, isAssetBrowser, isModal });
  // An extension field holds one value or a list. Wrapping and flattening by one level gives both
  // the same shape before the join: 'a' stays 'a', and ['a', 'b'] becomes 'a, b'.
  return (
    <AssetDataCard
      title={t('Assets.details')}
      icon="alert-circle"
      rows={[...rows, ...fields.map(field => ({ ...field, value: [field.value].flat().join(', ') }))]}
      onEdit={canEdit && !isLocked ? edit : undefined}
    />
  );
}

export function ManufacturerCard({ assetId, isAssetBrowser, isLocked }: AssetView) {
  const { t } = useTranslation('screens');
  const { navigate } = useNavigation();
  const isModal = useIsTablet();
  const rows = useManufacturerFields(assetId);
  const edit = () => navigate(ERoute.EDIT_ASSET_MANUFACTURER, { assetId, isAssetBrowser, isModal });
  // Has to stay below the hooks, which React must call in the same order on each render.
  if (!rows.length) return null;
  return (
    <AssetDataCard
      title={t('Assets.manufacturer')}
      icon="precision-manufacturing"
      rows={rows}
      onEdit={rows.some(({ isEditable }) => isEditable) && !isLocked ? edit : undefined}
    />
  );
}

/** Where the asset is, with the name of the user's organisation. */
export function AssetAddressCard({ assetId }: AssetView) {
  const { t } = useTranslation('screens');
  const { Name = '' } = useSelector(selectMainOrganization);
  const { Street, HouseNumber, PostalCode, City } = useSelector((state: RootState) =>
    selectAddress(state, selectAsset(state, assetId)?.AddressId),
  );
  // One complete pair is enough: street with number, or postal code with city. A street without a
  // number still shows if postal code and city are there, and its row then holds the street alone.
  // A city by itself hides the card.
  if (!(Street && HouseNumber) && !(PostalCode && City)) return null;
  const values = {
    Name,
    Street: [Street, HouseNumber].filter(Boolean).join(' '),
    Location: [PostalCode, City].filter(Boolean).join(' '),
  };
  const rows = (['Name', 'Street', 'Location'] as const).map(key => ({
    key,
    label: t(`Assets.Asset.${key}`),
    value: values[key],
  }));
  return <AssetDataCard title={t('Assets.address')} icon="map-marker" rows={rows} />;
}

export function WarrantyCards({ assetId }: AssetView) {
  const { t } = useTranslation('screens');
  // The fallback stands outside the selector. Inside it, a new empty array would be returned on
  // each call, and useSelector would take that for a change.
  const warranties = useSelector((state: RootState) => selectAsset(state, assetId)?.Warranties) ?? [];
  // An entry without a Type gives false, which React doesn't render. Any Type other than VENDOR
  // gets the customer title, and each date is left out on its own when missing.
  return warranties.map(
    ({ Type, StartDate, EndDate }, place) =>
      !!Type && (
        <Card
          key={place.toString()}
          dir="column"
          icon="workspace-premium"
          title={t(Type === 'VENDOR' ? 'Assets.warranty.title.vendor' : 'Assets.warranty.title.customer')}
        >
          {!!StartDate && (
            <Text type="body2">
              {t('Assets.warranty.StartDate')} {dateTime(StartDate).toDateFormat()}
            </Text>
          )}
          {!!EndDate && (
            <Text type="body2">
              {t('Assets.warranty.EndDate')} {dateTime(EndDate).toDateFormat()}
            </Text>
          )}
        </Card>
      ),
  );
}
