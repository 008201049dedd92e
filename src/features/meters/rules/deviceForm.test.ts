/*
 * Tests the rules of the device form without an app: what findErrors reports for a reading, a
 * reason or a picture, and how readings are turned into stored values and back.
 */
import { expect, test } from 'vitest';
import { type DeviceInput, findErrors, readStored, toMeterReadings } from './deviceForm';

/**
 * Asks for one to four digits, a point and exactly one decimal, with a value between 100 and 200.
 */
const register = { RegisterNumber: '1', PreDecimal: 4, PostDecimal: 1, LowerLimit: 100, UpperLimit: 200 };
/**
 * The key "1 " ends in a space because nameOf joins number and code with one, and this register
 * has no code.
 */
const input = (reading: string, more: Partial<DeviceInput> = {}): DeviceInput => ({
  readings: { '1 ': reading },
  confirmed: {},
  isImpossible: false,
  reason: '',
  comment: '',
  location: '',
  locationAddition: '',
  images: [],
  ...more,
});

const needs = { needsImage: false, hasReasons: true };

test.each([
  ['150.5', {}, undefined],
  ['150', {}, 'Invalid format.'],
  ['', {}, '1 is required'],
  ['250.5', {}, 'Value should be between 100 and 200.'],
  ['250.5', { confirmed: { '1 ': '250.5' } }, undefined],
  ['251.5', { confirmed: { '1 ': '250.5' } }, 'Value should be between 100 and 200.'],
  ['1.2.3', { isImpossible: true, reason: 'DARK' }, undefined],
])('the reading "%s" with %o: %s', (reading, more, message) => {
  expect(findErrors(input(reading, more), [register], needs)?.readings['1 ']?.text).toBe(message);
});

test('a reason and a picture can be missing, and a register may take any number', () => {
  const unread = input('', { isImpossible: true });
  const errors = findErrors(unread, [register], { ...needs, needsImage: true });
  expect(errors).toMatchObject({ reason: 'Reason is required', images: 'You need at least one image' });
  // Without reasons to choose from, none is asked for, and the whole result is undefined.
  expect(findErrors(unread, [register], { ...needs, hasReasons: false })).toBeUndefined();
  // Five digits pass, since a register without PreDecimal sets no length.
  expect(findErrors(input('12345'), [{ RegisterNumber: '1' }], needs)).toBeUndefined();
});

test('stored readings reopen as they were typed, and what isn’t a number isn’t stored', () => {
  const registers = [register, { RegisterNumber: '2' }];
  const typed = { '1 ': '4300.0', '2 ': '1.2.3' };
  const MeterReadings = toMeterReadings(registers, typed);
  expect(MeterReadings).toEqual([
    { Code: undefined, RegisterNumber: '1', Value: 4300 },
    { Code: undefined, RegisterNumber: '2' },
  ]);
  // A sync may have changed the order of the registers.
  expect(toMeterReadings(registers.toReversed(), typed)).toEqual(MeterReadings.toReversed());
  // 4300 was stored as a number and lost its ".0", which comes back because the register has a
  // decimal. The second reading has no value and reopens empty.
  expect(readStored(registers, { MeterReadings })).toEqual({ '1 ': '4300.0', '2 ': '' });
});
