import { memo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Button, Row, Text } from '~/components';
import { FormInputs } from '~/components/form';
import { ModalDialog } from '~/components/overlays/ModalDialog';
import { RaiseRequestButton } from '~/components/RaiseRequestButton';
import { theme } from '~/components/theme';
import { dateTime } from '~/core/dateTime';
import type { RootState } from '~/core/store';
import { List } from '~/headless/List';
import { useTranslation, writeNumber } from '~/i18n';
import { getLimits, sortPrioMeasurements, thresholdLabel, validateNumber } from '~/models/readings/limits';
import {
  type MeasuringDefinition,
  type MeasuringPoint,
  selectPointCodes,
} from '~/models/readings/measuringDefinitions';

const { Picker, UnitInput } = FormInputs;

interface MeasurementPointRowProps {
  point: MeasuringPoint;
  value: string;
  isLocked: boolean;
  /** Under this key the user can raise a request for the reading. */
  stagingKey?: string;
  onChange: (point: MeasuringDefinition, value: string) => void;
}

/** One measuring point: a number with its limits, or a code to choose. */
export const MeasurementPointRow = memo(function MeasurementPointRow({
  point,
  value,
  isLocked,
  stagingKey,
  onChange,
}: MeasurementPointRowProps) {
  const { Description = '' } = point;
  const codes = useSelector((state: RootState) => selectPointCodes(state, point));
  const error = validateNumber(point, value);
  // A description can be too long for a label.
  const title = <Text type="body2">{Description}</Text>;
  const change = (value: string) => onChange(point, value);
  const input = { 'aria-label': Description, value, onChange: change, disabled: isLocked };
  if (codes.length) {
    // The value may be a number from before the codes arrived, or a code that the office no longer sends.
    const isListed = !value || codes.some(code => code.value === value);
    return (
      <View style={styles.point}>
        {title}
        <Picker {...input} values={isListed ? codes : [...codes, { key: value, value, title: value }]} />
      </View>
    );
  }
  return (
    <View style={styles.point}>
      {title}
      <UnitInput
        {...input}
        unit={point.MeasuringUnit}
        hint={thresholdLabel(point)}
        limits={getLimits(point)}
        error={error ? { message: error } : undefined}
      />
      <Row justify="space-between" style={styles.buttons}>
        {stagingKey ? <RaiseRequestButton stagingKey={stagingKey} assetId={point.ObjectId} /> : <View />}
        <PriorValues of={point} />
      </Row>
    </View>
  );
});

/** A button that shows the earlier readings. */
function PriorValues({ of: { lastValues = [] } }: { of: MeasuringPoint }) {
  const { t } = useTranslation('screens');
  const [isOpen, setOpen] = useState(false);
  if (!lastValues.length) return null;
  const close = () => setOpen(false);
  return (
    <>
      <Button
        type="text"
        icon="info"
        label={t('MeasurementPoints.lastValues')}
        onPress={() => setOpen(true)}
      />
      <ModalDialog
        isVisible={isOpen}
        hide={close}
        title={t('MeasurementPointValuesModal.title')}
        showClose
        disableNavigation
      >
        <List
          data={sortPrioMeasurements(lastValues)}
          keyExtractor={(_, place) => String(place)}
          ItemSeparatorComponent={Line}
          renderItem={({ item: { CapturedValue, Unit, Date: day }, index }) => (
            <Row style={[styles.prior, index > 1 && { opacity: 1 / index }]}>
              <View style={styles.value}>
                <Text>{writeNumber(CapturedValue || 0)}</Text>
              </View>
              <Text style={styles.unit}>{Unit}</Text>
              <View style={styles.date}>
                {/* The office can have stored 0 for a day that isn't known. */}
                <Text>{day ? dateTime(day).toDateFormat() : ''}</Text>
              </View>
            </Row>
          )}
        />
      </ModalDialog>
    </>
  );
}

const Line = () => <View style={styles.line} />;

const styles = StyleSheet.create({
  point: { gap: 4 },
  /** The room around them ends where the field begins. */
  buttons: { flexWrap: 'wrap', zIndex: -1 },
  prior: { gap: 8, paddingVertical: 10 },
  /** Digits on a second line would look like another number. */
  value: { flexShrink: 0, minWidth: '20%' },
  unit: { flex: 1 },
  date: { flexShrink: 0 },
  line: { height: StyleSheet.hairlineWidth, backgroundColor: theme.colors.grey300 },
});
