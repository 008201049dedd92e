import { expect, it } from 'vitest';
import { setLanguage } from '~/i18n';
import { generateKey, getAmountLabel, getTranslationByDescription } from './labels';

const label = (Language: string, Text: string) => ({ Language, Text });

it.each([
  ['in the language of the app', [label('EN', 'pump'), label('de', 'Pumpe')], 'Pumpe'],
  ['in English', [label('fr', 'pompe'), label('en', 'pump'), label('DE', '')], 'pump'],
  ['in any language', [label('nl', ''), label('fr', 'pompe')], 'pompe'],
  ['of a record without labels', undefined, ''],
])('finds the label %s', async (_, labels, text) => {
  await setLanguage('DE');
  expect(getTranslationByDescription(labels)).toBe(text);
});

it.each([
  ['0000123', '123'],
  ['00AB12', 'AB12'],
  ['0AB12', '0AB12'],
  ['000', ''],
  ['8D8AC610-566D-4EF0-9C22-186B2A5ED793', '8D8AC610-5'],
  [undefined, ''],
])('shows the id %s as "%s"', (id, shown) => expect(generateKey(id)).toBe(shown));

it('shows an amount with its unit, or as pieces', async () => {
  await setLanguage('EN');
  expect([getAmountLabel(2.5, 'l'), getAmountLabel(12), getAmountLabel(undefined, 'l')]).toEqual([
    '2.5 l',
    '12 pcs.',
    '0 l',
  ]);
});
