/*
 * Defines smart forms in a compact, nested shape and turns them into flat records that refer to
 * each other by id. `question`, `options` and `when` shorten the definitions in `smartForms`.
 * `forms` then spreads them over three pools: a form lists its sections, a section lists its
 * questions, and both carry the id of their form. The order type `START_UP` links this to the
 * work: its settings hide the reports, and the order at the end has tasks that name the forms. Ids
 * in tasks and conditions are plain strings, so the compiler doesn't notice a wrong one.
 */
import {
  type RecordOf,
  SmartFormAction,
  SmartFormCompareValue,
  SmartFormParametersMatchType,
  SmartFormValidationOption,
  type SmartformQuestionType,
} from '~/schema';
import type { Records } from '../cloud';
import { type Job, ordersOf, planned } from './jobs';
import { LENA } from './people';
import { orderSettings } from './settings';
import { text, Urgency } from './words';

/** The type of orders that begin and end with smart forms. */
const START_UP = 'PM06';

/**
 * A tuple, so that it can be spread into the two parameters of `text`. English comes first.
 */
type Words = [english: string, german: string];
type Question = RecordOf<'SmartFormQuestion'>;
/**
 * Taken from the questions, but sections use the same shape.
 */
type Conditions = NonNullable<Question['Conditions']>;

/**
 * A form with its sections and questions inside it. Their order here becomes the order of the ids
 * in `Items` and `QuestionIds`.
 */
interface Form {
  id: string;
  /**
   * In one language, unlike the titles of sections and questions.
   */
  title: string;
  /** Counts the answers by evaluation type. */
  hasScores?: boolean;
  /**
   * Conditions on a section also set `HideSection` in its record. Those of a single question
   * belong into the question itself.
   */
  sections: { id: string; words: Words; conditions?: Conditions; questions: Question[] }[];
}

/**
 * A question is required unless `more` says otherwise: `more` is spread last, so `optional`
 * replaces the `true` before it.
 */
const question = (
  QuestionId: string,
  words: Words,
  QuestionType: SmartformQuestionType,
  more: Question = {},
): Question => ({ QuestionId, QuestionType, Title: text(...words), Required: true, ...more });

/**
 * Passed as `more`, or spread into it when a question needs other fields too.
 */
const optional = { Required: false };

/**
 * The keys become the answer ids: `{ YES: ['Yes', 'Ja'] }` gives one option with the id `YES`.
 * Conditions and validations compare with these ids and not with the titles. The options keep the
 * order in which they are written, as long as no key is a whole number, because JavaScript puts
 * such keys first. The result is an object with one field, so it can be spread into a question or
 * a repeated field.
 */
const options = (choices: Record<string, Words>) => ({
  AnswerOptions: Object.entries(choices).map(([AnswerId, words]) => ({ AnswerId, Title: text(...words) })),
});

const { HIDE, SHOW, SET_DEFAULT_ANSWER } = SmartFormAction;
const { ALL, ANY } = SmartFormParametersMatchType;
const { IS, IS_NOT } = SmartFormCompareValue;

/** A parameter of a condition: the section, the question, and the answer with which it is compared. */
const when = (
  SectionId: string,
  QuestionId: string,
  Value: string,
  CompareValue: SmartFormCompareValue = IS,
) => ({ SectionId, QuestionId, Value, CompareValue });

/**
 * The answer ids in `Validations` must be the keys given to `options`. `GOOD` counts as `OK` and
 * `BAD` as `NOK`, and `NOK` is also the value listed for the validation ticket. Thus the link from
 * a bad answer to the ticket runs through the validation and not through the answer id.
 */
const choice: Question = {
  ...options({ GOOD: ['Good', 'Gut'], BAD: ['Bad', 'Schlecht'] }),
  Validations: [
    { Id: '1', AnswerId: 'GOOD', Value: SmartFormValidationOption.OK },
    { Id: '2', AnswerId: 'BAD', Value: SmartFormValidationOption.NOK },
  ],
  EvaluationType: 'SAFETY',
  Comment: true,
  CreateValidationTicket: true,
  CreateValidationTicketValues: [SmartFormValidationOption.NOK],
};

/** A bad answer needs a comment. */
const commented: Question = {
  ...choice,
  IsCommentMandatory: true,
  CommentMandatoryValues: [SmartFormValidationOption.NOK],
};

/**
 * Has no validations, so unlike with `choice` neither answer is marked as `OK` or `NOK`.
 */
const yesOrNo = options({ YES: ['Yes', 'Ja'], NO: ['No', 'Nein'] });

/**
 * Conditions name section, question and answer by id, so renaming one means changing them as well.
 * In `HEAT-PUMP`, the answer `OUTSIDE` presets `CONCRETE` as the base, a picture of the type plate
 * hides the serial number, and the cellar section needs both `CELLAR` and connections that aren't
 * `BAD`. The repeated fields are numbered by position, from `HP-ROOMS-1` to `HP-ROOMS-4`, so a new
 * one in the middle shifts the ids after it. The last four forms have one question each: `LOCKOUT`
 * gets the section `LOCKOUT-ALL` and the question `LOCKOUT-1`.
 */
const smartForms: Form[] = [
  {
    id: 'FILTER-FORM',
    title: 'Change of a filter',
    sections: [
      {
        id: 'FILTER-BEFORE',
        words: ['Before', 'Vorher'],
        questions: [
          question('BELT', ['State of the belt', 'Zustand des Riemens'], 'SINGLE_CHOICE', choice),
          question('PRESSURE', ['Pressure drop in Pa', 'Druckverlust in Pa'], 'NUMBER'),
        ],
      },
      {
        id: 'FILTER-AFTER',
        words: ['After', 'Nachher'],
        questions: [
          question('CHANGED-ON', ['Changed on', 'Gewechselt am'], 'DATE'),
          question('REMARK', ['Remark', 'Bemerkung'], 'LONG_TEXT', optional),
        ],
      },
    ],
  },
  {
    id: 'HEAT-PUMP',
    title: 'Start-up of a heat pump',
    hasScores: true,
    sections: [
      {
        id: 'HP-PLACE',
        words: ['The place', 'Der Aufstellort'],
        questions: [
          question('HP-WHERE', ['Where does it stand?', 'Wo steht sie?'], 'SINGLE_CHOICE', {
            ...options({ OUTSIDE: ['Outside', 'Im Freien'], CELLAR: ['In the cellar', 'Im Keller'] }),
            Description: text(
              'The <b>outdoor unit</b> counts. See the plan in the switch cabinet.',
              'Es zählt das <b>Außengerät</b>. Der Plan liegt im Schaltschrank.',
            ),
          }),
          question('HP-BASE', ['What does it stand on?', 'Worauf steht sie?'], 'SINGLE_CHOICE', {
            ...options({ CONCRETE: ['Concrete', 'Beton'], RAILS: ['Rails', 'Schienen'] }),
            Conditions: [
              {
                ConditionId: 'HP-BASE-1',
                Action: SET_DEFAULT_ANSWER,
                ParametersMatchType: ALL,
                Parameters: [when('HP-PLACE', 'HP-WHERE', 'OUTSIDE')],
                AnswerValue: ['CONCRETE'],
              },
            ],
          }),
          question('HP-TIGHT', ['Connections of the refrigerant', 'Kältemittelanschlüsse'], 'SINGLE_CHOICE', {
            ...commented,
          }),
          question('HP-PLATE', ['Type plate', 'Typenschild'], 'UPLOAD', optional),
          question('HP-SERIAL', ['Serial number', 'Seriennummer'], 'SHORT_TEXT', {
            ...optional,
            Conditions: [
              {
                ConditionId: 'HP-SERIAL-1',
                Action: HIDE,
                ParametersMatchType: ANY,
                Parameters: [when('HP-PLACE', 'HP-PLATE', 'IMAGE')],
              },
            ],
          }),
        ],
      },
      {
        id: 'HP-CELLAR',
        words: ['The cellar', 'Der Keller'],
        conditions: [
          {
            ConditionId: 'HP-CELLAR-1',
            Action: SHOW,
            ParametersMatchType: ALL,
            Parameters: [when('HP-PLACE', 'HP-WHERE', 'CELLAR'), when('HP-PLACE', 'HP-TIGHT', 'BAD', IS_NOT)],
          },
        ],
        questions: [
          question('HP-DRAIN', ['Is there a drain?', 'Gibt es einen Ablauf?'], 'SINGLE_CHOICE', yesOrNo),
        ],
      },
      {
        id: 'HP-RUN',
        words: ['The first run', 'Der erste Lauf'],
        questions: [
          question('HP-FLOW', ['Flow temperature in °C', 'Vorlauftemperatur in °C'], 'NUMBER', {
            EvaluationType: 'FUNCTION',
          }),
          question('HP-MODES', ['What did you test?', 'Was haben Sie geprüft?'], 'MULTIPLE_CHOICE', {
            ...options({
              HEATING: ['Heating', 'Heizen'],
              WATER: ['Hot water', 'Warmwasser'],
              COOLING: ['Cooling', 'Kühlen'],
              NIGHT: ['Night mode', 'Nachtbetrieb'],
              DEFROST: ['Defrosting', 'Abtauen'],
              ALARM: ['Alarm', 'Störmeldung'],
            }),
            EvaluationType: 'FUNCTION',
          }),
          question('HP-ROOMS', ['Rooms', 'Räume'], 'REPEATER_FIELD', {
            ...optional,
            RepeatedQuestions: [
              { QuestionType: 'SHORT_TEXT', Title: text('Room', 'Raum'), isMandatory: true },
              { QuestionType: 'NUMBER', Title: text('Temperature in °C', 'Temperatur in °C') },
              {
                QuestionType: 'SINGLE_CHOICE',
                Title: text('Valve', 'Ventil'),
                ...options({ OPEN: ['Open', 'Offen'], HALF: ['Half open', 'Halb offen'] }),
              },
              { QuestionType: 'NUMBER', Title: text('Humidity in %', 'Feuchte in %') },
            ].map((field, index) => ({ RepeatedQuestionId: `HP-ROOMS-${index + 1}`, ...field })),
          }),
          question('HP-SINCE', ['Runs since', 'Läuft seit'], 'DATE_TIME', optional),
          question('HP-SERVICE', ['Next service', 'Nächste Wartung'], 'DATE', optional),
          question('HP-NOTES', ['Notes', 'Notizen'], 'LONG_TEXT', optional),
          question('HP-SIGN', ['Handed over to', 'Übergeben an'], 'SIGNATURE', optional),
        ],
      },
    ],
  },
  {
    id: 'REFRIGERANT',
    title: 'Refrigerant log',
    sections: [
      {
        id: 'REFRIGERANT-ALL',
        words: ['Refrigerant', 'Kältemittel'],
        questions: [question('REFRIGERANT-KG', ['Filled in, in kg', 'Nachgefüllt, in kg'], 'NUMBER')],
      },
    ],
  },
  ...Object.entries<[title: string, ...Words]>({
    LOCKOUT: ['Power is off', 'Who has switched it off?', 'Wer hat abgeschaltet?'],
    'HOT-WORK': ['Permit for soldering', 'Where is the fire extinguisher?', 'Wo steht der Feuerlöscher?'],
    BRIEFING: ['Briefing of the customer', 'Who was there?', 'Wer war dabei?'],
    'TIDY-UP': ['Place left clean', 'Where did the waste go?', 'Wohin kam der Abfall?'],
  }).map(([id, [title, ...words]]) => ({
    id,
    title,
    sections: [
      {
        id: `${id}-ALL`,
        words: ['Questions', 'Fragen'] as Words,
        questions: [question(`${id}-1`, words, 'SHORT_TEXT')],
      },
    ],
  })),
];

/**
 * `HEAT-PUMP` becomes one form, three sections and thirteen questions. Where `hasScores` or
 * `conditions` is left out, the spread adds nothing, so the record lacks these fields altogether.
 * `HideSection` is set together with the conditions, which suits the action `SHOW` of the one
 * section that has any. The evaluation types must include each id that a question names as its
 * `EvaluationType`. In the settings, `orderSettings` has to come first, because the fields after
 * it replace the general ones for this order type.
 */
export const forms: Records = {
  SmartForm: smartForms.map(({ id, title, hasScores, sections }) => ({
    SmartFormId: id,
    Title: title,
    Items: sections.map(section => ({ SectionId: section.id })),
    ...(hasScores && { ScoringMethod: 'COUNT' }),
  })),
  SmartFormSection: smartForms.flatMap(({ id: SmartFormId, sections }) =>
    sections.map(({ id: SectionId, words, conditions, questions }) => ({
      SectionId,
      SmartFormId,
      Title: text(...words),
      QuestionIds: questions.map(({ QuestionId }) => ({ QuestionId })),
      ...(conditions && { Conditions: conditions, HideSection: true }),
    })),
  ),
  SmartFormQuestion: smartForms.flatMap(({ id: SmartFormId, sections }) =>
    sections.flatMap(({ questions }) => questions.map(question => ({ ...question, SmartFormId }))),
  ),
  EvaluationType: [
    { EvaluationTypeId: 'SAFETY', Descriptions: text('Safety', 'Sicherheit') },
    { EvaluationTypeId: 'FUNCTION', Descriptions: text('Function', 'Funktion') },
  ],
  OrderType: [
    {
      OrderType: START_UP,
      Descriptions: text('Start-up', 'Inbetriebnahme'),
      Priorities: [Urgency.NORMAL],
      WorkTypes: ['INSPECTION'],
    },
  ],
  // Its forms take the place of a report.
  WorkOrderSettings: [
    {
      ...orderSettings,
      WorkOrderSettingsId: 'START-UP',
      Title: 'Start-up',
      RelevantOrderTypes: [START_UP],
      ServiceReport: { IsVisible: false },
      DailyServiceReport: { IsVisible: false },
    },
  ],
};

/**
 * The type must be given, since an order without one counts as a repair and would miss the
 * settings above. The priority is left out and becomes `NORMAL`, the one that this order type
 * allows. Both tasks use the form `HEAT-PUMP`, so its answers have to be told apart by task. The
 * part names no tasks, which assigns both to the technician.
 */
const jobs: Job[] = [
  {
    number: 6300,
    title: 'Start up the heat pump of the hotel',
    description: 'The electrician has connected it. The guests of the west wing need hot water by noon.',
    asset: 'HO-HEAT-PUMP',
    type: START_UP,
    workType: 'INSPECTION',
    tasks: [
      {
        Title: 'Solder the last pipes, and start it',
        SmartFormIds: ['HEAT-PUMP'],
        RequiredSmartFormIds: ['REFRIGERANT'],
        WorkPermitSmartFormIds: ['LOCKOUT', 'HOT-WORK'],
        WorkCompleteSmartFormIds: ['BRIEFING', 'TIDY-UP'],
      },
      { Title: 'Set up the second one', SmartFormIds: ['HEAT-PUMP'] },
    ],
    parts: [{ user: LENA, ...planned(5, '08:00', '12:00') }],
  },
];
/**
 * Separate from `forms`, and merged with it in index.ts. The part has no status, so this order
 * adds nothing to the `Status` pool.
 */
export const formOrders = ordersOf(jobs);
