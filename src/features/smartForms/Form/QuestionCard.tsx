/*
 * Draws one question of a form as a card: its title and tags, the input for the answer, a comment
 * field where the question has one, and a notice about requests. Changes of the answer, the
 * picture and the comment leave through the same `onChange`, together with the question's id. The
 * card holds no state, so what it shows follows from its props and, for the notice, from the
 * store.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTranslation } from '~/i18n';
import { Card, Description, Tag, Text, TextArea } from '~/kit';
import type { FormQuestion } from '~/models/smartForms/definition';
import { type Answer, canRaiseRequest, isAnswered, isBad, needsComment } from '~/models/smartForms/evaluate';
import type { AnswerChange, FormContent } from '~/models/smartForms/writeForm';
import { AnswerInput } from './AnswerInput';
import { RequestNotice } from './RequestNotice';

interface Props {
  /** The id of the form's record. */
  formId: string;
  question: FormQuestion;
  answer?: Answer;
  picture?: FormContent['pictures'][string];
  isLocked: boolean;
  /**
   * Takes the id so that one function can serve all cards. It has to stay the same function
   * between renders, because `memo` compares props by identity and a new one would draw every card
   * again.
   */
  onChange: (questionId: string, change: AnswerChange) => void;
}

/** A question with its answer. It is only drawn again when one of them changes, since a form can have hundreds. */
export const QuestionCard = memo(({ formId, question, answer, picture, isLocked, onChange }: Props) => {
  const { t } = useTranslation();
  const { id, title, description, required, evaluationType } = question;
  const change = (change: AnswerChange) => onChange(id, change);
  // Without a title the whole header is left out, including the tag. The asterisk is hidden from
  // screen readers, as the inputs are told themselves whether they are required. RequestNotice
  // reads the store on its own, so a newly raised ticket appears even though no prop of the card
  // changes.
  return (
    <View role="group" aria-label={title}>
      <Card showSeparator={false}>
        {!!title && (
          <View style={styles.header}>
            <Text typography="h7" style={styles.title}>
              {title}
              {required && (
                <Text color="error" aria-hidden>
                  {' *'}
                </Text>
              )}
            </Text>
            {evaluationType ? (
              <Tag {...getTagColors(isAnswered(answer), isBad(question, answer))}>{evaluationType}</Tag>
            ) : (
              !required && <Text typography="caption">{t('screens:SmartForm.optionalTag')}</Text>
            )}
          </View>
        )}
        {!!description && <Description html>{description}</Description>}
        <AnswerInput
          question={question}
          answer={answer}
          picture={picture}
          disabled={isLocked}
          onChange={change}
        />
        {question.hasComment && (
          <TextArea
            label={t('commons:comment')}
            required={needsComment(question, answer)}
            disabled={isLocked}
            value={answer?.Comment}
            onChange={Comment => change({ Comment })}
          />
        )}
        <RequestNotice
          formId={formId}
          questionId={id}
          title={title}
          isOffered={canRaiseRequest(question, answer)}
          isLocked={isLocked}
        />
      </Card>
    </View>
  );
});

/**
 * Without an answer the empty object leaves the tag in its default colours, whatever `isBad` says.
 */
const getTagColors = (isGiven: boolean, isBad: boolean) =>
  isGiven ? { color: 'white', background: isBad ? 'error' : 'primary' } : {};

const styles = StyleSheet.create({
  header: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  title: { flex: 1 },
});
