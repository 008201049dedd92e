/*
 * Covers the pure text functions behind `TextInput`: laying a text out in a mask, erasing in a
 * masked field, and refusing a text by pattern.
 */
import { expect, test } from 'vitest';
import { mask, maskEdit, validatePattern } from './typedText';

test.each([
  ['99/99', '1', '1'],
  ['99/99', '123', '12/3'],
  ['99/99', '1234', '12/34'],
  ['99/99', '12/345', '12/34'],
  ['99/99', '1a', '1'],
  ['99/99', '12/', '12'],
  ['(999)', '12', '(12'],
  ['(999)', '123', '(123)'],
  ['AA-99', 'ab12', 'ab-12'],
  ['AA-99', 'a1', 'a'],
  ['K-S_', 'K7b', 'K-7b'],
])('mask %s lays %j out as %j', (pattern, text, result) => {
  expect(mask(text, pattern)).toBe(result);
});

test('a closing literal can be erased', () => {
  // Only the bracket was erased. The mask alone would restore "(123)", so the 3 goes with it.
  expect(maskEdit('(123', '(999)', '(123)')).toBe('(12');
  // Shorter than before, but no beginning of "12/34", so this isn't an erasure.
  expect(maskEdit('1234', '99/99', '12/34')).toBe('12/34');
});

test('a pattern refuses a text as a whole, each time anew', () => {
  const digits = /^\d+$/g;
  expect(validatePattern(digits, '123', '12')).toBe('123');
  expect(validatePattern(digits, '1234', '123')).toBe('1234');
  expect(validatePattern(digits, '12a', '12')).toBe('12');
  expect(validatePattern(digits, '', '1')).toBe('1');
  expect(validatePattern(digits, 'a')).toBe('');
});
