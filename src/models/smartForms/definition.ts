import { distinct } from '~/core/helpers/lists';
import { getTranslationByDescription } from '~/core/labels';
import { logFailure } from '~/core/log';
import {
  type RecordOf,
  SmartFormAction,
  SmartFormCompareValue,
  SmartFormParametersMatchType,
  SmartFormValidationOption,
  SmartformQuestionType,
} from '~/schema';

type QuestionRecord = RecordOf<'SmartFormQuestion'>;
type SectionRecord = RecordOf<'SmartFormSection'>;
type ConditionRecord = NonNullable<QuestionRecord['Conditions']>[number];
type Options = QuestionRecord['AnswerOptions'];

/** The records that define the forms of an order, by their keys. */
export interface Definitions {
  sections: Record<string, SectionRecord>;
  questions: Record<string, QuestionRecord>;
  evaluationTypes: Record<string, RecordOf<'EvaluationType'>>;
}

/** A comparison of the answer to a question with a value. */
interface Comparison {
  /** Undefined if the form doesn't have the question. It then counts as not answered. */
  questionId?: string;
  /** Undefined for a kind of comparison that the app doesn't know, which never holds. */
  isEqual?: boolean;
  value: string;
}

export interface Condition {
  needsAll: boolean;
  comparisons: Comparison[];
  /** The question or section is shown unless this holds. */
  hides: boolean;
}

/** Answers that are set when another question of the same section gets an answer. */
export interface DefaultRule extends Omit<Condition, 'hides'> {
  values: string[];
}

type Option = { value: string; label: string };

/** An input in the entries of a repeater. */
export interface RepeatedField {
  type: SmartformQuestionType;
  title: string;
  required: boolean;
  options: Option[];
}

export interface FormQuestion {
  id: string;
  type: SmartformQuestionType;
  title: string;
  description: string;
  required: boolean;
  hasComment: boolean;
  /** The choices that need a comment. */
  commentedChoices: string[];
  /** The choices that stand for something bad. */
  badChoices: string[];
  /** The choices after which the user may raise a request. */
  requestChoices: string[];
  options: Option[];
  /** The least and the greatest number that the office expects, if it has named them. Others are accepted, too. */
  limits: (number | undefined)[];
  /** What the question counts for in a form with scores. */
  evaluationType: string;
  condition?: Condition;
  defaultRules: DefaultRule[];
  fields: RepeatedField[];
  /** Whether the form has no input for the answer. Nobody can give it, so it is never missing. */
  isUnanswerable: boolean;
}

export interface FormSection {
  id: string;
  title: string;
  condition?: Condition;
  questions: FormQuestion[];
}

/** A smart form in the user's language. */
export interface SmartForm {
  id: string;
  title: string;
  hasScoring: boolean;
  sections: FormSection[];
}

const { HIDE, SHOW, SET_DEFAULT_ANSWER } = SmartFormAction;

/** The records come from outside. What is missing or malformed is logged and left out, and the rest works. */
export function readSmartForm(form: RecordOf<'SmartForm'>, definitions: Definitions): SmartForm {
  const id = form.SmartFormId ?? '';
  const records = readEach(id, form.Items, ({ SectionId = '' }) => {
    const record = find(definitions.sections, SectionId);
    const listed = readEach(id, record.QuestionIds, ({ QuestionId }) => QuestionId);
    return { ...record, SectionId, questionIds: distinct(listed) };
  });
  /** A question belongs to one section only: the last that lists it. */
  const sectionOf = new Map(
    records.flatMap(({ SectionId, questionIds }) =>
      questionIds.map(question => [question, SectionId] as const),
    ),
  );
  return {
    id,
    title: form.Title ?? '',
    hasScoring: Boolean(form.ScoringMethod),
    sections: readEach(id, records, ({ SectionId, Title, Conditions, questionIds }) => {
      /** Where a parameter names no section, it means the one in which it stands. */
      const locate = (question: string, section?: string) =>
        sectionOf.get(question) === (section || SectionId) ? question : undefined;
      const own = questionIds.filter(question => sectionOf.get(question) === SectionId);
      return {
        id: SectionId,
        title: getTranslationByDescription(Title),
        condition: findVisibility(Conditions, locate),
        questions: readEach(id, own, question =>
          readQuestion(find(definitions.questions, question), definitions, locate),
        ),
      };
    }),
  };
}

type Locate = (questionId: string, sectionId?: string) => string | undefined;

function readQuestion(
  record: QuestionRecord,
  { evaluationTypes }: Definitions,
  locate: Locate,
): FormQuestion {
  const { QuestionId: id = '', QuestionType, Conditions, Validations } = record;
  if (!QuestionType) throw new Error(`The question ${id} has no type.`);
  const choicesRated = (ratings: readonly unknown[]) =>
    (Validations ?? []).flatMap(({ AnswerId, Value }) =>
      AnswerId && ratings.includes(Value) ? AnswerId : [],
    );
  const isUnanswerable = !isAnswerable(record);
  const commentedChoices = record.IsCommentMandatory ? choicesRated(record.CommentMandatoryValues ?? []) : [];
  return {
    id,
    type: QuestionType as SmartformQuestionType,
    title: getTranslationByDescription(record.Title),
    description: getTranslationByDescription(record.Description),
    required: record.Required === true && !isUnanswerable,
    hasComment: Boolean(record.Comment) || commentedChoices.length > 0,
    commentedChoices,
    badChoices: choicesRated([SmartFormValidationOption.NOK]),
    requestChoices: record.CreateValidationTicket
      ? choicesRated(record.CreateValidationTicketValues ?? [])
      : [],
    options: readOptions(record.AnswerOptions),
    limits: [record.LowerLimit, record.UpperLimit],
    evaluationType: getTranslationByDescription(evaluationTypes[record.EvaluationType ?? '']?.Descriptions),
    condition: findVisibility(Conditions, locate),
    defaultRules: (Conditions ?? [])
      .filter(({ Action }) => Action === SET_DEFAULT_ANSWER)
      .map(rule => ({ ...readComparisons(rule, locate), values: (rule.AnswerValue ?? []).map(String) })),
    fields: (record.RepeatedQuestions ?? []).map(field => ({
      type: field.QuestionType as SmartformQuestionType,
      title: getTranslationByDescription(field.Title),
      required: field.isMandatory === true && isFieldAnswerable(field),
      options: readOptions(field.AnswerOptions),
    })),
    isUnanswerable,
  };
}

const { SINGLE_CHOICE, MULTIPLE_CHOICE, LONG_TEXT, SIGNATURE, UPLOAD, REPEATER_FIELD } =
  SmartformQuestionType;

/** Whether the app knows this kind of question, and a choice has something to choose. */
const hasInput = ({
  QuestionType: type,
  AnswerOptions,
}: Pick<QuestionRecord, 'QuestionType' | 'AnswerOptions'>) =>
  Object.values<unknown>(SmartformQuestionType).includes(type) &&
  ((type !== SINGLE_CHOICE && type !== MULTIPLE_CHOICE) || Boolean(AnswerOptions?.length));

const standalone = [LONG_TEXT, SIGNATURE, UPLOAD, REPEATER_FIELD] as const;
type Standalone = (typeof standalone)[number];

/** Whether a question of this kind only stands alone. In the entries of a repeater it has no input. */
export const isStandalone = (type: unknown): type is Standalone => standalone.some(known => known === type);

const isFieldAnswerable = (field: NonNullable<QuestionRecord['RepeatedQuestions']>[number]) =>
  hasInput(field) && !isStandalone(field.QuestionType);

const isAnswerable = (record: QuestionRecord) =>
  hasInput(record) &&
  (record.QuestionType !== REPEATER_FIELD || (record.RepeatedQuestions ?? []).some(isFieldAnswerable));

const readOptions = (options: Options): Option[] =>
  (options ?? []).map(({ AnswerId = '', Title }) => ({
    value: AnswerId,
    label: getTranslationByDescription(Title),
  }));

/** The last condition decides. Those behind one that sets an answer don't count. */
function findVisibility(
  conditions: Omit<ConditionRecord, 'AnswerValue'>[] | null | undefined,
  locate: Locate,
): Condition | undefined {
  const end = (conditions ?? []).findIndex(({ Action }) => Action !== HIDE && Action !== SHOW);
  const counted = (conditions ?? []).slice(0, end < 0 ? undefined : end);
  const last = counted.findLast(condition => isMatchType(condition.ParametersMatchType));
  return last && { ...readComparisons(last, locate), hides: last.Action === HIDE };
}

const equality: { [CompareValue: string]: boolean | undefined } = {
  [SmartFormCompareValue.IS]: true,
  [SmartFormCompareValue.IS_NOT]: false,
};

const isMatchType = (type: unknown) =>
  Object.values(SmartFormParametersMatchType).some(known => known === type);

function readComparisons(
  { ParametersMatchType, Parameters }: Omit<ConditionRecord, 'AnswerValue'>,
  locate: Locate,
) {
  return {
    needsAll: ParametersMatchType === SmartFormParametersMatchType.ALL,
    comparisons: (Parameters ?? []).map(({ QuestionId = '', SectionId, Value, CompareValue }) => ({
      questionId: locate(QuestionId, SectionId),
      isEqual: equality[CompareValue ?? ''],
      value: String(Value ?? ''),
    })),
  };
}

function find<Entry>(records: Record<string, Entry>, id: string): Entry {
  const record = records[id];
  if (!record) throw new Error(`There is no record ${id}.`);
  return record;
}

function readEach<Entry, Result>(
  formId: string,
  entries: Entry[] | null | undefined,
  read: (entry: Entry) => Result,
): Result[] {
  return (Array.isArray(entries) ? entries : []).flatMap(entry => {
    try {
      return [read(entry)];
    } catch (failure) {
      logFailure(`Cannot read a part of the smart form ${formId}: `, failure);
      return [];
    }
  });
}
