/*
 * Lists two totals below the calendar, the work hours and the other hours. Both come ready to
 * print from `selectTotalTimes`, so nothing is calculated here.
 */
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Row, Text } from '~/components';
import { useTranslation } from '~/i18n';
import { selectTotalTimes } from '../models/times';

/** How long the user has worked on the chosen days, for orders and otherwise. */
export function TimesTotalsFooter() {
  const { t } = useTranslation('screens:Times');
  const { work, other } = useSelector(selectTotalTimes);
  // The two rows are fixed and never change places, so their index can serve as the key.
  const rows = [
    [t('workHours'), work],
    [t('otherHours'), other],
  ];
  return (
    <View style={styles.totals}>
      {rows.map(([label, total], place) => (
        <Row key={place.toString()} justify="space-between">
          <Text type="body2" color="grey700">
            {label}
          </Text>
          <Text type="body2">{total}</Text>
        </Row>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({ totals: { gap: 4, paddingHorizontal: 16, paddingVertical: 10 } });
