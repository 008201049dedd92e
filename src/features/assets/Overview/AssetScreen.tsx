import { useIsFocused } from '@react-navigation/native';
import { useEffect } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { FLOAT_ROOM, FloatButton } from '~/components';
import { ActionFooter } from '~/components/ActionFooter';
import { CardBoundary } from '~/components/PartBoundary';
import { useRequestParams } from '~/components/useRequestParams';
import { canPerformAction } from '~/core/permissions';
import { report } from '~/core/report';
import { type RootState, store } from '~/core/store';
import { useIsTablet } from '~/hooks/useIsTablet';
import { selectAssetById } from '~/models/assets/assets';
import { isConfigurationMissing } from '~/models/assets/mobileAssetConfiguration';
import { useNavigation } from '~/routing/useNavigation';
import { useRouteParams } from '~/routing/useRouteParams';
import { EPERMISSION_LEVEL, EPERMISSIONS_MOBILE, ERoute } from '~/schema';
import { type AssetOverviewCard, type AssetView, assetCards } from '../rules/places';

/** Everything about one asset. The technician confirms it here, and corrects its data. */
export function AssetScreen() {
  const {
    assetId,
    assetListItemId = '',
    isAssetBrowser = false,
    isLocked = false,
  } = useRouteParams(ERoute.ASSETS);
  const { goBack, navigate } = useNavigation();
  const isTablet = useIsTablet();
  // In the asset browser the user's permission takes the place of an order's settings.
  const canEdit =
    !isAssetBrowser || canPerformAction(EPERMISSIONS_MOBILE.ASSET_BROWSER, EPERMISSION_LEVEL.WRITE);
  const canRaise = useSelector(
    ({ ticketSettings }: RootState) =>
      canPerformAction(EPERMISSIONS_MOBILE.CREATE_TICKET, EPERMISSION_LEVEL.WRITE) &&
      Object.keys(ticketSettings).length > 0,
  );
  const place = useRequestParams(assetId);
  const raiseRequest = () =>
    navigate(ERoute.TICKET, { ...place, fullscreen: true, creationType: 'IsCreation' });
  useSelectedAsset(assetId);
  useAssetData(assetId);
  const view = {
    assetId,
    assetListItemId: isAssetBrowser ? '' : assetListItemId,
    isAssetBrowser,
    isLocked: isLocked || !canEdit,
  };
  return (
    <View style={styles.screen}>
      <View style={styles.screen}>
        <ScrollView key={assetId} contentContainerStyle={styles.cards}>
          {assetCards.get().map((card, place) => (
            <CardBoundary key={place.toString()} getName={() => `a card of the asset ${assetId}`}>
              <CardIfShown card={card} view={view} />
            </CardBoundary>
          ))}
        </ScrollView>
        {canRaise && !isLocked && <FloatButton icon="plus" onPress={raiseRequest} />}
      </View>
      {!isTablet && <ActionFooter onCancel={goBack} />}
    </View>
  );
}

function CardIfShown({ card: { isShown, Card }, view }: { card: AssetOverviewCard; view: AssetView }) {
  return useSelector((state: RootState) => isShown(state, view)) && <Card {...view} />;
}

/**
 * Selects the asset, for the lists beside this screen and the screens that it opens. On a tablet another asset can take
 * this one's place, so only its own selection is cleared at the end.
 */
function useSelectedAsset(assetId: string) {
  const isFocused = useIsFocused();
  useEffect(() => {
    if (isFocused) store.dispatch.assets.setSelected(assetId);
  }, [assetId, isFocused]);
  useEffect(
    () => () => {
      if (store.getState().assets.selectedId === assetId) store.dispatch.assets.setSelected('');
    },
    [assetId],
  );
}

/** Loads what the cards show. Orders and lists have loaded only a part of it. */
function useAssetData(assetId: string) {
  const isMissing = useSelector((state: RootState) =>
    isConfigurationMissing(state, selectAssetById(state, assetId)),
  );
  useEffect(() => {
    const { address, assetModel, assets, documents, extensionField, gisLink, measuringDefinitions } =
      store.dispatch;
    assets.getAssetById(assetId).then(found => address.getAddress([found?.Asset.AddressId]));
    assetModel.getAssetModelData([assetId]);
    measuringDefinitions.getMeasuringDefinitions([assetId]);
    documents.getDocuments({ container: 'AssetAttachment', objectId: assetId });
    extensionField.getExtensionField('Asset');
    gisLink.getGISLink();
  }, [assetId]);
  useEffect(() => {
    if (isMissing) report('error', 'screens:Asset.mobileAssetConfiguration.missingMobileAssetConfiguration');
  }, [isMissing]);
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  cards: { gap: 8, padding: 10, paddingBottom: FLOAT_ROOM },
});
