/*
 * Checks how typed numbers are read, shortened and added up. A text is either read as a whole or
 * refused with undefined.
 */
import { expect, test } from 'vitest';
import { addUp, numberOf, readNumber, shortNumber } from './numbers';

test.each([
  ['31300', '31300'],
  ['31 300', '31300'],
  ['1\u202f234\u00a0567', '1234567'],
  ["31'300,5", '31300.5'],
  ['1’800.50', '1800.50'],
  [' -5 ', '-5'],
  ['+5', '5'],
  ['2,5', '2.5'],
  ['-,5', '-0.5'],
  ['5.', '5'],
  ['007', '7'],
  ['0.0000001', '0.0000001'],
  ['12345678901234567890', '12345678901234567890'],
  ['2e3', '2000'],
  ['2,5E-3', '0.0025'],
  ['\u0663\u0661\u0662\u0665\u0660\u066b\u0665', '31250.5'],
  ['-\u06f0\u06f1\u06f9,\u06f8', '-19.8'],
  ['', undefined],
  ['-', undefined],
  [',', undefined],
  ['2e', undefined],
  ['2e999', undefined],
  ['1.800,5', undefined],
  ['1,2,3', undefined],
  ['- 5', undefined],
  ['5-', undefined],
  ['ca. 31400', undefined],
  ['31400 h', undefined],
  ['0x10', undefined],
  ['Infinity', undefined],
])('%j is read as %j', (typed, number) => {
  expect(readNumber(typed)).toBe(number);
  // `toBe` takes NaN for equal to NaN, so refused texts can be checked this way, too.
  expect(numberOf(typed)).toBe(Number(number ?? Number.NaN));
});

test('equal numbers have equal short texts', () => {
  // '-0' and '0.0' both amount to zero and become '0'. 'about 5.0' is no number, so it keeps its
  // last zero.
  const texts = ['1.50', '1,5', '10', '0.0', '-0', '12.0', 'about 5.0', ''];
  expect(texts.map(shortNumber)).toEqual(['1.5', '1.5', '10', '0', '0', '12', 'about 5.0', '']);
});

test.each<[unknown[], number]>([
  [[0.1, 0.2], 0.3],
  [['0.3', -0.1, -0.2], 0],
  [['2,5', 1], 3.5],
  [['1.005', 1000000.1], 1000001.105],
  [[1e-7, '2'], 2.0000001],
  [['0.30000000000000004'], 0.3],
  [[undefined, '', 'some', 5], 5],
  [[Number.POSITIVE_INFINITY, -0.1], Number.POSITIVE_INFINITY],
  [[], 0],
])('the amounts %j add up to %d', (amounts, sum) => {
  // The match is exact. 0.3 - 0.1 - 0.2 leaves about -2.8e-17, which rounds to -0 at one decimal;
  // `toBe` tells that from 0, so `addUp` has to turn it into 0.
  expect(addUp(amounts)).toBe(sum);
});
