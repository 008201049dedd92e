/*
 * Checks how answers decide which questions are shown, how the shown ones are rated and what holds
 * a gate, and then the limits for numbers and dates. The definitions are plain objects that pass
 * through `mutateChecklistBlob`, so the reading of templates, options and conditions is tested
 * along with the rules. The limit tests skip this step and hand their settings straight to
 * `findAnswerError` and `describeLimits`. Relative date limits count from today, so those tests
 * set a fake clock.
 */
import { expect, it, vi } from 'vitest';
import { CheckListStatus, ChecklistTypes } from '~/schema';
import { startApp } from '~tests/app';
import { type ChecklistDefinition, mutateChecklistBlob } from './document';
import { describeLimits, findAnswerError } from './limits';
import {
  type ChecklistAnswers,
  findShownSections,
  getSectionStatus,
  isPassed,
  validateBeforeSubmit,
  validateRequiredField,
} from './rules';

const { SINGLE_SELECT, NUMBER, DATE, TEXT } = ChecklistTypes;
const { OPEN, IN_PROGRESS, COMPLETED, COMPLETED_WITH_ERRORS, FAILED } = CheckListStatus;

const app = await startApp();
await app.stop();

type Settings = NonNullable<ChecklistDefinition['store']>;

/**
 * "yes" is rated good and "no" bad, while "later" has no rating. "gone" is rated but isn't among
 * the options.
 */
const choice: Settings[string] = {
  type: SINGLE_SELECT,
  optionsSchema: { rows: ['yes', 'no', 'later'].map(translationId => ({ translationId })) },
  validation: {
    choiceSeverity: [
      { severity: 'OK', translationIds: ['yes'] },
      { severity: 'NOK', translationIds: ['no', 'gone'] },
    ],
  },
};
/**
 * The values that answers hold for the three options, in the order of the rows.
 */
const [YES, NO, LATER] = ['0-0', '1-0', '2-0'];

const section = (id: string, ids: string[]) => ({
  id,
  storeId: id,
  translationId: id,
  questions: ids.map(storeId => ({ id: storeId, storeId, translationId: storeId })),
});
const read = (definition: ChecklistDefinition) => mutateChecklistBlob('list', definition, { Title: 'List' });
/**
 * Puts all questions into one section, in the order of the store's keys. `validateBeforeSubmit`
 * answers them in this order too.
 */
const withQuestions = (store: Settings) => read({ sections: [section('all', Object.keys(store))], store });
/**
 * A single string becomes a list with one value, as `Values` is always a list.
 */
const give = (answers: Record<string, string | string[]>): ChecklistAnswers =>
  Object.fromEntries(Object.entries(answers).map(([id, value]) => [id, { Values: [value].flat() }]));

it('has own answers for each use of a template, and leaves out what is malformed', () => {
  // "without settings" has no entry in the store, so it is left out. The entry "before" belongs to
  // the section itself and hides it once "ok" is answered with "no".
  const template = {
    sections: [section('before', ['ok', 'why', 'without settings'])],
    store: {
      ok: choice,
      why: { type: TEXT, conditions: [{ parentId: 'ok', comparator: 'unequal', values: [YES] }] },
      before: { conditions: [{ parentId: 'ok', comparator: 'unequal', values: [NO] }] },
    },
    translations: { en: { yes: 'Yes' }, fr: { yes: 'Oui', no: 'Non' } },
  };
  // Only the two uses of T and the own section remain. The missing template and the section
  // without questions are dropped.
  const checklist = read({
    sections: [
      { templateId: 'T', templateStoreId: 'one' },
      { templateId: 'missing', templateStoreId: 'x' },
      { id: 'no questions' },
      { templateId: 'T', templateStoreId: 'two' },
      section('own', ['left']),
    ],
    templates: { T: template },
    templateStore: { two: { conditions: [{ parentId: 'left', values: ['here'] }] } },
    store: { left: { type: TEXT } },
  });
  // The keys of `Answers` are the shown questions, whether they have an answer or not.
  const idsOf = (answers: ChecklistAnswers) => Object.keys(validateBeforeSubmit(checklist, answers).Answers);
  expect(checklist.sections.map(({ key }) => key)).toEqual(['one~before', 'two~before', 'own']);
  // "yes" is translated in both languages and takes the English text, "no" exists only in French,
  // and "later" in neither, which gives an empty title.
  expect(checklist.sections[0]?.questions[0]?.options.map(({ title }) => title)).toEqual(['Yes', 'Non', '']);

  // Without an answer of its parent, a question of a template is hidden.
  expect(idsOf({})).toEqual(['one~ok', 'two~ok', 'left']);
  // LATER differs from YES, so "why" is asked in the first use. In the second use the answer is
  // YES, and "why" stays hidden.
  expect(idsOf(give({ 'one~ok': LATER, 'two~ok': YES }))).toEqual(['one~ok', 'one~why', 'two~ok', 'left']);
  // The section's condition looks at the answer in the same use of the template.
  const sections = findShownSections(checklist, give({ 'one~ok': NO, 'two~ok': YES }));
  expect(sections.map(({ key }) => key)).toEqual(['two~before', 'own']);
});

// Each row ends with the normal status and the strict one. They differ only where the answer is
// missing: strictly that is FAILED, even for an optional text. LATER counts as given, so a
// required choice stays IN_PROGRESS in both. A choice without options can't be answered, so it is
// not rated at all and the checklist is complete.
it.each<[string, Settings[string], string | undefined, number, number]>([
  ['a missing optional text', { type: TEXT }, undefined, COMPLETED, FAILED],
  ['a missing required text', { type: TEXT, required: true }, undefined, IN_PROGRESS, FAILED],
  ['a text', { type: TEXT, required: true }, 'Ada', COMPLETED, COMPLETED],
  ['a good choice', choice, YES, COMPLETED, COMPLETED],
  ['a bad choice', choice, NO, COMPLETED_WITH_ERRORS, COMPLETED_WITH_ERRORS],
  ['a bad choice at a red flag', { ...choice, redFlag: true }, NO, FAILED, FAILED],
  ['a required choice without a rating', { ...choice, required: true }, LATER, IN_PROGRESS, IN_PROGRESS],
  ['a choice without options', { type: SINGLE_SELECT, required: true }, undefined, COMPLETED, COMPLETED],
  ['a wrong number', { type: NUMBER, validation: {} }, '1.5', COMPLETED_WITH_ERRORS, COMPLETED_WITH_ERRORS],
  ['a wrong number at a red flag', { type: NUMBER, validation: {}, redFlag: true }, '1.5', FAILED, FAILED],
])('rates %s', (_, settings, value, status, strictStatus) => {
  const checklist = withQuestions({ asked: settings });
  // Without a value there is no entry for the question at all, rather than one with an empty text.
  const answers = value === undefined ? {} : give({ asked: value });
  expect(validateBeforeSubmit(checklist, answers).Status).toBe(status);
  // Gates use the strict rating. A missing optional text therefore holds a gate although the
  // normal status is COMPLETED, while a bad choice without a red flag lets it pass.
  expect(validateBeforeSubmit(checklist, answers, true).Status).toBe(strictStatus);
  // A gate always says what it waits for.
  expect(validateRequiredField(checklist, answers)).toEqual(isPassed(checklist, answers) ? [] : ['asked']);
});

it('completes a section whose questions are all hidden', () => {
  const checklist = read({
    sections: [section('all', ['why']), section('other', ['text'])],
    store: { why: { type: TEXT, conditions: [{ parentId: 'text', values: ['x'] }] }, text: { type: TEXT } },
  });
  const statuses = (answers: ChecklistAnswers) =>
    findShownSections(checklist, answers).map(section => getSectionStatus(section, answers));
  // "why" waits for the text "x", so the first section has nothing to ask and is complete. Once
  // "x" is given, "why" appears without an answer, and the section is open again.
  expect(statuses({})).toEqual([COMPLETED, OPEN]);
  expect(statuses(give({ text: 'x' }))).toEqual([OPEN, COMPLETED]);
});

/** Asked in another order than they depend on each other. */
const leak = withQuestions({
  size: { type: NUMBER, required: true, conditions: [{ parentId: 'kind', values: ['leak'] }] },
  defect: { type: TEXT },
  kind: { type: TEXT, conditions: [{ parentId: 'defect', values: ['yes'] }] },
  praise: { type: TEXT, conditions: [{ parentId: 'kind', comparator: 'unequal', values: ['leak'] }] },
});

it.each([
  ['yes', 'size defect kind'],
  ['no', 'defect praise'],
])(
  'asks the questions that follow from a defect "%s", whatever the hidden ones were answered',
  (defect, ids) => {
    // Every question has an answer, including those that end up hidden. With the defect "no",
    // "kind" is hidden and its "leak" must not count: "size" disappears, and "praise" is asked
    // because an absent answer is unequal to "leak".
    const answers = give({ defect, kind: 'leak', size: '3', praise: '-' });
    const { Answers } = validateBeforeSubmit(leak, answers);
    expect(Object.keys(Answers).join(' ')).toBe(ids);
    // An emptied "size" holds the gate only while it is shown.
    expect(validateRequiredField(leak, { ...answers, size: {} })).toEqual(defect === 'yes' ? ['size'] : []);
    // The form shows the same when it is opened again.
    expect(validateBeforeSubmit(leak, Answers).Answers).toEqual(Answers);
  },
);

it('does not loop when questions decide about each other', () => {
  const checklist = withQuestions({
    one: { type: TEXT, conditions: [{ parentId: 'two', values: ['x'] }] },
    two: { type: TEXT, conditions: [{ parentId: 'one', values: ['x'] }] },
  });
  // "one" needs an answer "x" to "two", which has none, so it is hidden. Its own "x" then no
  // longer counts for "two", and nothing is left.
  expect(validateBeforeSubmit(checklist, give({ one: 'x' })).Answers).toEqual({});
  // With both answered, the test only demands that "two" is shown, and leaves open whether "one"
  // is.
  expect(validateBeforeSubmit(checklist, give({ one: 'x', two: 'x' })).Answers).toHaveProperty('two');
});

const float = { isFloat: true, maxAmountDecimals: 2 };

// Undefined means that the number is accepted. A lower limit of 0 counts as no limit, so -3
// passes. Limits may be texts with a decimal comma: "8,5" is read as 8.5.
it.each<[string, Settings[string], string | undefined]>([
  ['', { validation: {} }, undefined],
  ['x', {}, 'must be a number'],
  ['1.5', { validation: {} }, 'must be a number'],
  ['1.15', { validation: {}, number: float }, undefined],
  ['1.155', { validation: {}, number: float }, 'Number max digits 2'],
  ['-3', { validation: { lowerLimit: 0 } }, undefined],
  ['1', { validation: { lowerLimit: 2, upperLimit: 8 } }, 'must be greater or equal to 2'],
  ['9', { validation: { lowerLimit: 2, upperLimit: 8 } }, 'must be less or equal to 8'],
  ['9', { validation: { upperLimit: '8,5' } }, 'must be less or equal to 8.5'],
])('checks the number "%s" with %j', (value, settings, error) => {
  // The settings come last, so that a row with its own `number` replaces the empty one.
  expect(findAnswerError({ type: NUMBER, number: {}, ...settings }, value)).toBe(error);
});

// Relative limits are minutes from the edges of today, not from the current time. With today being
// 10 March, 1440 minutes back allows all of the 9th, and 60 minutes ahead ends at 01:00 on the
// 11th. An upper limit of 0 is none. A fixed upper limit includes its whole day, so the message
// names the day after.
it.each<[string, Settings[string]['validation'], string | undefined]>([
  ['2026-03-09', { lowerLimit: 1440, relativeToDate: true }, undefined],
  ['2026-03-08', { lowerLimit: 1440, relativeToDate: true }, 'must be later 09/03/2026'],
  ['2026-03-11T00:59', { upperLimit: 60, relativeToDate: true }, undefined],
  ['2026-03-11T01:01', { upperLimit: 60, relativeToDate: true }, 'must be before 11/03/2026'],
  ['2029-01-01', { upperLimit: 0, relativeToDate: true }, undefined],
  ['2026-03-10T20:00', { upperLimit: '2026-03-10' }, undefined],
  ['2026-03-11T08:00', { upperLimit: '2026-03-10' }, 'must be before 11/03/2026'],
  ['2026-03-09T08:00', { lowerLimit: '2026-03-10' }, 'must be later 10/03/2026'],
])('checks the date %s with %j', (date, validation, error) => {
  vi.useFakeTimers({ now: new Date('2026-03-10T15:00') });
  // Answers hold dates as milliseconds in a text. A date without a time would be parsed as UTC and
  // could fall on another local day, so noon is added.
  const value = String(new Date(date.includes('T') ? date : `${date}T12:00`).getTime());
  expect(findAnswerError({ type: DATE, number: {}, validation }, value)).toBe(error);
  vi.useRealTimers();
});

// Days have to be counted by the calendar. Where clocks change in between, 30 times 24 hours back
// from midnight would miss the start of the day by an hour: too early in April, too late in
// November.
it.each([
  ['2026-04-10T15:00', '2026-03-11', '2026-03-10T23:59'],
  ['2026-11-10T15:00', '2026-10-11', '2026-10-10T23:59'],
])('on %s, "at most 30 days ago" begins with %s, though clocks have changed since', (now, first, before) => {
  vi.useFakeTimers({ now: new Date(now) });
  // 30 * 24 * 60 is 43200 minutes, or 30 days. The upper limit is -1 because 0 would set none, and
  // it ends today at 23:59.
  const validation = { lowerLimit: 30 * 24 * 60, upperLimit: -1, relativeToDate: true };
  const check = (time: string) =>
    findAnswerError({ type: DATE, number: {}, validation }, String(new Date(time).getTime()));
  expect(check(`${first}T00:00`)).toBeUndefined();
  expect(check(before)).toBe(`must be later ${first.split('-').reverse().join('/')}`);
  // Today is allowed until its last minute.
  expect(check(now.replace('15:00', '23:59'))).toBeUndefined();
  expect(check(now.replace('10T15:00', '11T00:00'))).toMatch('must be before');
  vi.useRealTimers();
});

// A limit of 0 is left out here too, in line with the check that accepts -3.
it.each([
  [{ lowerLimit: 2, upperLimit: 8 }, '2 ≤ x ≤ 8'],
  [{ lowerLimit: 0, upperLimit: 8 }, 'x ≤ 8'],
  [{ lowerLimit: '2,5' }, '2.5 ≤ x'],
  [{}, undefined],
])('describes the limits %j', (validation, text) => {
  expect(describeLimits({ type: NUMBER, number: {}, validation })).toBe(text);
});
