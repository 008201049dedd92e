/*
 * Draws a task as a line of number, duration and optional status, with the title below. The status
 * mark is exported on its own, too, and looks up the name and colour of a status in the store.
 */
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Column, Row, Text } from '~/components';
import type { ThemeColor } from '~/components/theme';
import { dateTime } from '~/core/dateTime';
import { generateKey, getTranslationByDescription } from '~/core/labels';
import type { RootState } from '~/core/store';
import { selectStatusType } from '~/models/types/statusTypes';
import type { RecordOf } from '~/schema';
import { sumTaskDurations } from '../tasks';

/**
 * Without a `status` the row shows no mark; the task selector of the editor uses it that way.
 */
interface Props {
  task: RecordOf<'WorkOrderTask'>;
  status?: string;
  labelColor?: ThemeColor;
}

/** A task with its number and how long it should take. */
export function BacklogTaskRow({ task, status, labelColor = 'black' }: Props) {
  return (
    <Column style={styles.task}>
      <Row style={styles.line}>
        <Text type="caption" color="grey700" style={styles.number}>
          {generateKey(task.TaskCounter)}
        </Text>
        <Text type="caption" color="grey700">
          {dateTime(sumTaskDurations([task])).getTotalDuration()}
        </Text>
        {status && <StatusMark status={status} />}
      </Row>
      <Text type="body2" color={labelColor}>
        {task.Title}
      </Text>
    </Column>
  );
}

/** The name of a status, with a dot in its colour. */
export function StatusMark({ status }: { status: string }) {
  // A status that the store doesn't know is still shown: in black, with its raw value as the name.
  const type = useSelector((state: RootState) => selectStatusType(state, status));
  const color = type?.Color || 'black';
  return (
    <Row style={styles.status}>
      <View style={[styles.dot, { backgroundColor: color }]} />
      <Text type="body2" style={{ color }}>
        {getTranslationByDescription(type?.Descriptions) || status}
      </Text>
    </Row>
  );
}

/**
 * The number grows to take the free width, which pushes duration and status to the right edge. A
 * radius of 5 makes the dot of 10 by 10 a circle.
 */
const styles = StyleSheet.create({
  task: { flex: 1, gap: 2, paddingVertical: 6 },
  line: { flexWrap: 'wrap', columnGap: 12 },
  number: { flexGrow: 1 },
  status: { gap: 6 },
  dot: { width: 10, height: 10, borderRadius: 5 },
});
