import { numberOf } from '~/core/helpers/numbers';
import { CheckListStatus, type RecordOf, ValidationSeverity } from '~/schema';
import { type FindAnswer, keepShown } from '../shownQuestions';
import {
  type ChecklistQuestion,
  type ChecklistSection,
  type Condition,
  contentOf,
  type NormalizedChecklist,
} from './document';
import { findAnswerError } from './limits';

/** The answers by the ids of their questions. */
export type ChecklistAnswers = NonNullable<RecordOf<'CheckListData'>['Answers']>;
type Answer = ChecklistAnswers[string];

const { IN_PROGRESS, COMPLETED, COMPLETED_WITH_ERRORS, FAILED } = CheckListStatus;
const { OK, NOK, NA } = ValidationSeverity;

export const isAnswered = ({ Values }: Answer = {}) => Values?.some(value => value !== '') === true;

const holds = ({ answerId, isUnequal, values }: Condition, find: FindAnswer<Answer>) => {
  if (!answerId) return true;
  const given = find(answerId)?.Values ?? [];
  return (given.length ? given : ['']).some(value => values.includes(String(value))) !== isUnequal;
};

/**
 * Whether a question is shown: one of its conditions is enough. In a template, conditions whose parent has no answer
 * don't count.
 */
function checkCondition(
  { conditions, templateSectionId }: ChecklistQuestion,
  find: FindAnswer<Answer>,
): boolean {
  const isGiven = (id: string) => {
    const { Values } = find(id) ?? {};
    return Values !== undefined && Values[0] !== '';
  };
  const counted = templateSectionId
    ? conditions.filter(({ answerId }) => !answerId || isGiven(answerId))
    : conditions;
  return !conditions.length || counted.some(condition => holds(condition, find));
}

const checkSectionCondition = ({ sectionConditions }: ChecklistSection, find: FindAnswer<Answer>): boolean =>
  !sectionConditions.length || sectionConditions.some(condition => holds(condition, find));

/** The sections that are shown, with the questions that are shown. */
export const findShownSections = ({ sections }: NormalizedChecklist, answers: ChecklistAnswers) =>
  keepShown(sections, answers, {
    idOf: ({ answerId }) => answerId,
    showsSection: checkSectionCondition,
    showsQuestion: checkCondition,
  });

const findAnswerable = (sections: ChecklistSection[]) =>
  sections.flatMap(({ questions }) => questions).filter(({ isUnanswerable }) => !isUnanswerable);

/** What the chosen options stand for. */
export const getSeverities = ({ options }: ChecklistQuestion, answer: Answer = {}): ValidationSeverity[] =>
  options.flatMap(({ value, severity }) => (severity && answer.Values?.includes(value) ? severity : []));

/** Rates an answer. In a strict check, a question without an answer has failed, even if it isn't required. */
export function getAnswerValidity(
  question: ChecklistQuestion,
  answer: Answer = {},
  isStrict = false,
): number {
  const { required, redFlag, options } = question;
  const isGiven = isAnswered(answer);
  if (isStrict && !isGiven) return FAILED;
  const unrated = required ? IN_PROGRESS : COMPLETED;
  if (options.some(({ severity }) => severity)) {
    const chosen = getSeverities(question, answer);
    if (chosen.includes(NOK)) return redFlag ? FAILED : COMPLETED_WITH_ERRORS;
    return chosen.some(severity => severity === OK || severity === NA) ? COMPLETED : unrated;
  }
  if (!isGiven) return unrated;
  if (!findAnswerError(question, answer.Values?.[0])) return COMPLETED;
  return redFlag ? FAILED : COMPLETED_WITH_ERRORS;
}

/** The status that follows from the ratings of all answers. */
export function getAnswerStatus(validities: (number | undefined)[]): CheckListStatus {
  for (const status of [FAILED, IN_PROGRESS, COMPLETED_WITH_ERRORS])
    if (validities.includes(status)) return status;
  return validities.length && validities.every(validity => validity === COMPLETED) ? COMPLETED : IN_PROGRESS;
}

/**
 * How far a section is that `findShownSections` answers: open while none of its questions has an answer. A section without
 * questions is complete, or nobody could ever complete the checklist.
 */
export function getSectionStatus(section: ChecklistSection, answers: ChecklistAnswers): CheckListStatus {
  const questions = findAnswerable([section]);
  if (!questions.length) return COMPLETED;
  if (!questions.some(({ answerId }) => isAnswered(answers[answerId]))) return CheckListStatus.OPEN;
  return getAnswerStatus(questions.map(question => getAnswerValidity(question, answers[question.answerId])));
}

export const isDone = (status?: number) => Number(status) >= COMPLETED;

/** Rates the shown questions. The other answers are hidden and don't count. */
export function validateBeforeSubmit(
  checklist: NormalizedChecklist,
  answers: ChecklistAnswers,
  isStrict = false,
): { Answers: ChecklistAnswers; Status: CheckListStatus } {
  const questions = findAnswerable(findShownSections(checklist, answers));
  const rated = questions.map(question => {
    const { Values = [], Comment = '' } = answers[question.answerId] ?? {};
    const Validity = getAnswerValidity(question, answers[question.answerId], isStrict);
    return [question.answerId, { Values, Comment, Validity }] as const;
  });
  return {
    Answers: Object.fromEntries(rated),
    Status: rated.length ? getAnswerStatus(rated.map(([, { Validity }]) => Validity)) : COMPLETED,
  };
}

/** The shown questions that want a number and have another text. Nothing is stored before that is corrected. */
export const findUnreadNumbers = (checklist: NormalizedChecklist, answers: ChecklistAnswers): string[] =>
  findAnswerable(findShownSections(checklist, answers))
    .filter(({ type, answerId }) => {
      const [text] = answers[answerId]?.Values ?? [];
      return contentOf[type] === 'number' && text && Number.isNaN(numberOf(text));
    })
    .map(({ answerId }) => answerId);

/** Whether nothing is left that would hold a gate. */
export const isPassed = (checklist: NormalizedChecklist, answers: ChecklistAnswers) =>
  [COMPLETED, COMPLETED_WITH_ERRORS].includes(validateBeforeSubmit(checklist, answers, true).Status) &&
  !findUnreadNumbers(checklist, answers).length;

/** The shown questions that hold a gate: those without an answer, and red flags with a bad one. */
export function validateRequiredField(checklist: NormalizedChecklist, answers: ChecklistAnswers): string[] {
  const { Answers } = validateBeforeSubmit(checklist, answers, true);
  const held = Object.keys(Answers).filter(id =>
    [IN_PROGRESS, FAILED].includes(Answers[id]?.Validity ?? FAILED),
  );
  return [...held, ...findUnreadNumbers(checklist, answers)];
}
