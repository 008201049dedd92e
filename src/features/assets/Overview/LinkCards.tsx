/*
 * Renders the overview cards that lead elsewhere: to a form, a list, the hierarchy or an outside
 * system. The navigation cards read the current route to highlight themselves while their target
 * is open, and pass the view's flags on as route parameters. How a lock is applied differs: the
 * description card can't be pressed any more, while the classifications and checklists cards still
 * open and hand the lock to their screen.
 */
import { useSelector } from 'react-redux';
import { Card, Text } from '~/components';
import { SmartFormCard } from '~/components/cards/SmartFormCard';
import { report } from '~/core/report';
import { type RootState, store } from '~/core/store';
import { useIsTablet } from '~/hooks/useIsTablet';
import { useTranslation } from '~/i18n';
import { selectAssetById } from '~/models/assets/assets';
import { openGisLink } from '~/models/assets/gisLink';
import { getIsEditable } from '~/models/assets/mobileAssetConfiguration';
import { selectChangedAsset } from '~/models/assets/pendingChanges';
import { selectChecklists } from '~/models/checklists/listed';
import { useCurrentRoute } from '~/routing/useCurrentRoute';
import { useNavigation } from '~/routing/useNavigation';
import { AssetDetailsFields, ERoute } from '~/schema';
import type { AssetView } from '../rules/places';

/** The cards that open something else. */

export function DescriptionCard({ assetId, isAssetBrowser, isLocked }: AssetView) {
  const { t } = useTranslation('screens');
  const { navigate } = useNavigation();
  const isModal = useIsTablet();
  const isOpen = useCurrentRoute(ERoute.ASSET_DESCRIPTION);
  // Taken from the pending changes model, unlike the other cards here. Its fields are read below
  // without a check, so the selector has to return an object.
  const asset = useSelector((state: RootState) => selectChangedAsset(state, assetId));
  const canOpen = useSelector(
    (state: RootState) => !isLocked && getIsEditable(state, asset, AssetDetailsFields.Asset_Description),
  );
  // The placeholder is chosen with || so that an empty description gets it as well as a missing
  // one. An undefined numberOfLines sets no limit, while a card that can be opened previews two
  // lines.
  return (
    <Card
      type="navigation"
      dir="column"
      icon="sort-variant"
      title={t('Assets.description.title')}
      focused={isOpen}
      disabled={!canOpen}
      onPress={() => navigate(ERoute.ASSET_DESCRIPTION, { assetId, isAssetBrowser, isModal })}
    >
      {/* Who can't open the form reads the whole text here. */}
      <Text
        type="body2"
        color={asset.Description ? 'black' : 'grey700'}
        numberOfLines={canOpen ? 2 : undefined}
      >
        {asset.Description || t('Assets.description.noDescription')}
      </Text>
    </Card>
  );
}

export function ClassificationsCard({ assetId, isAssetBrowser, isLocked }: AssetView) {
  const { t } = useTranslation('cards');
  const { navigate } = useNavigation();
  const isOpen = useCurrentRoute(ERoute.CLASSIFICATION_FORM);
  // Within an order the classifications can be edited whatever the configuration says; only the
  // asset browser asks getIsEditable. The result doesn't block the card but is merged into the
  // isLocked parameter: an unlocked view with canEdit false opens the form with isLocked true.
  const canEdit = useSelector(
    (state: RootState) =>
      !isAssetBrowser ||
      getIsEditable(state, selectAssetById(state, assetId), AssetDetailsFields.Asset_Classifications),
  );
  return (
    <Card
      type="navigation"
      icon="playlist-add-check"
      title={t('assets.classifications')}
      focused={isOpen}
      onPress={() =>
        navigate(ERoute.CLASSIFICATION_FORM, { assetId, isAssetBrowser, isLocked: isLocked || !canEdit })
      }
    />
  );
}

/** Opens the asset in the customer's geographic information system. */
export function GisLinkCard({ assetId }: AssetView) {
  const { t } = useTranslation('screens');
  function open() {
    // The state is read when the card is pressed, not while rendering, so the card needs no
    // subscription and the link is built from the data of that moment.
    const state = store.getState();
    const isOpened = openGisLink(state, selectAssetById(state, assetId));
    // A false result is the only sign that the link couldn't be opened; without this report a
    // press would seem to do nothing.
    if (!isOpened) report('error', 'screens:Assets.gis.brokenUrlError');
  }
  return <Card type="navigation" icon="sort-variant" title={t('Assets.gis.title')} onPress={open} />;
}

export const AssetFormsCard = ({ assetId, isLocked }: AssetView) => (
  <SmartFormCard assetId={assetId} isLocked={isLocked} />
);

export function AssetChecklistsCard({ assetId, isLocked }: AssetView) {
  const { t } = useTranslation('cards');
  const { navigate } = useNavigation();
  const isOpen = useCurrentRoute(ERoute.ASSET_CHECKLISTS);
  const listed = useSelector((state: RootState) => selectChecklists(state, assetId));
  // Two finished checklists out of five give done 2 and value 5 for the subtitle.
  const done = listed.filter(({ isDone }) => isDone).length;
  return (
    <Card
      type="navigation"
      icon="ballot"
      title={t('checklists.title')}
      subtitle={t('checklists.checked', { done, value: listed.length })}
      focused={isOpen}
      onPress={() => navigate(ERoute.ASSET_CHECKLISTS, { isLocked })}
    />
  );
}

export function HierarchyCard({ isAssetBrowser }: AssetView) {
  const { t } = useTranslation('cards');
  const { navigate } = useNavigation();
  const isOpen = useCurrentRoute(ERoute.ASSET_HIERARCHY);
  // No asset id goes along, since AssetHierarchyScreen takes its asset from assets.selectedId in
  // the store. That id has to be the asset of this overview before the card is pressed.
  return (
    <Card
      type="navigation"
      icon="account-tree"
      title={t('assets.hierarchy')}
      focused={isOpen}
      onPress={() => navigate(ERoute.ASSET_HIERARCHY, { isAssetBrowser })}
    />
  );
}
