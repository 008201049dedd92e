/*
 * Checks the texts that stand for records: labels by language, shortened ids and amounts with
 * units. The language is global, so the tests that depend on it set it first.
 */
import { expect, it } from 'vitest';
import { getGlobalT, setLanguage, writeNumber } from '~/i18n';
import { generateKey, getAmountLabel, getTranslationByDescription } from './labels';

const label = (Language: string, Text: string) => ({ Language, Text });

// Codes match in either case, and an empty text counts as missing: with DE set and its label
// empty, the English one is taken.
it.each([
  ['in the language of the app', [label('EN', 'pump'), label('de', 'Pumpe')], 'Pumpe'],
  ['in English', [label('fr', 'pompe'), label('en', 'pump'), label('DE', '')], 'pump'],
  ['in any language', [label('nl', ''), label('fr', 'pompe')], 'pompe'],
  ['of a record without labels', undefined, ''],
])('finds the label %s', async (_, labels, text) => {
  await setLanguage('DE');
  expect(getTranslationByDescription(labels)).toBe(text);
});

// '00AB12' loses its zeros, but '0AB12' keeps its single one. The long id is cut to ten
// characters.
it.each([
  ['0000123', '123'],
  ['00AB12', 'AB12'],
  ['0AB12', '0AB12'],
  ['000', ''],
  ['8D8AC610-566D-4EF0-9C22-186B2A5ED793', '8D8AC610-5'],
  [undefined, ''],
])('shows the id %s as "%s"', (id, shown) => expect(generateKey(id)).toBe(shown));

it.each([
  ['EN', '1.125 l', '-0.50 l', '12 pcs.', 'Value must be greater or equal to 2.5'],
  ['DE', '1,125 l', '-0,50 l', '12 Stk.', 'Der Wert muss größer oder gleich 2,5 sein.'],
  // No such language is known.
  ['de_DE', '1.125 l', '-0.50 l', '12 pcs.', 'Value must be greater or equal to 2.5'],
])('shows amounts in %s with the decimal sign of the language', async (language, ...expected) => {
  await setLanguage(language);
  // A text keeps its decimals, as in '-0.50', and an amount without a unit is labelled as pieces.
  expect([
    getAmountLabel(1.125, 'l'),
    getAmountLabel('-0.50', 'l'),
    getAmountLabel(12),
    getGlobalT()('commons:forms.validation.moreThan', { value: 2.5 }),
  ]).toEqual(expected);
  // These are no amounts.
  for (const text of ['3.14.25', 'C2.5', '']) expect(writeNumber(text)).toBe(text);
});
