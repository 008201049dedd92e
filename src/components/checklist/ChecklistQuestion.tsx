import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTranslation } from '~/i18n';
import { Description } from '~/kit';
import type { ChecklistQuestion as Question } from '~/models/checklists/document';
import { findAnswerError } from '~/models/checklists/limits';
import { type ChecklistAnswers, isAnswered } from '~/models/checklists/rules';
import type { AnswerChange } from '~/models/checklists/storeAnswers';
import { TextArea } from '../form/TextArea';
import type { ImageRaw } from '../media/imageRaw';
import { Text } from '../Text';
import { ChecklistAnswerInput } from './ChecklistAnswerInput';

export interface ChecklistQuestionProps {
  question: Question;
  answer?: ChecklistAnswers[string];
  /** The picture or the signature that answers the question. */
  picture?: ImageRaw;
  /** The user has tried to go on, and the question has no answer or one that holds the work. */
  isMissing?: boolean;
  isLocked?: boolean;
  onChange: (answerId: string, change: AnswerChange) => void;
  /** Keeps the screen from scrolling while the user signs. */
  setScrollEnabled?: (isEnabled: boolean) => void;
}

/** A question of a checklist, with its answer and a comment. */
export const ChecklistQuestion = memo(function ChecklistQuestion({
  question,
  isMissing = false,
  onChange,
  ...props
}: ChecklistQuestionProps) {
  const { answer, isLocked } = props;
  const { answerId, title, description, required } = question;
  const { t } = useTranslation();
  const wrong = findAnswerError(question, answer?.Values?.[0]);
  const missing = isAnswered(answer)
    ? t('screens:Checklist.holdsWork')
    : t('validation:mixed.required', { path: title });
  const change = (given: AnswerChange) => onChange(answerId, given);
  return (
    <View style={styles.question}>
      <Text type="body2">
        {title}
        {required && (
          <Text type="body2" color="red500" aria-hidden>
            {' *'}
          </Text>
        )}
      </Text>
      {!!description && <Description>{description}</Description>}
      <ChecklistAnswerInput
        {...props}
        question={question}
        error={wrong ?? (isMissing ? missing : undefined)}
        onChange={change}
      />
      {question.comment && (
        <TextArea
          label={t('screens:Checklist.comment')}
          showCount
          disabled={isLocked}
          value={answer?.Comment}
          onChange={Comment => change({ Comment })}
        />
      )}
    </View>
  );
});

const styles = StyleSheet.create({ question: { gap: 10 } });
