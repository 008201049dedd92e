import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Card, KeyboardAwareScrollView } from '~/components';
import { ActionFooter } from '~/components/ActionFooter';
import { useUnsavedInput } from '~/components/form';
import { type RootState, store } from '~/core/store';
import { selectMeasuringByAsset } from '~/models/readings/measuringDefinitions';
import { selectReadings } from '~/models/readings/measuringDocuments';
import { useNavigation } from '~/routing/useNavigation';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute } from '~/schema';
import { MeasurementPointRow } from './MeasurementPointRow';

const noReadings: ReturnType<typeof selectReadings> = {};

/** The measuring points of an asset, each with the value that was read for the open order. */
export function MeasurementPointsScreen() {
  const { assetId, isAssetBrowser = false, isLocked = false } = useRouteParams(ERoute.MEASUREMENT_POINTS);
  const { goBack } = useNavigation();
  const points = useSelector((state: RootState) => selectMeasuringByAsset(state, assetId));
  const readings = useSelector((state: RootState) => (isAssetBrowser ? noReadings : selectReadings(state)));
  /** What the user has typed or chosen. All other rows show what is stored, also if a sync has just changed that. */
  const [changes, setChanges] = useState<Record<string, string>>({});
  const [isSaving, setSaving] = useState(false);
  const close = useUnsavedInput(Object.keys(changes).length > 0);
  useEffect(() => {
    store.dispatch.measuringDefinitions.getMeasuringDefinitions([assetId]);
  }, [assetId]);
  useEffect(() => {
    store.dispatch.catalog.getCatalogs(points.map(({ CatalogId }) => CatalogId));
  }, [points]);

  async function save() {
    setSaving(true);
    try {
      await store.dispatch.measuringDocuments.addMeasuringDocuments({
        assetId,
        isAssetBrowser,
        form: changes,
      });
      close();
    } catch {
      // The user has been told, and the input stays.
    } finally {
      setSaving(false);
    }
  }

  function change(id: string, value: string) {
    const { [id]: _held, ...others } = changes;
    setChanges(value === (readings[id]?.CapturedValue ?? '') ? others : { ...others, [id]: value });
  }
  return (
    <View style={styles.screen}>
      <KeyboardAwareScrollView>
        <Card dir="column" style={styles.card}>
          {points.map(point => {
            const { MeasuringDefinitionId: id = '' } = point;
            const reading = readings[id];
            const isSent = reading?.CloudStatusControl?.SentToBackend === 'X';
            return (
              <MeasurementPointRow
                key={id}
                point={point}
                value={changes[id] ?? reading?.CapturedValue ?? ''}
                isLocked={isLocked || isSent}
                onChange={value => change(id, value)}
              />
            );
          })}
        </Card>
      </KeyboardAwareScrollView>
      <ActionFooter onCancel={goBack} onSubmit={isLocked ? undefined : save} loading={isSaving} />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  card: { gap: 28, margin: 12, paddingVertical: 20 },
});
