import { useEffect } from 'react';
import { View } from 'react-native';
import { FormInputs, type InputError } from '~/components/form';
import { useTranslation } from '~/i18n';
import { AssessmentType, type RecordOf } from '~/schema';
import { BacklogTaskRow } from '../Details/BacklogTaskRow';
import { byNumber } from '../tasks';

const { RadioSelect } = FormInputs;

interface Props {
  tasks: RecordOf<'WorkOrderTask'>[];
  /** The tasks that belong to other assignments. */
  taken: string[];
  assessmentType: AssessmentType;
  /** The ids of the chosen tasks, given by the form. */
  value?: string[];
  onChange?: (taskIds: string[]) => void;
  onBlur?: () => void;
  error?: InputError;
}

/** The tasks of an assignment: one, several or all, as the organisation plans its work. */
export function BacklogTaskSelector({ tasks, taken, assessmentType, value = [], onChange, ...field }: Props) {
  const { t } = useTranslation('screens:TeamBacklogAssignments');
  const sorted = byNumber(tasks);
  const isSingle = assessmentType === AssessmentType.TASK_LEVEL;

  // Somebody else may take a task while it is chosen here. The user couldn't give it up then.
  const free = value.filter(taskId => !taken.includes(taskId));
  useEffect(() => {
    if (free.length < value.length) onChange?.(free);
  });
  return (
    <View>
      <RadioSelect
        {...field}
        aria-label={t('tasks')}
        isMultiSelect={!isSingle}
        disabled={assessmentType === AssessmentType.ORDER_LEVEL}
        values={sorted.map(({ TaskId = '', Title = '' }) => ({
          key: TaskId,
          value: TaskId,
          title: Title,
          disabled: taken.includes(TaskId),
        }))}
        value={isSingle ? value[0] : value}
        onChange={chosen => onChange?.([chosen ?? []].flat().map(String))}
        LeftComponents={sorted.map(task => <BacklogTaskRow key={task.TaskId} task={task} />)}
      />
    </View>
  );
}
