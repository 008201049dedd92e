/*
 * Describes checklists in a short form, with both languages side by side, and turns them into the
 * JSON documents that the app reads. Each checklist yields two things with the same id: a record
 * with its title and type, and a file with its questions in base64. On the way, the texts and
 * settings of questions move into separate tables, and names link them again. Templates are
 * converted in the same way, but into tables of their own. The orders at the end use the
 * checklists by id, for tasks, permits, completion and a listed asset.
 */
import { CheckListBlobType, ChecklistTypes, ValidationSeverity } from '~/schema';
import type { Records } from '../cloud';
import { type Job, ordersOf, planned } from './jobs';
import { LENA } from './people';

/**
 * English first, then German. Both are strings, so swapped texts compile and only show up in the
 * wrong language.
 */
type Words = [english: string, german: string];

/**
 * Makes a question or the place of a template depend on an earlier answer. The parentId must equal
 * the name given to that question, which becomes its key in the store. A question without a name
 * of its own gets one from its position, and that changes when questions are moved.
 */
interface Condition {
  /** The name of a question. */
  parentId: string;
  comparator?: 'unequal';
  /** The first option of a question has the value "0-0", the second one "1-0". */
  values: string[];
}

/**
 * The short form of a question. What write doesn't take out by name goes into the store unchanged,
 * so a field added here reaches the app's document without further code.
 */
interface Question {
  words: Words;
  type: ChecklistTypes;
  /** For the conditions of other questions. */
  name?: string;
  description?: Words;
  /**
   * The order matters: conditions refer to options by position. Options without a severity don't
   * count as good or bad.
   */
  options?: { words: Words; severity?: ValidationSeverity }[];
  required?: boolean;
  /** A bad answer fails the whole checklist. */
  redFlag?: boolean;
  comment?: boolean;
  conditions?: Condition[];
  /**
   * The prefix holds the unit, such as "bar" or "A". A number question may also do without these
   * settings.
   */
  number?: { isFloat: boolean; maxAmountDecimals: number; prefix: string };
  /**
   * With relativeToDate, the lower limit counts minutes back: 10 * 365 * 24 * 60 is 5256000, which
   * is ten years without leap days.
   */
  limits?: { lowerLimit?: number; upperLimit?: number; relativeToDate?: boolean };
}

interface Section {
  /**
   * Also the first part of the names of unnamed questions: the fourth question of "circuit" is
   * called "circuit-4".
   */
  id: string;
  words: Words;
  description?: Words;
  questions: Question[];
}

/** The place of a template in a checklist. */
interface Use {
  /**
   * A key of the templates below. The compiler doesn't check it, since they are a record with
   * plain strings as keys.
   */
  templateId: string;
  /**
   * Must differ for each place within a checklist, since the conditions of the place are stored
   * under it. With the same id twice, the later place would replace the earlier one.
   */
  templateStoreId: string;
  /**
   * They refer to questions of the checklist around the template: "second" is asked in the section
   * "circuit", not in the pump template.
   */
  conditions?: Condition[];
}

interface Checklist {
  id: string;
  type: CheckListBlobType;
  title: string;
  /**
   * Sections and places of templates share one list, so their order here is the order in the
   * document.
   */
  sections: (Section | Use)[];
}

const { OK, NOK, NA } = ValidationSeverity;
/**
 * Yes has to stay first, because YES and NO below stand for the first and the second option.
 */
const yesOrNo: Question['options'] = [
  { words: ['Yes', 'Ja'], severity: OK },
  { words: ['No', 'Nein'], severity: NOK },
];
/**
 * Positions rather than meanings. For the question "kind", YES therefore selects its first option,
 * the radiators. Whoever reorders the options of a question has to adapt the conditions that
 * depend on it.
 */
const [YES, NO] = ['0-0', '1-0'];

const { SINGLE_SELECT, MULTI_SELECT, TEXT, SHORT_TEXT, NUMBER, UPLOAD, SIGNATURE, DATE, DATE_TIME } =
  ChecklistTypes;

/** Sections for which a checklist has several places. */
const templates: Record<string, Section[]> = {
  PUMP: [
    {
      id: 'pump',
      words: ['Pump', 'Pumpe'],
      description: [
        'Listen to it for a minute, with a warm motor.',
        'Eine Minute lang bei warmem Motor hören.',
      ],
      questions: [
        {
          name: 'quiet',
          words: ['Does it run quietly?', 'Läuft sie ruhig?'],
          type: SINGLE_SELECT,
          options: yesOrNo,
        },
        {
          words: ['What do you hear?', 'Was hören Sie?'],
          type: SHORT_TEXT,
          conditions: [{ parentId: 'quiet', values: [NO] }],
        },
        {
          words: ['Is the cable undamaged?', 'Ist das Kabel unbeschädigt?'],
          type: SINGLE_SELECT,
          options: yesOrNo,
          required: true,
          redFlag: true,
        },
      ],
    },
  ],
};

/**
 * For checklists with a single section. They can share the id because each checklist has its own
 * tables. Their unnamed questions are called "all-1", "all-2" and so on.
 */
const all: Pick<Section, 'id' | 'words'> = { id: 'all', words: ['Questions', 'Fragen'] };

const checklists: Checklist[] = [
  {
    id: 'PUMP-CHECK',
    type: CheckListBlobType.CHECKLIST,
    title: 'Pump check',
    sections: [
      {
        ...all,
        questions: [
          {
            words: ['Is the pump tight?', 'Ist die Pumpe dicht?'],
            type: SINGLE_SELECT,
            options: yesOrNo,
            required: true,
            comment: true,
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
    ],
  },
  {
    id: 'HEATING-SERVICE',
    type: CheckListBlobType.CHECKLIST,
    title: 'Service of a heating circuit',
    sections: [
      {
        id: 'circuit',
        words: ['Heating circuit', 'Heizkreis'],
        questions: [
          {
            name: 'kind',
            words: ['What does it heat?', 'Was heizt er?'],
            description: [
              'Some rooms have both. Then choose what the circuit was built for: you find it on the plan beside the ' +
                'distributor, or in the log book of the building. If neither is there, ask the caretaker, and write ' +
                'down what you were told.',
              'Wählen Sie, wofür der Heizkreis gebaut wurde.',
            ],
            type: SINGLE_SELECT,
            options: [
              { words: ['Radiators', 'Heizkörper'] },
              { words: ['Floor', 'Fußboden'] },
              { words: ['Air', 'Luft'] },
              { words: ['Hot water', 'Warmwasser'] },
              { words: ['Something else', 'Etwas anderes'] },
            ],
            required: true,
          },
          {
            name: 'radiators',
            words: ['How many radiators?', 'Wie viele Heizkörper?'],
            type: NUMBER,
            number: { isFloat: false, maxAmountDecimals: 0, prefix: '' },
            limits: { lowerLimit: 1 },
            conditions: [{ parentId: 'kind', values: [YES] }],
          },
          {
            name: 'pressure',
            words: ['Pressure when cold', 'Druck in kaltem Zustand'],
            type: NUMBER,
            number: { isFloat: true, maxAmountDecimals: 2, prefix: 'bar' },
            limits: { lowerLimit: 1, upperLimit: 2.5 },
            comment: true,
          },
          {
            words: ['Water changed on', 'Wasser gewechselt am'],
            type: DATE,
            // At most ten years ago, and not in the future.
            limits: { lowerLimit: 10 * 365 * 24 * 60, upperLimit: -1, relativeToDate: true },
          },
          { words: ['Switched off at', 'Abgeschaltet um'], type: DATE_TIME },
          {
            name: 'second',
            words: ['Is there a second pump?', 'Gibt es eine zweite Pumpe?'],
            type: SINGLE_SELECT,
            options: [{ words: ['Yes', 'Ja'] }, { words: ['No', 'Nein'], severity: NA }],
          },
        ],
      },
      { templateId: 'PUMP', templateStoreId: 'PUMP-1' },
      {
        templateId: 'PUMP',
        templateStoreId: 'PUMP-2',
        conditions: [{ parentId: 'second', values: [YES] }],
      },
      {
        id: 'end',
        words: ['At the end', 'Zum Schluss'],
        questions: [
          { name: 'plate', words: ['Picture of the gauge', 'Bild des Manometers'], type: UPLOAD },
          { name: 'sign', words: ['Your signature', 'Ihre Unterschrift'], type: SIGNATURE },
          { name: 'remarks', words: ['Remarks', 'Bemerkungen'], type: TEXT },
        ],
      },
    ],
  },
  {
    id: 'ROOF-PERMIT',
    type: CheckListBlobType.WORK_PERMIT,
    title: 'Work on the roof',
    sections: [
      {
        ...all,
        questions: [
          {
            words: ['Is the harness in order?', 'Ist der Auffanggurt in Ordnung?'],
            type: SINGLE_SELECT,
            options: yesOrNo,
            required: true,
            redFlag: true,
          },
          { words: ['Who secures you?', 'Wer sichert Sie?'], type: SHORT_TEXT, required: true },
        ],
      },
    ],
  },
  {
    id: 'HANDOVER',
    type: CheckListBlobType.WORK_COMPLETE,
    title: 'Handover',
    sections: [
      {
        ...all,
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
    ],
  },
  {
    id: 'KEYS',
    type: CheckListBlobType.WORK_COMPLETE,
    title: 'Keys',
    sections: [
      {
        ...all,
        questions: [
          {
            words: ['Who has the keys now?', 'Wer hat jetzt die Schlüssel?'],
            type: SHORT_TEXT,
            required: true,
          },
        ],
      },
    ],
  },
  {
    id: 'SPECIAL-PART',
    type: CheckListBlobType.PRODUCT_FORM,
    title: 'Part from elsewhere',
    sections: [
      {
        ...all,
        questions: [
          { words: ['What is it?', 'Was ist es?'], type: TEXT, required: true },
          { words: ['How many?', 'Wie viele?'], type: NUMBER, required: true },
        ],
      },
    ],
  },
];

/**
 * Sections as the app reads them. `store` holds the settings of the questions, `translations` their texts. The sections
 * refer to both by name.
 */
function containerOf(sections: (Section | Use)[]) {
  // Both tables belong to one call and fill up while the sections are mapped. Names must therefore
  // be unique within a checklist or a template, but the two may use the same names without mixing
  // them up.
  const translations: Record<'en' | 'de', Record<string, string>> = { en: {}, de: {} };
  const store: Record<string, object> = {};
  // Stores a text in both languages and returns its name, so that the text can be entered right
  // where an object needs its id. A name used twice keeps only the later text.
  const named = (name: string, [english, german]: Words) => {
    translations.en[name] = english;
    translations.de[name] = german;
    return name;
  };
  // Returns undefined when there are no words. Spread into an object, that adds nothing, so the
  // description id is left out altogether.
  const described = (name: string, words?: Words) =>
    words && { descriptionTranslationId: named(`${name}-description`, words) };

  // Files the settings and texts of a question under its name and returns only the references for
  // the section.
  function write({ words, type, options = [], limits, description, name = '', ...more }: Question) {
    // Option names count from 1, the values in conditions from 0: the answer "No" of "quiet" has
    // the text "quiet-2" but the value "1-0".
    const rows = options.map(({ words, severity }, row) => ({
      translationId: named(`${name}-${row + 1}`, words),
      severity,
    }));
    // One entry for each option with a severity. For "quiet" that gives OK with "quiet-1" and NOK
    // with "quiet-2"; for "second" only the No counts, with NA.
    const choiceSeverity = rows.flatMap(({ translationId, severity }) =>
      severity ? { severity, translationIds: [translationId] } : [],
    );
    // Limits and severities end up together in the validation. Missing limits add nothing to it,
    // and a question without options gets empty lists.
    store[name] = { ...more, type, optionsSchema: { rows }, validation: { ...limits, choiceSeverity } };
    // One name serves as id, as key of the store and as key of the translations. The description
    // has a key of its own, such as "kind-description".
    return { id: name, storeId: name, translationId: named(name, words), ...described(name, description) };
  }
  return {
    sections: sections.map(section => {
      // A place of a template stays as it is. Its questions are in the templates of the document,
      // and its conditions are also found in the templateStore.
      if ('templateId' in section) return section;
      // The prefix "section-" keeps the title of a section apart from a question of the same name.
      // Further down, the name made from the position comes before the spread, so a name given in
      // the question wins.
      const { id, words, description, questions } = section;
      return {
        id,
        storeId: id,
        translationId: named(`section-${id}`, words),
        ...described(`section-${id}`, description),
        questions: questions.map((question, index) => write({ name: `${id}-${index + 1}`, ...question })),
      };
    }),
    store,
    translations,
  };
}

/**
 * Each document carries all templates, used or not, each with its own store and translations. The
 * templateStore has an entry per place: in HEATING-SERVICE, PUMP-1 gets an empty list of
 * conditions and PUMP-2 the one on "second". Title and type are missing here because they are in
 * the record.
 */
const documentOf = ({ id, sections }: Checklist) => ({
  id,
  ...containerOf(sections),
  templates: Object.fromEntries(
    Object.entries(templates).map(([id, sections]) => [id, containerOf(sections)]),
  ),
  templateStore: Object.fromEntries(
    sections.flatMap(section =>
      'templateId' in section ? [[section.templateStoreId, { conditions: section.conditions ?? [] }]] : [],
    ),
  ),
});

/**
 * btoa takes each character as one byte and throws above 255, so the text is turned into UTF-8
 * first. The "ß" in "Fußboden" becomes two bytes, which a reader has to decode as UTF-8 again.
 */
const base64 = (content: string) => btoa(String.fromCharCode(...new TextEncoder().encode(content)));

/**
 * The file name is the id of the checklist without an extension, and equals the CheckListId of its
 * record. JSON leaves out fields that are undefined, such as the severity of an option without
 * one.
 */
export const checklistFiles = checklists.map(checklist => ({
  containername: 'CheckList',
  path: '',
  filename: checklist.id,
  mimeType: 'application/json',
  base64Data: base64(JSON.stringify(documentOf(checklist))),
}));

/**
 * The same checklist is used for two tasks and for an asset of one order, so its answers can't be
 * told apart by the checklist's id alone.
 */
const jobs: Job[] = [
  {
    number: 6200,
    title: 'Service of the heating circuits in the school',
    description: 'Both circuits start on the roof. The caretaker wants the keys back in the evening.',
    asset: 'SC-ROOF',
    type: 'PM02',
    workType: 'MAINTENANCE',
    tasks: [
      {
        Title: 'Circuit of the old building',
        CheckListIds: ['HEATING-SERVICE'],
        WorkPermitCheckListIds: ['ROOF-PERMIT'],
        WorkPermitSmartFormIds: ['LOCKOUT', 'HOT-WORK'],
        WorkCompleteCheckListIds: ['HANDOVER', 'KEYS'],
      },
      { Title: 'Circuit of the gym', CheckListIds: ['HEATING-SERVICE'] },
    ],
    parts: [{ user: LENA, ...planned(4, '08:00', '12:00') }],
    more: {
      AssetList: [
        {
          AssetListId: 'SC-VENT-2',
          AssetId: 'SC-VENT-2',
          IsConfirmed: true,
          CheckListIds: ['HEATING-SERVICE'],
        },
      ],
    },
  },
];

/**
 * Made from the same list as the files, so each record has its document. SectionCount includes the
 * places of templates: HEATING-SERVICE has 4, two sections and two pumps.
 */
export const checklistRecords: Records = {
  CheckList: checklists.map(({ id, type, title, sections }) => ({
    CheckListId: id,
    CheckListType: type,
    Title: title,
    ExternalId: id,
    IsPublished: true,
    SectionCount: sections.length,
  })),
};
export const checklistOrders = ordersOf(jobs);
