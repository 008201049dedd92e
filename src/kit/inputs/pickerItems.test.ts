/*
 * Checks that the three functions read each shape of item alike: the label of its row is the text
 * shown for its value, and that same value marks it as chosen.
 */
import { expect, test } from 'vitest';
import { getRow, getValueLabel, isFocused } from './pickerItems';

test.each([
  ['a text', 'bar', 'bar', 'bar'],
  ['a number', 5, '5', 5],
  ['a label and a value', { label: 'Pump', value: 'P' }, 'Pump', 'P'],
  ['a value alone', { value: 'P' }, 'P', 'P'],
  ['fields of its own', { Title: 'Pump', Id: 'P' }, 'Pump', 'P'],
])('an item with %s gives its text and its value, and is found by it', (_, item, label, value) => {
  expect(getRow(item, 'Title', 'Id')).toEqual({ label, value });
  expect(getValueLabel([item], value, 'Title', 'Id')).toBe(label);
  expect(isFocused(item, value, 'Title', 'Id')).toBe(true);
  expect(isFocused(item, 'other', 'Title', 'Id')).toBe(false);
});

test('values without an item of their own', () => {
  expect(getValueLabel([1, 2], 'gone')).toBe('gone');
  // Zero counts as no choice, even where the list has an item 0.
  expect(getValueLabel([0, 5], 0)).toBe('');
  expect(isFocused(0, 0)).toBe(false);
  expect(isFocused(5, '5')).toBe(true);
  // Two separate objects match, because their values are compared, not their identity.
  expect(isFocused({ label: 'Pump', value: 'P' }, { label: 'Pump', value: 'P' })).toBe(true);
});
