import { numberOf } from '~/core/helpers/numbers';
import {
  type RecordOf,
  SmartFormAnswerValidity,
  SmartFormStates,
  SmartformQuestionType as Type,
} from '~/schema';
import { type FindAnswer, keepShown } from '../shownQuestions';
import type { Condition, DefaultRule, FormQuestion, FormSection, SmartForm } from './definition';

/** The answer to a question as it is stored. A repeater has a list of texts for each of its entries. */
export interface Answer {
  Values?: (string | string[])[];
  Comment?: string;
  /** When the values and the comment were changed. See `elements.ts`. */
  ValuesTimeStamp?: number;
  CommentTimeStamp?: number;
}

/** The answers by the ids of their questions. */
export type Answers = Record<string, Answer>;

/** What the answers to questions with a picture contain. The picture itself is an attachment. */
export const PICTURE = 'IMAGE';

type Count = { answered: number; total: number };

/** A section as it is shown, and how far it is. */
export interface ShownSection extends Pick<FormSection, 'id' | 'title' | 'questions'> {
  status: SmartFormStates;
  required: Count;
  optional: Count;
  /** By the evaluation type of the questions. Empty unless the form has scores. */
  scores: Record<string, Count>;
}

export interface ShownForm extends Omit<ShownSection, 'id' | 'title' | 'questions'> {
  sections: ShownSection[];
  /** Whether enough is answered to submit the form. */
  isComplete: boolean;
}

const { DONE, IN_PROGRESS, COMPLETED } = SmartFormStates;

const isFilled = (value: string | string[]) => [value].flat().some(text => text !== '');

export const isAnswered = ({ Values }: Answer = {}) => Values?.some(isFilled) === true;

interface TypeRules {
  isNumber: boolean;
  /** What a default does to the answer. It only fills a field in which the user hasn't typed anything. */
  defaults: 'add' | 'replace' | 'fill' | 'nothing';
}

const rulesOf: { readonly [Known in Type]: TypeRules } = {
  SHORT_TEXT: { isNumber: false, defaults: 'fill' },
  LONG_TEXT: { isNumber: false, defaults: 'fill' },
  NUMBER: { isNumber: true, defaults: 'fill' },
  DATE: { isNumber: false, defaults: 'fill' },
  DATE_TIME: { isNumber: false, defaults: 'fill' },
  MULTIPLE_CHOICE: { isNumber: false, defaults: 'add' },
  SINGLE_CHOICE: { isNumber: false, defaults: 'replace' },
  UPLOAD: { isNumber: false, defaults: 'nothing' },
  SIGNATURE: { isNumber: false, defaults: 'nothing' },
  REPEATER_FIELD: { isNumber: false, defaults: 'nothing' },
};

/** Undefined for a type that the app doesn't know. */
const findRules = (type?: Type): TypeRules | undefined => type && rulesOf[type];

const isUnread = (type: Type | undefined, text: string) =>
  findRules(type)?.isNumber && text !== '' && Number.isNaN(numberOf(text));

/** Whether an entry of a repeated group contains a text in place of a number. */
export const hasUnread = (fields: FormQuestion['fields'], entry: string | string[]) =>
  [entry].flat().some((text, index) => isUnread(fields[index]?.type, text));

/** What is stored of an answer: all but the texts that stand where the question wants a number. */
const toStored = ({ type, fields }: FormQuestion, { Values = [] }: Answer = {}): Values =>
  type === Type.REPEATER_FIELD
    ? Values.map(row => [row].flat().map((text, index) => (isUnread(fields[index]?.type, text) ? '' : text)))
    : Values.filter(value => !isUnread(type, String(value)));

/** Whether an answer contains a text in place of a number. The user sees it until it is corrected. */
const lacksNumber = ({ type, fields }: FormQuestion, { Values = [] }: Answer = {}) =>
  Values.some(value =>
    type === Type.REPEATER_FIELD ? hasUnread(fields, value) : isUnread(type, String(value)),
  );

const chose = ({ Values = [] }: Answer = {}, choices: string[]) =>
  choices.length > 0 && Values.some(value => typeof value === 'string' && choices.includes(value));

/** Whether the user has chosen something bad. */
export const isBad = ({ badChoices }: FormQuestion, answer?: Answer) => chose(answer, badChoices);

export const needsComment = ({ commentedChoices }: FormQuestion, answer?: Answer) =>
  chose(answer, commentedChoices);

/** Whether the answer gives a reason for a request. */
export const canRaiseRequest = ({ requestChoices }: FormQuestion, answer?: Answer) =>
  chose(answer, requestChoices);

const isValid = (question: FormQuestion, answer?: Answer) =>
  isAnswered(answer) && (!needsComment(question, answer) || Boolean(answer?.Comment));

function holds({ needsAll, comparisons }: Omit<Condition, 'hides'>, find: FindAnswer<Answer>): boolean {
  const matches = ({ questionId = '', isEqual, value }: Condition['comparisons'][number]) =>
    isEqual !== undefined && chose(find(questionId), [value]) === isEqual;
  return needsAll ? comparisons.every(matches) : comparisons.some(matches);
}

const isShown = ({ condition }: { condition?: Condition }, find: FindAnswer<Answer>) =>
  !condition || holds(condition, find) !== condition.hides;

const findSections = ({ sections }: SmartForm, answers: Answers) =>
  keepShown(sections, answers, {
    idOf: ({ id }: FormQuestion) => id,
    showsSection: isShown,
    showsQuestion: isShown,
  });

/** Whether a question that is shown wants a number and has another text. */
export const hasUnreadNumbers = (form: SmartForm, answers: Answers) =>
  evaluate(form, answers).sections.some(({ questions }) =>
    questions.some(question => lacksNumber(question, answers[question.id])),
  );

/** Tells what the form shows with these answers, and how far it is. */
export function evaluate(form: SmartForm, answers: Answers): ShownForm {
  const sections = findSections(form, answers).map(section =>
    evaluateSection(section, answers, form.hasScoring),
  );
  const isDone = sections.every(({ status }) => status === DONE);
  const scores: ShownForm['scores'] = {};
  for (const section of sections)
    for (const [name, count] of Object.entries(section.scores)) scores[name] = sum([scores[name], count]);
  return {
    sections,
    status: isDone ? DONE : IN_PROGRESS,
    required: sum(sections.map(({ required }) => required)),
    optional: sum(sections.map(({ optional }) => optional)),
    scores,
    // A section with only optional questions needs an answer to one of them.
    isComplete:
      isDone &&
      sections.every(
        ({ required, questions }) =>
          required.total > 0 ||
          questions.every(({ isUnanswerable }) => isUnanswerable) ||
          questions.some(question => isValid(question, answers[question.id])),
      ),
  };
}

function evaluateSection(
  { id, title, questions }: FormSection,
  answers: Answers,
  hasScoring: boolean,
): ShownSection {
  const count = (counted: FormQuestion[]): Count => ({
    total: counted.length,
    answered: counted.filter(({ id }) => isAnswered(answers[id])).length,
  });
  const required = questions.filter(question => question.required);
  const types = hasScoring ? new Set(questions.map(({ evaluationType }) => evaluationType)) : [];
  return {
    id,
    title,
    questions,
    // A section without questions is done, or nobody could ever complete the form.
    status:
      required.every(question => isValid(question, answers[question.id])) &&
      !questions.some(question => lacksNumber(question, answers[question.id]))
        ? DONE
        : IN_PROGRESS,
    required: count(required),
    optional: count(questions.filter(question => !question.required)),
    scores: Object.fromEntries(
      [...types].map(type => [type, count(questions.filter(question => question.evaluationType === type))]),
    ),
  };
}

const sum = (counts: (Count | undefined)[]): Count => ({
  total: counts.reduce((total, count) => total + (count?.total ?? 0), 0),
  answered: counts.reduce((total, count) => total + (count?.answered ?? 0), 0),
});

/**
 * The answers after the user has changed one. This also sets and removes the default answers that depend on it. A
 * default answer changes no others.
 */
export function changeAnswer(form: SmartForm, answers: Answers, id: string, change: Answer): Answers {
  const changed = { ...answers, [id]: { ...answers[id], ...change } };
  const section = form.sections.find(({ questions }) => questions.some(question => question.id === id));
  if (!section || !change.Values) return changed;
  const result = { ...changed };
  const shown = findSections(form, changed).flatMap(({ questions }) => questions.map(({ id }) => id));
  const find = (id: string) => (shown.includes(id) ? changed[id] : undefined);
  for (const question of section.questions) {
    const rules = question.defaultRules.filter(({ comparisons }) =>
      comparisons.some(({ questionId }) => questionId === id),
    );
    if (!rules.length || question.id === id) continue;
    const given = changed[question.id]?.Values ?? [];
    const Values = applyDefaults(question, rules, given, find);
    if (String(Values) !== String(given)) result[question.id] = { ...changed[question.id], Values };
  }
  return result;
}

type Values = NonNullable<Answer['Values']>;

/** Takes the values of the rules that don't hold out of the answer, and adds those of the others. */
function applyDefaults(
  { type }: FormQuestion,
  rules: DefaultRule[],
  given: Values,
  find: FindAnswer<Answer>,
): Values {
  const valuesOf = (isMet: boolean) =>
    rules.filter(rule => holds(rule, find) === isMet).flatMap(({ values }) => values);
  const added = valuesOf(true);
  const dropped = valuesOf(false);
  const rest = given.filter(value => typeof value !== 'string' || !dropped.includes(value));
  const [first] = added;
  if (!first) return rest;
  switch (findRules(type)?.defaults) {
    case 'add':
      return [...new Set([...rest, ...added])];
    case 'replace':
      return [first];
    case 'fill':
      return rest.length ? rest : [first];
    default:
      return rest;
  }
}

/** The times of an answer, as far as it has any. */
const timesOf = ({ ValuesTimeStamp, CommentTimeStamp }: Answer = {}) => ({
  ...(ValuesTimeStamp && { ValuesTimeStamp }),
  ...(CommentTimeStamp && { CommentTimeStamp }),
});

type Stored = Pick<RecordOf<'SmartFormData'>, 'Answers' | 'Status'>;

export const readAnswers = ({ Answers }: Stored): Answers =>
  Object.fromEntries(
    (Answers ?? []).map(({ QuestionId = '', Values, Comment = '', ...more }) => [
      QuestionId,
      { Values: (Values ?? []).filter(isFilled), Comment, ...timesOf(more) },
    ]),
  );

/** The answers to all questions that are shown, as they are stored. */
export function writeAnswers(form: SmartForm, answers: Answers, isSubmitted: boolean): Stored {
  const { sections, status } = evaluate(form, answers);
  return {
    Status: isSubmitted && status === DONE ? COMPLETED : status,
    Answers: sections
      .flatMap(({ questions }) => questions)
      .map(question => ({
        QuestionId: question.id,
        QuestionType: question.type,
        Values: isAnswered(answers[question.id]) ? toStored(question, answers[question.id]) : [],
        Comment: answers[question.id]?.Comment ?? '',
        Validity: getValidity(question, answers[question.id]),
        ...timesOf(answers[question.id]),
      })),
  };
}

function getValidity(question: FormQuestion, answer?: Answer): number | null {
  if (!isAnswered(answer)) return null;
  const hasFailed = isBad(question, answer) || (question.required && !isValid(question, answer));
  return hasFailed ? SmartFormAnswerValidity.FAILED : SmartFormAnswerValidity.COMPLETED;
}
