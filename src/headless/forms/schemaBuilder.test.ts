/*
 * Checks which input the form rules accept and which message a refusal gives, then which values
 * count as changed. The rules go through `judge`, which turns a validation into one comparable
 * text. The expected messages are the English ones of the catalogue, so a test that switches the
 * language has to switch it back.
 */
import { expect, test } from 'vitest';
import { i18n, setLanguage } from '~/i18n';
import { dirtyValues } from './dirtyValues';
import * as schema from './schemaBuilder';

/**
 * Puts the rule into an object, because a message without a label names the field by its path,
 * here `Quantity`. Answers `passes` or the message of the error.
 */
const judge = (rule: schema.AnySchema, Quantity: unknown) =>
  schema
    .object({ Quantity: rule })
    .validate({ Quantity })
    .then(
      () => 'passes',
      error => error.message,
    );

const noNumber = 'Amount must be a number';
const notPositive = 'Amount must be a positive number';

// The inputs are typed texts, as a form delivers them. An empty one passes the number rules
// because these are nullable and it is read as null. Hours and minutes are matched as texts of two
// digits, so `7` fails where `07` passes.
test.each([
  [
    'positiveNumber',
    schema.number().positiveNumber('Amount'),
    { '': 'passes', '3': 'passes', '2.5': noNumber, '0': notPositive, x: noNumber },
  ],
  [
    'decimal',
    schema.number().decimal('Amount'),
    { '': 'passes', '2.5': 'passes', '2,5': 'passes', '-1': notPositive, x: noNumber, '1,2,3': noNumber },
  ],
  [
    'time',
    schema.number().time('Amount'),
    { '': 'passes', '1': 'passes', '1,5': 'passes', '0': notPositive, x: noNumber },
  ],
  [
    'hours',
    schema.string().hours(),
    { '07': 'passes', '23': 'passes', '7': 'Invalid hours', '24': 'Invalid hours' },
  ],
  ['minutes', schema.string().minutes(), { '59': 'passes', '60': 'Invalid minutes' }],
])('the rule %s', async (_, rule, verdicts) => {
  // The input is compared along with the verdict, so that a failure shows which input it was.
  for (const [input, verdict] of Object.entries(verdicts))
    expect([input, await judge(rule, input)]).toEqual([input, verdict]);
});

const { array, boolean, date, mixed, number, object, string, tuple } = schema;

// Each row breaks one rule that has no message of its own, so the text must come from the locale
// set in the schema module. A plain `number()` isn't nullable: an empty text becomes undefined and
// fails only by `required`. The blanks need `strict()`, since otherwise `trim()` would remove them
// before the check.
test.each([
  ['no number', number(), 'x', 'Quantity must be a number'],
  ['nothing typed', number().required(), '', 'Quantity is required'],
  ['no value', number(), null, 'Quantity is required'],
  ['no choice', object().required(), null, 'Quantity is required'],
  ['not defined', string().defined(), undefined, 'Quantity is required'],
  ['no date', date(), 'x', 'Invalid format.'],
  ['another type', boolean(), 'x', 'Invalid format.'],
  ['a box not ticked', boolean().isTrue(), false, 'Quantity is required'],
  ['a box ticked', boolean().isFalse(), true, 'Invalid format.'],
  ['not on the list', string().oneOf(['a']), 'b', 'Invalid format.'],
  ['on the list', number().notOneOf([0]), 0, 'Quantity must not be equal to 0'],
  ['a broken pattern', string().matches(/a/), 'b', 'Invalid format.'],
  ['no UUID', string().uuid(), 'b', 'Invalid format.'],
  ['no time stamp', string().datetime(), 'b', 'Invalid format.'],
  ['blanks', string().strict().trim(), ' b', 'Invalid format.'],
  ['too few entries', array().length(2), ['a'], 'Quantity must have 2 characters'],
  ['too few of a kind', tuple([string(), string()]), ['a'], 'Invalid format.'],
  ['unknown fields', object({}).exact(), { a: 1 }, 'Invalid format.'],
  ['a test without a text', mixed().test({ test: () => false }), 'a', 'Invalid format.'],
])('%s is told in a text of the catalogue', async (_, rule, value, text) => {
  expect(await judge(rule, value)).toBe(text);
});

// Only a missing label falls back to the path. An empty label counts as given, which leaves the
// message with a leading blank. A text passed to the rule itself replaces that of the catalogue.
test('a message names the field by its label, else by its name', async () => {
  expect(await judge(schema.string().required().label('Amount'), '')).toBe('Amount is required');
  expect(await judge(schema.string().required(), '')).toBe('Quantity is required');
  expect(await judge(schema.string().required().label(''), '')).toBe(' is required');
  expect(await judge(schema.string().required('Say how many'), '')).toBe('Say how many');
});

test('a message speaks the language of the moment, not that of the schema', async () => {
  // Built once, before the language changes, and used for both validations.
  const rule = schema.string().required().label('Menge');
  i18n.addResourceBundle('DE', 'validation', { mixed: { required: '{{path}} fehlt' } });
  setLanguage('DE');
  expect(await judge(rule, '')).toBe('Menge fehlt');
  // Later tests in this file would otherwise run in German.
  setLanguage('EN');
  expect(await judge(rule, '')).toBe('Menge is required');
});

test('only changed values are sent', () => {
  const values = { Title: 'Pump', Note: '', Group: { A: 1, B: 2, IsChecked: true }, Tags: ['x', 'y'] };
  // A changed leaf answers the very same object, not a copy.
  expect(dirtyValues(true, values)).toBe(values);
  expect(dirtyValues({}, values)).toEqual({});
  // `B` is left out as unchanged and `IsChecked` as excluded, although it lies one level down. The
  // emptied `Note` is kept, since clearing a field is a change too. Only the second tag is marked,
  // yet both are answered.
  expect(
    dirtyValues({ Note: true, Group: { A: true, IsChecked: true }, Tags: [undefined, true] }, values, [
      'IsChecked',
    ]),
  ).toEqual({
    Note: '',
    Group: { A: 1 },
    Tags: ['x', 'y'],
  });
});
