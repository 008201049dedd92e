import { memo, useCallback } from 'react';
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
import { ERoute, type RecordOf } from '~/schema';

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

  const open = useCallback(
    (id: string) => {
      store.dispatch.tasks.setSelectedId(id);
      jumpOnStack(ERoute.TASK);
    },
    [jumpOnStack],
  );
  return (
    <Card title={t('cards:tasks.title')} icon="clipboard-text" dir="column" disableChildrenPadding>
      {tasks.map(task => (
        <TaskRow key={task.TaskId} task={task} isOpen={isOpen && task.TaskId === selectedId} onOpen={open} />
      ))}
    </Card>
  );
}

interface TaskRowProps {
  task: RecordOf<'WorkOrderTask'>;
  isOpen: boolean;
  onOpen: (id: string) => void;
}

/** Drawn again only if something about this task has changed, since an inspection round has hundreds of them. */
const TaskRow = memo(({ task, isOpen, onOpen }: TaskRowProps) => {
  const { TaskId = '', TaskCounter, Title, Description } = task;
  const fields = getFlattenExtensionFields(task);
  return (
    <Item
      type="navigation"
      onPress={Description ? () => onOpen(TaskId) : undefined}
      focused={isOpen}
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
        {fields.length > 0 && (
          <Text type="caption" color="grey700">
            {fields.join(', ')}
          </Text>
        )}
      </Column>
    </Item>
  );
});

const styles = StyleSheet.create({
  task: { minHeight: 40, paddingVertical: 5, paddingHorizontal: 10 },
  counter: { minWidth: 30 },
  text: { flexShrink: 1 },
});
