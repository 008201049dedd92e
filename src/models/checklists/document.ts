import { logFailure } from '~/core/log';
import { getLanguage } from '~/i18n';
import { ChecklistTypes, type RecordOf, type ValidationSeverity } from '~/schema';

/** When a question or a section is shown, as the document says it. */
interface ConditionEntry {
  parentId?: string;
  /** "unequal", or anything else for equal. */
  comparator?: string;
  values?: string[];
}

/** The settings of a question or a section. */
interface StoreEntry {
  type?: ChecklistTypes;
  required?: boolean;
  redFlag?: boolean;
  comment?: boolean;
  conditions?: ConditionEntry[];
  optionsSchema?: { rows?: { translationId?: string }[] };
  validation?: Limits & {
    choiceSeverity?: { severity?: ValidationSeverity; translationIds?: string[] }[];
  };
  number?: NumberFormat;
}

/** A limit of 0 is none. */
interface Limits {
  lowerLimit?: number | string;
  upperLimit?: number | string;
  /** The limits of a date are minutes from the start of today. */
  relativeToDate?: boolean;
}

interface NumberFormat {
  isFloat?: boolean;
  maxAmountDecimals?: number;
  /** The unit. */
  prefix?: string;
}

interface Named {
  id?: string;
  storeId?: string;
  translationId?: string;
  descriptionTranslationId?: string;
}

interface SectionEntry extends Named {
  questions?: (Named & StoreEntry)[];
  /** Set for the use of a template, which stands for all sections of the template. */
  templateId?: string;
  templateStoreId?: string;
}

/** Sections with their settings and texts: the document itself or one of its templates. */
interface Container {
  sections?: SectionEntry[];
  store?: Record<string, StoreEntry>;
  /** Texts by language and id. */
  translations?: Record<string, Record<string, string>>;
}

/** The file with the questions of a checklist. It comes from outside, so anything in it can be missing. */
export interface ChecklistDefinition extends Container {
  id?: string;
  templates?: Record<string, Container>;
  templateStore?: Record<string, { conditions?: ConditionEntry[] }>;
}

/** When a question or a section is shown. Without a parent it always is. */
export interface Condition {
  /** The id of the answer that decides. */
  answerId?: string;
  isUnequal: boolean;
  values: string[];
}

/** A choice, in the form in which the inputs take it. */
interface Option {
  key: string;
  value: string;
  title: string;
  severity?: ValidationSeverity;
}

export interface ChecklistQuestion {
  id: string;
  /** The key of its answer. Each use of a template has answers of its own. */
  answerId: string;
  /** The use of a template to which it belongs, if any. */
  templateSectionId: string;
  type: ChecklistTypes;
  title: string;
  description: string;
  /** A choice without options, or a kind of question that the app doesn't know. It never counts. */
  isUnanswerable: boolean;
  required: boolean;
  redFlag: boolean;
  comment: boolean;
  conditions: Condition[];
  options: Option[];
  validation?: Limits;
  number: NumberFormat;
}

export interface ChecklistSection {
  /** Unique in the checklist. */
  key: string;
  title: string;
  description: string;
  sectionConditions: Condition[];
  questions: ChecklistQuestion[];
}

/** A checklist as the screens show it: with the sections of its templates, and in the user's language. */
export interface NormalizedChecklist {
  id: string;
  type: string;
  title: string;
  externalId: string;
  sections: ChecklistSection[];
}

/** Reads a checklist's document. What is malformed is logged and left out. */
export const mutateChecklistBlob = (
  id: string,
  definition: ChecklistDefinition,
  { CheckListType = '', Title = '', ExternalId = '' }: RecordOf<'CheckList'>,
): NormalizedChecklist => ({
  id,
  type: CheckListType,
  title: Title,
  externalId: ExternalId,
  sections: readEach(id, definition.sections, entry => normalizeSections(entry, definition)).flat(),
});

function normalizeSections(entry: SectionEntry, definition: ChecklistDefinition): ChecklistSection[] {
  const { templateId, templateStoreId = '' } = entry;
  if (!templateId) return [generateChecklistSection(entry, definition)];
  const template = definition.templates?.[templateId];
  if (!template) throw new Error(`There is no template ${templateId}.`);
  const { conditions } = definition.templateStore?.[templateStoreId] ?? {};
  return readEach(templateId, template.sections, section =>
    generateChecklistSection(section, template, templateStoreId, conditions),
  );
}

function generateChecklistSection(
  { id = '', storeId = '', questions, ...named }: SectionEntry,
  container: Container,
  templateSectionId = '',
  templateConditions: ConditionEntry[] = [],
): ChecklistSection {
  const { store = {}, translations } = container;
  if (!questions) throw new Error(`The section ${id} has no questions.`);
  const translate = getChecklistTranslation(translations);
  const answerIdOf = (name: string) => (templateSectionId ? `${templateSectionId}~${name}` : name);
  /** The parent of a section's condition is a question of the same use of the template, else one of the document. */
  const parentOf = (name: string) => (store[name] ? answerIdOf(name) : name);
  return {
    key: answerIdOf(id),
    title: translate(named.translationId),
    description: translate(named.descriptionTranslationId),
    sectionConditions: [...(store[storeId]?.conditions ?? []), ...templateConditions].map(condition =>
      toCondition(condition, parentOf),
    ),
    questions: readEach(id, questions, entry => {
      const { storeId: name, type: _type, ...given } = entry;
      const settings = name ? store[name] : undefined;
      if (!name || !settings?.type) throw new Error(`The question ${entry.id} has no settings.`);
      const { conditions, validation, number, optionsSchema, ...more } = { ...given, ...settings };
      const rows = optionsSchema?.rows ?? [];
      const isUnanswerable =
        !contentOf[settings.type] || (contentOf[settings.type] === 'choice' && !rows.length);
      return {
        id: entry.id ?? name,
        answerId: answerIdOf(name),
        templateSectionId,
        type: settings.type,
        title: translate(entry.translationId),
        description: translate(entry.descriptionTranslationId),
        isUnanswerable,
        required: more.required === true && !isUnanswerable,
        redFlag: more.redFlag === true,
        comment: more.comment === true,
        conditions: (conditions ?? []).map(condition => toCondition(condition, answerIdOf)),
        options: rows.map(({ translationId = '' }, index) => ({
          key: translationId,
          value: `${index}-0`,
          title: translate(translationId),
          severity: validation?.choiceSeverity?.find(({ translationIds }) =>
            translationIds?.includes(translationId),
          )?.severity,
        })),
        validation: validation ?? undefined,
        number: number ?? {},
      };
    }),
  };
}

/**
 * What the answer to each type of question contains. There is none for a section, and for types that only the back end
 * knows.
 */
export const contentOf: Readonly<
  Record<ChecklistTypes, 'choice' | 'text' | 'number' | 'day' | 'moment' | 'picture' | undefined>
> = {
  [ChecklistTypes.SECTION]: undefined,
  [ChecklistTypes.SINGLE_SELECT]: 'choice',
  [ChecklistTypes.MULTI_SELECT]: 'choice',
  [ChecklistTypes.TEXT]: 'text',
  [ChecklistTypes.SHORT_TEXT]: 'text',
  [ChecklistTypes.NUMBER]: 'number',
  [ChecklistTypes.DATE]: 'day',
  [ChecklistTypes.DATE_TIME]: 'moment',
  [ChecklistTypes.UPLOAD]: 'picture',
  [ChecklistTypes.SIGNATURE]: 'picture',
};

const toCondition = (
  { parentId, comparator, values }: ConditionEntry,
  answerIdOf: (name: string) => string,
): Condition => ({
  answerId: parentId && answerIdOf(parentId),
  isUnequal: comparator === 'unequal',
  values: (values ?? []).map(String),
});

/** Answers a function that finds a text in the user's language, or in the next one that has it. */
export function getChecklistTranslation(translations: Container['translations'] = {}) {
  const language = getLanguage();
  const languages = [language.toLowerCase(), language, 'en', 'de', ...Object.keys(translations)];
  return (id = '') => languages.map(name => translations[name]?.[id]).find(Boolean) ?? '';
}

function readEach<Entry, Result>(id: string, entries: Entry[] = [], read: (entry: Entry) => Result) {
  return entries.flatMap(entry => {
    try {
      return [read(entry)];
    } catch (failure) {
      logFailure(`Cannot read a part of the checklist ${id}: `, failure);
      return [];
    }
  });
}
