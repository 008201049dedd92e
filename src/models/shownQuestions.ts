import { groupBy } from '~/core/helpers/lists';

/** Finds the answer to a question. Undefined if there is none, and if the question is hidden. */
export type FindAnswer<Answer> = (questionId: string) => Answer | undefined;

interface Rules<Section, Question, Answer> {
  idOf: (question: Question) => string;
  /** Whether the section's own conditions hold. */
  showsSection: (section: Section, find: FindAnswer<Answer>) => boolean;
  showsQuestion: (question: Question, find: FindAnswer<Answer>) => boolean;
}

/**
 * The sections of a form that are shown, with those of their questions that are shown. This depends on other answers, of
 * which only those to shown questions count. So a corrected answer hides all that followed from it.
 */
export function keepShown<Question extends object, Section extends { questions: Question[] }, Answer>(
  sections: Section[],
  answers: Record<string, Answer>,
  { idOf, showsSection, showsQuestion }: Rules<Section, Question, Answer>,
): Section[] {
  const places = groupBy(
    sections.flatMap(section => section.questions.map(question => ({ section, question }))),
    ({ question }) => idOf(question),
  );
  const decided = new Map<object, boolean>();
  function decide<Part extends object>(part: Part, shows: (part: Part, find: FindAnswer<Answer>) => boolean) {
    if (!decided.has(part)) {
      // Conditions can lead back here in a circle. There the part counts as shown.
      decided.set(part, true);
      decided.set(part, shows(part, find));
    }
    return decided.get(part) === true;
  }
  const isSectionShown = (section: Section) => decide(section, showsSection);
  const isQuestionShown = (question: Question) => decide(question, showsQuestion);
  function find(id: string): Answer | undefined {
    const answer = answers[id];
    const isShown = () =>
      places.get(id)?.some(({ section, question }) => isSectionShown(section) && isQuestionShown(question));
    return answer && isShown() ? answer : undefined;
  }
  return sections
    .filter(isSectionShown)
    .map(section => ({ ...section, questions: section.questions.filter(isQuestionShown) }));
}
