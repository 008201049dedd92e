import { type RecordOf, SmartFormValidationOption, type SmartformQuestionType } from '~/schema';
import type { Records } from '../cloud';
import { text } from './words';

type Words = [english: string, german: string];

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
