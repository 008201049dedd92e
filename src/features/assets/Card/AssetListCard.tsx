/*
 * Renders a navigation card that sums up the asset list of an order. Its numbers come from the
 * store and from the rows that are loaded for the listed ids, and they are put together on each
 * render. A line for classifications, measuring points or checklists appears if there is something
 * to count, the one for confirmations if a setting asks for it. Classifications are a bare number,
 * while the other lines compare what is done with a total.
 */
import { StyleSheet, View } from 'react-native';
import { shallowEqual, useSelector } from 'react-redux';
import { ProgressBar, Row, Text } from '~/components';
import { CheckedAssetCard } from '~/components/assets/CheckedAssetCard';
import { useAssetRows } from '~/components/assets/useAssetRows';
import { distinct } from '~/core/helpers/lists';
import type { RootState } from '~/core/store';
import { useTranslation } from '~/i18n';
import { countListForms, selectConfirmedEntries } from '~/models/assets/listEntries';
import { selectOrder } from '~/models/orders/orders';
import { countReadings } from '~/models/readings/measuringDocuments';
import { isOn } from '~/models/settings/workOrderSettings';
import { useCurrentRoute } from '~/routing/useCurrentRoute';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute } from '~/schema';

/** How many assets the order's list has, and how far the work at them is. A press opens the list. */
export function AssetListCard() {
  const { t } = useTranslation('cards');
  const { jumpOnStack } = useNavigation();
  const isOpen = useCurrentRoute(ERoute.ASSET_LIST);
  const entries = useSelector(selectOrder).AssetList ?? [];
  // An asset may stand in the list more than once. Its row is asked for once, but the subtitle and
  // the confirmations count entries: A, A and B give two ids and a total of 3.
  const ids = distinct(entries.map(({ AssetId }) => AssetId));
  const { data } = useAssetRows({ ids }, { isImmediate: true });
  // Neither a missing list of groups nor an empty one counts as classified.
  const classified = data.filter(({ groups }) => groups?.length).length;
  const isChecked = useSelector((state: RootState) => isOn(state, 'Asset.IsAssetListCheckEnabled'));
  const confirmed = useSelector(selectConfirmedEntries).size;
  const points = useSelector(({ measuringDefinitions }: RootState) => measuringDefinitions.ofList);
  const read = useSelector((state: RootState) => countReadings(state, points));
  // The selector answers an object. With shallowEqual, a new object with the same numbers doesn't
  // render the card again.
  const forms = useSelector(countListForms, shallowEqual);
  // Repeats the conditions of the four lines below, so that the card gets no empty box with them.
  // A further line needs its condition here too, or it stays hidden when it is the only one.
  const hasLines = classified > 0 || points.length > 0 || isChecked || forms.total > 0;
  return (
    <CheckedAssetCard
      type="navigation"
      dir="column"
      title={t('assets.assetList')}
      subtitle={t('assets.technicalObjects', { count: entries.length })}
      icon="format-list-bulleted"
      focused={isOpen}
      onPress={() => jumpOnStack(ERoute.ASSET_LIST)}
      testID="asset-list-card"
    >
      {hasLines && (
        <View style={styles.lines}>
          {classified > 0 && (
            <Row justify="space-between" testID="classifications">
              <Text type="label" color="grey500">
                {t('assets.classifications')}
              </Text>
              <Text type="label" color="grey500" testID="classifications-count">
                {classified}
              </Text>
            </Row>
          )}
          {points.length > 0 && <Progress of="measuringPoints" done={read} total={points.length} />}
          {isChecked && <Progress of="objectConfirmation" done={confirmed} total={entries.length} />}
          {forms.total > 0 && <Progress of="checklists" {...forms} />}
        </View>
      )}
    </CheckedAssetCard>
  );
}

interface ProgressProps {
  /**
   * The last part of the label's key: "checklists" is looked up as "assets.checklists" in the
   * texts for cards.
   */
  of: 'measuringPoints' | 'objectConfirmation' | 'checklists';
  done: number;
  total: number;
}

function Progress({ of, done, total }: ProgressProps) {
  const { t } = useTranslation('cards');
  return (
    <ProgressBar
      label={t(`assets.${of}`)}
      current={done}
      total={total}
      subtext={t('assets.count', { count: done, total })}
    />
  );
}

const styles = StyleSheet.create({ lines: { gap: 10 } });
