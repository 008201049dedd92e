/*
 * Renders one section of a checklist as a header that folds its questions in and out. Whether it
 * is open, which answers are missing and what has been answered all come from the parent, so a
 * press or a new answer only calls back and the section is drawn again from new props. Answers,
 * pictures and missing questions are all looked up by a question's `answerId`.
 */
import { StyleSheet, View } from 'react-native';
import { Icon, Row, Text } from '~/components';
import { ChecklistQuestion } from '~/components/checklist/ChecklistQuestion';
import { theme } from '~/components/theme';
import { Description } from '~/kit';
import type { ChecklistSection as Section } from '~/models/checklists/document';
import { getSectionStatus } from '~/models/checklists/rules';
import { CheckListStatus } from '~/schema';
import { QuestionRequest, type RequestOwner } from './QuestionRequest';
import type { Answering } from './useAnswers';

interface Props extends Pick<Answering, 'answers' | 'pictures' | 'change'> {
  section: Section;
  /** The questions without which the user can't go on. */
  missing: string[];
  isLocked: boolean;
  isExpanded: boolean;
  /**
   * Without this, no question offers a request.
   */
  requests?: RequestOwner;
  onPress: () => void;
  /**
   * Handed to each question, so that it can stop the list around the sections from scrolling and
   * let it go on again.
   */
  setScrollEnabled: (isEnabled: boolean) => void;
}

const { COMPLETED, COMPLETED_WITH_ERRORS } = CheckListStatus;

/** A section of a checklist. A press on its title shows its questions. */
export function ChecklistSection({ section, answers, pictures, change, missing, ...props }: Props) {
  const { isLocked, isExpanded, requests, onPress, setScrollEnabled } = props;
  const { title, description, questions } = section;
  // A section with errors counts as complete as well: its icon is the same check mark, since the
  // errors concern the answers and not whether they were given.
  const isComplete = [COMPLETED, COMPLETED_WITH_ERRORS].includes(getSectionStatus(section, answers));
  // One missing question is enough to mark the header, so the user can find it while the section
  // is folded. Red then takes precedence over the colour for a complete section.
  const isMissing = questions.some(({ answerId }) => missing.includes(answerId));
  // The description stays visible when the section is folded; only the questions depend on
  // `isExpanded`. They are unmounted on folding, so what must outlast that has to be in the
  // answers.
  return (
    <View style={styles.section}>
      <Row
        role="button"
        aria-expanded={isExpanded}
        aria-invalid={isMissing}
        onPress={onPress}
        style={styles.header}
      >
        <Icon
          name={isComplete ? 'check-circle' : 'circle-outline'}
          color={isMissing ? 'red500' : isComplete ? 'main' : 'grey500'}
        />
        <Text style={styles.title}>{title}</Text>
        <Icon name={isExpanded ? 'keyboard-arrow-down' : 'keyboard-arrow-up'} color="grey700" />
      </Row>
      {!!description && (
        <View style={styles.description}>
          <Description>{description}</Description>
        </View>
      )}
      {isExpanded &&
        questions.map(question => (
          <View key={question.answerId} style={styles.question}>
            <ChecklistQuestion
              question={question}
              answer={answers[question.answerId]}
              picture={pictures[question.answerId]}
              isMissing={missing.includes(question.answerId)}
              isLocked={isLocked}
              onChange={change}
              setScrollEnabled={setScrollEnabled}
            />
            {requests && (
              <QuestionRequest question={question} answer={answers[question.answerId]} {...requests} />
            )}
          </View>
        ))}
    </View>
  );
}

const styles = StyleSheet.create({
  section: { borderRadius: 4, backgroundColor: theme.colors.white },
  header: { gap: 10, minHeight: 48, padding: 10 },
  title: { flex: 1 },
  description: { paddingHorizontal: 10, paddingBottom: 10 },
  question: { padding: 10, borderTopWidth: 1, borderColor: theme.colors.grey300 },
});
