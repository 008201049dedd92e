/*
 * Shows the chosen asset and its location by id and title, and lets the user choose others on
 * another screen. The value holds just the two ids; the rows to show are read anew whenever one of
 * these changes. A choice comes back through a callback that is handed over with the navigation,
 * goes into the store and is then reported to the owner as ids. The owner has to pass the new
 * value back in for the picker to show it.
 */
import { StyleSheet, View } from 'react-native';
import { store } from '~/core/store';
import { useAsyncEffect } from '~/hooks/useAsyncEffect';
import { useTranslation } from '~/i18n';
import { getAssetTitle } from '~/models/assets/assetList';
import type { AssetRow } from '~/models/assets/assetRows';
import { getAssetDisplayId } from '~/models/assets/assets';
import { useCurrentRoute } from '~/routing/useCurrentRoute';
import { useNavigation } from '~/routing/useNavigation';
import { EAssetType, ERoute } from '~/schema';
import { Button } from '../Button';
import { Card } from '../Card';
import { Icon } from '../Icon';
import { Skeleton } from '../Skeleton';
import { Row } from '../Stack';
import { Text } from '../Text';
import type { ThemeColor } from '../theme';
import { getErrorText, type InputError } from './InputFrame';

export interface AssetPickerValue {
  assetId?: string;
  locationId?: string;
}

/**
 * A flag that isn't set counts as false, so without a rule for the asset the whole picker stays
 * hidden.
 */
interface Rule {
  isVisible?: boolean;
  isEditable?: boolean;
}

interface Props {
  value?: AssetPickerValue | null;
  onChange?: (value: AssetPickerValue) => void;
  /** Which of the two fields the settings show, and which the user may change. */
  validationRules?: { asset?: Rule; assetLocation?: Rule };
  disabled?: boolean;
  error?: InputError;
}

/** Shows an asset and its location. A button opens the screen on which the user chooses others. */
export function AssetPicker({ value, onChange, validationRules, disabled = false, error }: Props) {
  const { t } = useTranslation('cards');
  const { navigate } = useNavigation();
  // The route on which the picker stands is passed on to the selection screen.
  const move = useCurrentRoute() as ERoute;
  // A missing id becomes an empty string, which findChosen takes as nothing chosen.
  const { assetId = '', locationId = '' } = value ?? {};
  const { loading, data } = useAsyncEffect(() => findChosen(assetId, locationId), undefined, [
    assetId,
    locationId,
  ]);
  // Before the first result there is no data, so both rows are undefined and count neither as
  // known nor as missing.
  const { asset, location } = data ?? {};
  const { isVisible = false, isEditable = false } = validationRules?.asset ?? {};
  // Must stay below the hooks, since React needs them to run in the same order at every render.
  // The rows are therefore read even while the picker is hidden.
  if (!isVisible) return null;

  // The rows go into the store before onChange, so it has been told of them when the new ids cause
  // another read. A part that wasn't chosen is reported as undefined, which clears its id.
  function choose(asset?: AssetRow, location?: AssetRow) {
    for (const row of [asset, location]) if (row) store.dispatch.assets.insertAsset(row);
    onChange?.({ assetId: asset?.Asset.AssetId, locationId: location?.Asset.AssetId });
  }
  // Hands over the rows and not just the ids, so the screen starts with the current choice. While
  // loading, the button is disabled.
  const open = () =>
    navigate(ERoute.ASSET_PICKER_VIEW, {
      move,
      onSelection: choose,
      assetValueAsset: asset,
      assetValueLocation: location,
    });
  const errorText = getErrorText(error);
  return (
    <View>
      <Card dir="column" title={t('assets.picker.label').trim()}>
        {(isMissing(asset) || isMissing(location)) && (
          <Text type="caption" color="red500">
            {t('assets.picker.loadingError')}
          </Text>
        )}
        <Found row={location} kind="location" warning="amber500" loading={loading} />
        <Found row={asset} kind="asset" warning="red500" loading={loading} />
        {isEditable && !disabled && (
          <Button
            type="outlined"
            label={t('assets.picker.select')}
            disabled={loading}
            onPress={open}
            style={styles.button}
          />
        )}
      </Card>
      {!!errorText && !loading && (
        <Text type="caption" color="red500" aria-live="polite">
          {errorText}
        </Text>
      )}
    </View>
  );
}

/** Reads the chosen asset and its location. Without a chosen location it is the one in which the asset stands. */
async function findChosen(assetId: string, locationId: string) {
  const { getAssetByIdAndType, findLocation } = store.dispatch.assets;
  const find = async (id: string, type: EAssetType): Promise<AssetRow | undefined> =>
    id
      ? ((await getAssetByIdAndType({ id, type })) ?? { Asset: { AssetId: id }, AssetTexts: {} })
      : undefined;
  // Both reads run side by side, and if one of them rejects, the whole result does. A chosen
  // location takes precedence; otherwise findLocation is asked, even when the asset id is empty.
  const [asset, location] = await Promise.all([
    find(assetId, EAssetType.ASSET),
    locationId ? find(locationId, EAssetType.LOCATION) : findLocation(assetId),
  ]);
  return { asset, location };
}

/** Whether the device lacks the asset, so that only its id is known. */
const isMissing = (row?: AssetRow) => !!row && !row.Asset.Type;

interface FoundProps {
  row?: AssetRow;
  kind: 'asset' | 'location';
  /** The colour of the warning if the device lacks the asset. */
  warning: ThemeColor;
  loading: boolean;
}

/** The id and the title of an asset. */
function Found({ row, kind, warning, loading }: FoundProps) {
  const { t } = useTranslation('cards');
  // False both for no row and for a row of which just the id is known. The title is then grey.
  const isKnown = row && !isMissing(row);
  // No row gives grey. An asset that the device lacks has its id in the warning colour, while the
  // id of a lacking location stays black and only the icon beside it warns.
  const idColor = !row ? 'grey500' : !isKnown && kind === 'asset' ? warning : 'black';
  // The two lines are returned as an array, so each needs a key. Labels stay visible while
  // loading; just the values give way to skeletons.
  return [
    <Row key="id" style={styles.line}>
      <Text type="caption" color="grey500" style={styles.name}>
        {t(`assets.picker.${kind}.id`)}
      </Text>
      {loading ? (
        <Skeleton type="rectangle" width={200} height={20} />
      ) : (
        <>
          <Text type="body2" color={idColor} style={styles.value}>
            {getAssetDisplayId(row?.Asset)}
          </Text>
          {isMissing(row) && <Icon name="warning" color={warning} />}
        </>
      )}
    </Row>,
    <Row key="title" style={styles.line}>
      <Text type="caption" color="grey500" style={styles.name}>
        {t(`assets.picker.${kind}.title`)}
      </Text>
      {loading ? (
        <Skeleton type="rectangle" width={200} height={20} />
      ) : (
        <Text type="body2" color={isKnown ? 'black' : 'grey500'} style={styles.value}>
          {(row && getAssetTitle(row)) || t('assets.picker.noData')}
        </Text>
      )}
    </Row>,
  ];
}

/**
 * The fixed width of the names lines up the values of both the asset and the location. The minimum
 * height exceeds the 20 of the skeletons, so a line keeps at least 28 while loading.
 */
const styles = StyleSheet.create({
  line: { minHeight: 28 },
  name: { width: 140 },
  value: { flexShrink: 1 },
  button: { marginTop: 10 },
});
