import { useEffect } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Card, Row, Tag, Text } from '~/components';
import { ActionFooter } from '~/components/ActionFooter';
import { useNavigation } from '~/components/navigation/useNavigation';
import { type RootState, store } from '~/core/store';
import { selectTask } from '~/models/tasks';
import { readable } from '../OrderBody/DescriptionCard';

/** All that is said about the selected task. */
export function TaskScreen() {
  const { goBack } = useNavigation();
  const { TaskCounter, Title, Description } = useSelector((state: RootState) =>
    selectTask(state, state.tasks.selectedId),
  );
  useEffect(() => () => store.dispatch.tasks.setSelectedId(''), []);
  return (
    <View style={styles.screen}>
      <ScrollView style={styles.scroll} contentContainerStyle={styles.content}>
        <Card dir="column">
          <Row align="flex-start" style={styles.title}>
            {!!TaskCounter && (
              <Tag type="contained" color="black" background="grey300">
                {TaskCounter}
              </Tag>
            )}
            <Text style={styles.text}>{Title}</Text>
          </Row>
          <Text type="body2" style={readable}>
            {Description}
          </Text>
        </Card>
      </ScrollView>
      <ActionFooter onCancel={goBack} />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  /** Ends above the footer. */
  scroll: { marginBottom: 60 },
  content: { padding: 10 },
  title: { gap: 10, marginBottom: 10 },
  text: { flex: 1 },
});
