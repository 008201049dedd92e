import {
  CheckListBlobType,
  ChecklistTypes,
  type RecordOf,
  SmartFormValidationOption,
  type SmartformQuestionType,
  ValidationSeverity,
} from '~/schema';
import type { Records } from '../cloud';
import { text } from './words';

type Words = [english: string, german: string];

interface Question {
  words: Words;
  type: ChecklistTypes;
  options?: { words: Words; severity?: ValidationSeverity }[];
  required?: boolean;
  /** A bad answer fails the whole checklist. */
  redFlag?: boolean;
  number?: { isFloat: boolean; maxAmountDecimals: number; prefix: string };
  limits?: { lowerLimit?: number; upperLimit?: number };
}

const yesOrNo = [
  { words: ['Yes', 'Ja'], severity: ValidationSeverity.OK },
  { words: ['No', 'Nein'], severity: ValidationSeverity.NOK },
] satisfies Question['options'];

const { SINGLE_SELECT, MULTI_SELECT, TEXT, NUMBER, UPLOAD, SIGNATURE } = ChecklistTypes;

const checklists: { id: string; type: CheckListBlobType; title: string; questions: Question[] }[] = [
  {
    id: 'PUMP-CHECK',
    type: CheckListBlobType.CHECKLIST,
    title: 'Pump check',
    questions: [
      {
        words: ['Is the pump tight?', 'Ist die Pumpe dicht?'],
        type: SINGLE_SELECT,
        options: yesOrNo,
        required: true,
      },
      {
        words: ['Current of the motor', 'Stromaufnahme des Motors'],
        type: NUMBER,
        number: { isFloat: true, maxAmountDecimals: 1, prefix: 'A' },
        limits: { upperLimit: 4 },
      },
      {
        words: ['What did you clean?', 'Was haben Sie gereinigt?'],
        type: MULTI_SELECT,
        options: [{ words: ['Housing', 'Gehäuse'] }, { words: ['Strainer', 'Schmutzfänger'] }],
      },
      { words: ['Picture of the type plate', 'Bild des Typenschilds'], type: UPLOAD },
    ],
  },
  {
    id: 'ROOF-PERMIT',
    type: CheckListBlobType.WORK_PERMIT,
    title: 'Work on the roof',
    questions: [
      {
        words: ['Is the harness in order?', 'Ist der Auffanggurt in Ordnung?'],
        type: SINGLE_SELECT,
        options: yesOrNo,
        required: true,
        redFlag: true,
      },
      { words: ['Who secures you?', 'Wer sichert Sie?'], type: TEXT, required: true },
    ],
  },
  {
    id: 'HANDOVER',
    type: CheckListBlobType.WORK_COMPLETE,
    title: 'Handover',
    questions: [
      {
        words: ['Is the room clean?', 'Ist der Raum sauber?'],
        type: SINGLE_SELECT,
        options: yesOrNo,
        required: true,
      },
      { words: ['Signature of the customer', 'Unterschrift des Kunden'], type: SIGNATURE },
    ],
  },
  {
    id: 'SPECIAL-PART',
    type: CheckListBlobType.PRODUCT_FORM,
    title: 'Part from elsewhere',
    questions: [
      { words: ['What is it?', 'Was ist es?'], type: TEXT, required: true },
      { words: ['How many?', 'Wie viele?'], type: NUMBER, required: true },
    ],
  },
];

/**
 * The checklist as the file that the app reads. `store` holds the settings of the questions, `translations` their
 * texts. The sections refer to both by name.
 */
function documentOf({ id, title, questions }: (typeof checklists)[number]) {
  const translations: Record<'en' | 'de', Record<string, string>> = { en: { title }, de: { title } };
  const named = (name: string, [english, german]: Words) => {
    translations.en[name] = english;
    translations.de[name] = german;
    return name;
  };
  const section = { id: 'all', storeId: 'all', translationId: 'title', questions: [] as object[] };
  const store: Record<string, object> = {};

  questions.forEach(({ words, type, options = [], limits, ...more }, index) => {
    const name = `question-${index + 1}`;
    section.questions.push({ id: name, storeId: name, translationId: named(name, words) });
    const rows = options.map(({ words, severity }, row) => ({
      translationId: named(`${name}-${row + 1}`, words),
      severity,
    }));
    const choiceSeverity = rows.flatMap(({ translationId, severity }) =>
      severity ? { severity, translationIds: [translationId] } : [],
    );
    store[name] = {
      ...more,
      type,
      comment: true,
      optionsSchema: { rows },
      validation: { ...limits, choiceSeverity },
    };
  });
  return { id, sections: [section], templates: {}, templateStore: {}, store, translations };
}

const base64 = (content: string) => btoa(String.fromCharCode(...new TextEncoder().encode(content)));

export const formFiles = checklists.map(checklist => ({
  containername: 'CheckList',
  path: '',
  filename: checklist.id,
  mimeType: 'application/json',
  base64Data: base64(JSON.stringify(documentOf(checklist))),
}));

const question = (
  QuestionId: string,
  words: Words,
  QuestionType: SmartformQuestionType,
  more: RecordOf<'SmartFormQuestion'> = {},
): RecordOf<'SmartFormQuestion'> => ({
  QuestionId,
  SmartFormId: 'FILTER-FORM',
  QuestionType,
  Title: text(...words),
  Required: true,
  ...more,
});

const choice: RecordOf<'SmartFormQuestion'> = {
  AnswerOptions: [
    { AnswerId: 'GOOD', Title: text('Good', 'Gut') },
    { AnswerId: 'BAD', Title: text('Bad', 'Schlecht') },
  ],
  Validations: [
    { Id: '1', AnswerId: 'GOOD', Value: SmartFormValidationOption.OK },
    { Id: '2', AnswerId: 'BAD', Value: SmartFormValidationOption.NOK },
  ],
  EvaluationType: 'SAFETY',
  Comment: true,
  CreateValidationTicket: true,
  CreateValidationTicketValues: [SmartFormValidationOption.NOK],
};

export const forms: Records = {
  CheckList: checklists.map(({ id, type, title, questions }) => ({
    CheckListId: id,
    CheckListType: type,
    Title: title,
    ExternalId: id,
    IsPublished: true,
    QuestionCount: questions.length,
    SectionCount: 1,
  })),
  SmartForm: [
    {
      SmartFormId: 'FILTER-FORM',
      Title: 'Change of a filter',
      Items: [{ SectionId: 'FILTER-BEFORE' }, { SectionId: 'FILTER-AFTER' }],
    },
  ],
  SmartFormSection: [
    {
      SectionId: 'FILTER-BEFORE',
      SmartFormId: 'FILTER-FORM',
      Title: text('Before', 'Vorher'),
      QuestionIds: [{ QuestionId: 'BELT' }, { QuestionId: 'PRESSURE' }],
    },
    {
      SectionId: 'FILTER-AFTER',
      SmartFormId: 'FILTER-FORM',
      Title: text('After', 'Nachher'),
      QuestionIds: [{ QuestionId: 'CHANGED-ON' }, { QuestionId: 'REMARK' }],
    },
  ],
  SmartFormQuestion: [
    question('BELT', ['State of the belt', 'Zustand des Riemens'], 'SINGLE_CHOICE', choice),
    question('PRESSURE', ['Pressure drop in Pa', 'Druckverlust in Pa'], 'NUMBER'),
    question('CHANGED-ON', ['Changed on', 'Gewechselt am'], 'DATE'),
    question('REMARK', ['Remark', 'Bemerkung'], 'LONG_TEXT', { Required: false }),
  ],
  EvaluationType: [{ EvaluationTypeId: 'SAFETY', Descriptions: text('Safety', 'Sicherheit') }],
};
