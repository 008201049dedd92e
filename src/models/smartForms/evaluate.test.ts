/*
 * Builds small smart forms in memory and checks what reading, evaluating, changing and writing
 * their answers gives. Each form goes through `readSmartForm`, so the tests also cover how raw
 * records become conditions, default rules and questions without an input. The helpers keep the
 * records short: sections are named by position, `S0`, `S1` and so on, and questions by their
 * keys. The tables vary one question and leave the rest of the form alone, so a failing row points
 * to one rule. Answers are plain values handed from call to call, and `changeAnswer` gives the
 * next set from an earlier one.
 */
import { expect, test } from 'vitest';
import type { RecordOf } from '~/schema';
import { readSmartForm } from './definition';
import { type Answers, changeAnswer, evaluate, readAnswers, writeAnswers } from './evaluate';

type Question = RecordOf<'SmartFormQuestion'>;
type Section = RecordOf<'SmartFormSection'>;
type Conditions = Question['Conditions'];

/** Each entry of `sections` holds the questions of one section, by their ids. */
function formOf(sections: Record<string, Question>[], settings: Section[] = [], ScoringMethod?: string) {
  // The settings are spread last, so they can add conditions to a section and also replace its
  // `QuestionIds`, as the test with malformed records does.
  const records = sections.map((questions, index) => ({
    SectionId: `S${index}`,
    QuestionIds: Object.keys(questions).map(QuestionId => ({ QuestionId })),
    ...settings[index],
  }));
  // All sections are merged into one record of questions. An id must therefore be used once per
  // form, or the later question would replace the earlier one.
  const questions = Object.entries(Object.assign({}, ...sections) as Record<string, Question>);
  // A question is a single choice with the option `x` unless it says otherwise. The option
  // matters: a choice without options counts as unanswerable, and `Required` would then have no
  // effect.
  return readSmartForm(
    { SmartFormId: 'F', Items: records.map(({ SectionId }) => ({ SectionId })), ScoringMethod },
    {
      sections: Object.fromEntries(records.map(record => [record.SectionId, record])),
      questions: Object.fromEntries(
        questions.map(([QuestionId, question]) => [
          QuestionId,
          { QuestionId, QuestionType: 'SINGLE_CHOICE', AnswerOptions: [{ AnswerId: 'x' }], ...question },
        ]),
      ),
      evaluationTypes: { SAFE: { Descriptions: [{ Language: 'EN', Text: 'Safety' }] } },
    },
  );
}

const given = (answers: Record<string, string>): Answers =>
  Object.fromEntries(Object.entries(answers).map(([id, value]) => [id, { Values: [value] }]));

/**
 * Gives one string per shown section. A hidden section has no entry, while a shown section without
 * shown questions gives an empty string, so `['', 'defect praise']` means two shown sections.
 */
const shownIn = (form: ReturnType<typeof formOf>, answers: Answers) =>
  evaluate(form, answers).sections.map(({ questions }) => questions.map(({ id }) => id).join(' '));

/**
 * Without a `SectionId` the question is looked up in the section that holds the condition. A
 * question of another section is found only if that section is named.
 */
const is = (QuestionId: string, Value: string, SectionId?: string) => ({
  QuestionId,
  SectionId,
  Value,
  CompareValue: '1',
});
const isNot = (...given: Parameters<typeof is>) => ({ ...is(...given), CompareValue: '2' });
const [HIDE, SET, SHOW] = ['1', '2', '3'];

// Each row has the conditions of B and the ids then shown in the first section, with A answered
// `yes` and C answered `c`. In "all of two" the comparison of C with `x` fails, so B is hidden,
// while "any of two" is content with A. In the last row the conditions are cut off at the default
// answer, so the HIDE before it decides and the SHOW behind it has no say.
test.each<[string, Conditions, string]>([
  ['none', undefined, 'A B'],
  ['show', [{ Action: SHOW, ParametersMatchType: 'All', Parameters: [is('A', 'yes')] }], 'A B'],
  ['hide', [{ Action: HIDE, ParametersMatchType: 'All', Parameters: [is('A', 'yes')] }], 'A'],
  ['not equal', [{ Action: SHOW, ParametersMatchType: 'All', Parameters: [isNot('A', 'yes')] }], 'A'],
  [
    'all of two',
    [{ Action: SHOW, ParametersMatchType: 'All', Parameters: [is('A', 'yes'), is('C', 'x', 'S1')] }],
    'A',
  ],
  [
    'any of two',
    [{ Action: SHOW, ParametersMatchType: 'Any', Parameters: [is('A', 'yes'), is('C', 'x', 'S1')] }],
    'A B',
  ],
  [
    'an answer elsewhere',
    [{ Action: SHOW, ParametersMatchType: 'Any', Parameters: [is('C', 'c', 'S1')] }],
    'A B',
  ],
  ['an unknown question', [{ Action: SHOW, ParametersMatchType: 'Any', Parameters: [is('X', 'x')] }], 'A'],
  [
    'the last one decides',
    [
      { Action: HIDE, ParametersMatchType: 'All', Parameters: [is('A', 'yes')] },
      { Action: SHOW, ParametersMatchType: 'All', Parameters: [is('A', 'yes')] },
    ],
    'A B',
  ],
  [
    'one behind a default answer',
    [
      { Action: HIDE, ParametersMatchType: 'All', Parameters: [is('A', 'yes')] },
      { Action: SET, ParametersMatchType: 'All', Parameters: [is('A', 'yes')] },
      { Action: SHOW, ParametersMatchType: 'All', Parameters: [is('A', 'yes')] },
    ],
    'A',
  ],
])('a question with a condition: %s', (_, Conditions, shown) => {
  // `HideQuestion` is set in every row, yet B is shown in the row without conditions. Only the
  // conditions decide.
  const form = formOf([{ A: {}, B: { Conditions, HideQuestion: true } }, { C: {} }]);
  expect(shownIn(form, given({ A: 'yes', C: 'c' }))[0]).toBe(shown);
});

/**
 * Has nothing but conditions, so the same object can serve as the settings of a section.
 */
const whileEqual = (id: string, value: string, section?: string): Question => ({
  Conditions: [{ Action: SHOW, ParametersMatchType: 'All', Parameters: [is(id, value, section)] }],
});

test('an answer counts only while its question is shown', () => {
  // `size` stands before `kind`, on which it depends, so the order of the sections must not
  // matter. It is required and gets no answer, which keeps the form incomplete for as long as it
  // is shown.
  const size = { ...whileEqual('kind', 'leak', 'S1'), Required: true };
  const form = formOf(
    [{ size }, { defect: {}, kind: whileEqual('defect', 'yes'), praise: {} }, { repair: {} }],
    [{}, {}, whileEqual('kind', 'leak', 'S1') as Section],
  );
  const answers = given({ defect: 'yes', kind: 'leak', praise: '-' });
  expect(shownIn(form, answers)).toEqual(['size', 'defect kind praise', 'repair']);
  expect(evaluate(form, answers).isComplete).toBe(false);

  // The answer `no` hides `kind`. Its answer `leak` then no longer counts, which hides `size` and
  // the whole section of `repair` as well. With `size` gone, nothing required is missing.
  const corrected = changeAnswer(form, answers, 'defect', { Values: ['no'] });
  expect(shownIn(form, corrected)).toEqual(['', 'defect praise']);
  expect(evaluate(form, corrected).isComplete).toBe(true);
  // The form shows the same when it is opened again.
  expect(shownIn(form, readAnswers(writeAnswers(form, corrected, false)))).toEqual(shownIn(form, corrected));
});

test('sections that refer to each other in a circle are hidden until something shows them', () => {
  const form = formOf(
    [{ A: {} }, { B: {} }],
    [whileEqual('B', 'yes', 'S1') as Section, whileEqual('A', 'yes', 'S0') as Section],
  );
  expect(shownIn(form, {})).toEqual([]);
  // An answer to A is not enough. Its section waits for B, which has no answer, and while that
  // section is hidden the answer to A doesn't count for the other one.
  expect(shownIn(form, given({ A: 'yes' }))).toEqual([]);
});

test('what is malformed is left out, and the rest works', () => {
  // The `null` fails when the ids are listed, and `gone` fails later, when its record is looked
  // up. Each is dropped alone, so A survives.
  const broken = { QuestionIds: [{ QuestionId: 'A' }, null, { QuestionId: 'gone' }], Conditions: null };
  const form = formOf([{ A: { AnswerOptions: null, Validations: null } as never }], [broken as never]);
  // Here even the record of sections is missing. The failed lookup is caught for that one item, so
  // nothing is added and nothing is thrown.
  form.sections.push(...readSmartForm({ Items: [{ SectionId: 'gone' }] }, {} as never).sections);
  expect(shownIn(form, {})).toEqual(['A']);
});

/**
 * The choice `bad` is rated `nok`, and `nok` is among the ratings that need a comment, so `bad`
 * becomes a commented choice.
 */
const rated: Question = {
  Validations: [{ AnswerId: 'bad', Value: 'nok' }],
  IsCommentMandatory: true,
  CommentMandatoryValues: ['nok'],
};

const repeating = (...types: string[]): Question => ({
  QuestionType: 'REPEATER_FIELD',
  RepeatedQuestions: types.map(QuestionType => ({ QuestionType })),
});

// Each row expects the status, `isComplete` and the stored `Validity`. The first two can differ:
// an optional question without an answer gives `DONE` but isn't complete. A required question
// without an input holds up neither. `'0'` is an answer, but an empty text or a repeater entry of
// empty texts is not.
test.each<[string, Question, Answers[string], [string, boolean, number | null]]>([
  ['required', { Required: true }, {}, ['IN_PROGRESS', false, null]],
  ['required and empty', { Required: true }, { Values: [''] }, ['IN_PROGRESS', false, null]],
  ['required and zero', { Required: true }, { Values: ['0'] }, ['DONE', true, 2]],
  ['of an unknown kind', { Required: true, QuestionType: 'SOUND' }, {}, ['DONE', true, null]],
  ['a choice without choices', { Required: true, AnswerOptions: [] }, {}, ['DONE', true, null]],
  ['optional', {}, {}, ['DONE', false, null]],
  ['optional and answered', {}, { Values: ['x'] }, ['DONE', true, 2]],
  ['bad without its comment', { ...rated, Required: true }, { Values: ['bad'] }, ['IN_PROGRESS', false, 4]],
  [
    'bad with a comment',
    { ...rated, Required: true },
    { Values: ['bad'], Comment: 'Rust' },
    ['DONE', true, 4],
  ],
  ['a repeater without fields', { Required: true, ...repeating() }, {}, ['DONE', true, null]],
  [
    'a repeater whose fields have no input there',
    { Required: true, ...repeating('SIGNATURE', 'SINGLE_CHOICE') },
    {},
    ['DONE', true, null],
  ],
  [
    'an entry without any content',
    { Required: true, ...repeating('SIGNATURE', 'NUMBER') },
    { Values: [['', '']] },
    ['IN_PROGRESS', false, null],
  ],
])('the status of a form with a question that is %s', (_, question, answer, expected) => {
  const form = formOf([{ A: question }]);
  const { Status, Answers } = writeAnswers(form, { A: answer }, false);
  expect([Status, evaluate(form, { A: answer }).isComplete, Answers?.[0]?.Validity]).toEqual(expected);
  // The last argument turns `DONE` into `COMPLETED`. It can't finish a form that is still in
  // progress.
  expect(writeAnswers(form, { A: answer }, true).Status).toBe(Status === 'DONE' ? 'COMPLETED' : Status);
});

test('a section that shows no question holds nothing up', () => {
  // With no comparison to fulfil, "Any" doesn't hold, so B stays hidden and its `Required` doesn't
  // count.
  const never = [{ Action: SHOW, ParametersMatchType: 'Any', Parameters: [] }];
  const form = formOf([{ A: { Required: true } }, { B: { Required: true, Conditions: never } }]);
  expect(evaluate(form, given({ A: 'x' }))).toMatchObject({ status: 'DONE', isComplete: true });
});

test('scores are counted by evaluation type', () => {
  const form = formOf(
    [{ A: { EvaluationType: 'SAFE' }, B: {} }, { C: { EvaluationType: 'SAFE' } }],
    [],
    'SUM',
  );
  const { scores } = evaluate(form, given({ A: 'x' }));
  // The keys are the translated descriptions, not the ids of the types. A and C share one across
  // two sections, and B, which has no type, is counted under an empty name.
  expect(scores).toEqual({ Safety: { answered: 1, total: 2 }, '': { answered: 0, total: 1 } });
});

/**
 * The rule names no section for A, so it works only for a question in the same section as A.
 */
const defaultFor = (value: string, ...AnswerValue: string[]) => ({
  Action: SET,
  ParametersMatchType: 'All',
  Parameters: [is('A', value)],
  AnswerValue,
});

// Each row has B's values at the start, after A becomes `x`, and after A goes on to `y`. A default
// is taken back when its rule no longer holds: the multiple choice goes from `2` to `2, 1` and
// back to `2`. The single choice ends empty, as its earlier value was replaced.
test.each<[string, Question, (string | undefined)[], string[], string[]]>([
  ['one choice is replaced', { Conditions: [defaultFor('x', '1')] }, ['2'], ['1'], []],
  [
    'each value has its own',
    { Conditions: [defaultFor('x', '1'), defaultFor('y', '2')] },
    ['3'],
    ['1'],
    ['2'],
  ],
  [
    'other choices stay',
    { QuestionType: 'MULTIPLE_CHOICE', Conditions: [defaultFor('x', '1')] },
    ['2'],
    ['2', '1'],
    ['2'],
  ],
  [
    'typed text stays',
    { QuestionType: 'SHORT_TEXT', Conditions: [defaultFor('x', 'new')] },
    ['own'],
    ['own'],
    ['own'],
  ],
])('default answers: %s', (_, question, before, forX, forY) => {
  const form = formOf([{ A: {}, B: question, C: {} }]);
  const start = { B: { Values: before as string[] } };
  const withX = changeAnswer(form, start, 'A', { Values: ['x'] });
  expect(withX.B?.Values).toEqual(forX);
  // Another question doesn't bring back a default that the user has changed.
  const changed = changeAnswer(form, withX, 'B', { Values: ['own choice'] });
  expect(changeAnswer(form, changed, 'C', { Values: ['z'] }).B?.Values).toEqual(['own choice']);
  // Starts from `withX`, where B still has the default, and not from `changed`, where the user has
  // replaced it.
  expect(changeAnswer(form, withX, 'A', { Values: ['y'] }).B?.Values).toEqual(forY);
});

test('a text in place of a number keeps the form open and is never stored', () => {
  const repeated = { QuestionId: '1', QuestionType: 'NUMBER' };
  const form = formOf([
    { A: { QuestionType: 'NUMBER' }, B: { QuestionType: 'REPEATER_FIELD', RepeatedQuestions: [repeated] } },
  ]);
  const write = (degrees: string, rows: string[][]) => {
    const { Status, Answers } = writeAnswers(form, { A: { Values: [degrees] }, B: { Values: rows } }, true);
    return [Status, ...(Answers ?? []).map(({ Values }) => Values)];
  };
  // Neither question is required, and still the unreadable number keeps the form in progress, even
  // when it is to be completed. In a repeater only the bad cell is emptied, so the rows keep their
  // places.
  expect(write('about 20', [['1'], ['2']])).toEqual(['IN_PROGRESS', [], [['1'], ['2']]]);
  expect(write('20', [['1'], ['two']])).toEqual(['IN_PROGRESS', ['20'], [['1'], ['']]]);
  expect(write('20', [['1'], ['2']])).toEqual(['COMPLETED', ['20'], [['1'], ['2']]]);
});
