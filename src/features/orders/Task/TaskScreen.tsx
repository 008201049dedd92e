/*
 * Shows the task whose id the store holds as selected: its title, its description and, if it has
 * one, its counter as a tag. The screen takes no parameters, so the id has to be set before it
 * opens.
 */
import { useEffect } from 'react';
import { StyleSheet } from 'react-native';
import { useSelector } from 'react-redux';
import { Card, Row, Tag, Text } from '~/components';
import { readable } from '~/components/cards/DescriptionCard';
import { generateKey } from '~/core/labels';
import { type RootState, store } from '~/core/store';
import { selectTask } from '~/models/orders/tasks';
import { ReadingScreen } from '../ReadingScreen';

/** The details of the selected task. */
export function TaskScreen() {
  const { TaskCounter, Title, Description } = useSelector((state: RootState) =>
    selectTask(state, state.tasks.selectedId),
  );
  // The effect does nothing on mount and returns only a cleanup. The id thus stays selected until
  // the screen unmounts, and no later reader finds an old one.
  useEffect(() => () => store.dispatch.tasks.setSelectedId(''), []);
  return (
    <ReadingScreen>
      <Card dir="column">
        <Row align="flex-start" style={styles.title}>
          {!!TaskCounter && (
            <Tag type="contained" color="black" background="grey300">
              {generateKey(TaskCounter)}
            </Tag>
          )}
          <Text style={styles.text}>{Title}</Text>
        </Row>
        <Text type="body2" style={readable}>
          {Description}
        </Text>
      </Card>
    </ReadingScreen>
  );
}

const styles = StyleSheet.create({
  title: { gap: 10, marginBottom: 10 },
  text: { flex: 1 },
});
