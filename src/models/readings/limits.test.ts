import { expect, test } from 'vitest';
import { thresholdLabel, validateNumber } from './limits';

const counter = {
  IsCounter: true,
  HasUpperLimit: true,
  UpperLimit: 5,
  PriorMeasurements: [
    { CapturedValue: '90', Date: 1 },
    { CapturedValue: '100', Date: 2 },
  ],
};
const countedTo = (CapturedValue: string) => ({ IsCounter: true, PriorMeasurements: [{ CapturedValue }] });
const range = {
  HasLowerLimit: true,
  LowerLimit: 5,
  IsLowerLimitIncluded: true,
  HasUpperLimit: true,
  UpperLimit: 10,
};

test.each([
  [counter, '100 < x', '101', '100', 'Hours must be greater than 100'],
  [countedTo('31250,5'), '31250.5 < x', '31250,6', '31250.5', 'Hours must be greater than 31250.5'],
  [{ ...range, ...countedTo('31.250,5') }, '5 ≤ x < 10', '5', '10', 'Hours must be less than 10'],
  [range, '5 ≤ x < 10', '5', '10', 'Hours must be less than 10'],
  [range, '5 ≤ x < 10', '', '4.9', 'Hours must be greater or equal to 5'],
  [{ HasUpperLimit: true }, 'x < 0', '7', '1.2.3', 'Hours must be a number'],
  [{}, '', '-1', 'x', 'Hours must be a number'],
])('the point %o shows "%s", accepts "%s" and not "%s"', (point, label, good, bad, message) => {
  const named = { ...point, Description: 'Hours' };
  expect(thresholdLabel(named)).toBe(label);
  expect([validateNumber(named, good), validateNumber(named, bad)]).toEqual([undefined, message]);
});
