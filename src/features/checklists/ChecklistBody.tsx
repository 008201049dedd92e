import { useEffect, useState } from 'react';
import { StyleSheet } from 'react-native';
import { Card, KeyboardAwareScrollView } from '~/components';
import { revealInvalid } from '~/device/focus/fields';
import type { NormalizedChecklist } from '~/models/checklists/document';
import { findShownSections, validateRequiredField } from '~/models/checklists/rules';
import { ChecklistProgress } from './ChecklistProgress';
import { ChecklistSection } from './ChecklistSection';
import type { RequestOwner } from './QuestionRequest';
import type { Answering } from './useAnswers';

interface Props extends Pick<Answering, 'answers' | 'pictures' | 'change'> {
  checklist: NormalizedChecklist;
  /** With this the user can raise requests from bad answers. */
  requests?: RequestOwner;
  isLocked?: boolean;
  /** How often the user has tried to go on although something was missing. */
  attempts?: number;
  /** Finds the questions that hold the user then. */
  findMissing?: typeof validateRequiredField;
}

/** The title of a checklist, its progress and its sections. */
export function ChecklistBody({
  checklist,
  answers,
  isLocked = false,
  attempts = 0,
  findMissing = validateRequiredField,
  ...props
}: Props) {
  const [openKey, setOpenKey] = useState('');
  const [canScroll, setCanScroll] = useState(true);
  const sections = findShownSections(checklist, answers);
  const missing = attempts ? findMissing(checklist, answers) : [];
  const firstMissing = sections.find(({ questions }) =>
    questions.some(({ answerId }) => missing.includes(answerId)),
  )?.key;

  // biome-ignore lint/correctness/useExhaustiveDependencies: only another attempt opens the section
  useEffect(() => {
    if (!attempts) return;
    if (firstMissing) setOpenKey(firstMissing);
    revealInvalid();
  }, [attempts]);

  return (
    <KeyboardAwareScrollView scrollEnabled={canScroll} contentContainerStyle={styles.content}>
      <Card title={checklist.title} icon="rule" iconColor="grey700" titleProps={wrapping} dir="column">
        <ChecklistProgress checklist={checklist} answers={answers} />
      </Card>
      {sections.map(section => (
        <ChecklistSection
          {...props}
          key={section.key}
          section={section}
          answers={answers}
          missing={missing}
          isLocked={isLocked}
          isExpanded={sections.length === 1 || section.key === openKey}
          onPress={() => setOpenKey(section.key === openKey ? '' : section.key)}
          setScrollEnabled={setCanScroll}
        />
      ))}
    </KeyboardAwareScrollView>
  );
}

const wrapping = { numberOfLines: 2 };

const styles = StyleSheet.create({
  content: { gap: 8, padding: 10 },
});
