import { StyleSheet } from 'react-native';
import { useSelector } from 'react-redux';
import { Card, Column, Item, Tag, Text } from '~/components';
import { generateKey } from '~/core/labels';
import { type RootState, store } from '~/core/store';
import { useTranslation } from '~/i18n';
import { getFlattenExtensionFields } from '~/models/assets/extensionFieldValues';
import { selectCurrentTasks } from '~/models/orders/tasks';
import { useCurrentRoute } from '~/routing/useCurrentRoute';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute } from '~/schema';

/**
 * The tasks of the assignment. A press opens a task that has a description, with its whole title. All other texts are shown
 * whole here, since they stand nowhere else.
 */
export function TasksCard() {
  const { t } = useTranslation();
  const { jumpOnStack } = useNavigation();
  const isOpen = useCurrentRoute(ERoute.TASK);
  const selectedId = useSelector((state: RootState) => state.tasks.selectedId);
  const tasks = useSelector(selectCurrentTasks);

  const open = (id: string) => {
    store.dispatch.tasks.setSelectedId(id);
    jumpOnStack(ERoute.TASK);
  };
  return (
    <Card title={t('cards:tasks.title')} icon="clipboard-text" dir="column" disableChildrenPadding>
      {tasks.map(({ TaskId = '', TaskCounter, Title, Description, ...more }) => (
        <Item
          key={TaskId}
          type="navigation"
          onPress={Description ? () => open(TaskId) : undefined}
          focused={isOpen && TaskId === selectedId}
          style={styles.task}
          left={
            <Tag type="contained" color="grey700" background="grey300" style={styles.counter}>
              {generateKey(TaskCounter)}
            </Tag>
          }
        >
          <Column style={styles.text}>
            <Text type="body2" numberOfLines={Description ? 1 : undefined}>
              {Title}
            </Text>
            {getFlattenExtensionFields(more).length > 0 && (
              <Text type="caption" color="grey700">
                {getFlattenExtensionFields(more).join(', ')}
              </Text>
            )}
          </Column>
        </Item>
      ))}
    </Card>
  );
}

const styles = StyleSheet.create({
  task: { minHeight: 40, paddingVertical: 5, paddingHorizontal: 10 },
  counter: { minWidth: 30 },
  text: { flexShrink: 1 },
});
