/*
 * Compares pairs of parameters, in which functions, undefined fields and the order of names
 * mustn't count, but the order of a list must.
 */
import { expect, test } from 'vitest';
import { isSame } from './isSame';

/**
 * Matching id 1 in `first` mustn't settle `second`, where 1 meets 2.
 */
const shared = { id: 1 };
const ring = { id: 1, next: {} };
ring.next = ring;

test.each([
  [true, { id: 1, list: [1, { a: 2 }], close: () => 1 }, { list: [1, { a: 2 }], id: 1, close: () => 2 }],
  [true, { id: 1, note: undefined }, { id: 1 }],
  [true, ring, { id: 1, next: ring }],
  [false, { list: [1, 2] }, { list: [2, 1] }],
  [false, { first: shared, second: shared }, { first: { id: 1 }, second: { id: 2 } }],
])('tells whether two sets of parameters are equal: %s', (answer, one, other) => {
  expect(isSame(one, other)).toBe(answer);
});
