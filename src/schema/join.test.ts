/*
 * Runs the joins of `join.ts` against a table of cases that show what a user and a colleague have
 * each done to a value. A row names a join and gives it three versions, and the single test body
 * at the end calls it and compares the answer. The joins keep nothing between calls, so the rows
 * can stand in any order, and a new case needs only another row.
 */
import { expect, it } from 'vitest';
import { entries, fields, type Join, timed, timedAnswer, timedFormAnswer } from './join';

/**
 * Tells records apart by `id`, and texts by their content. A running number follows, so `['a',
 * 'a']` gives the ids `"a" 1` and `"a" 2`, and the second one counts as a new entry.
 */
const items = entries('id');

/**
 * The order matters: `it.each` spreads a row into the arguments of the test, and the first one
 * fills the `%s` in its title. A version that is `undefined` stands for a value that isn't there,
 * because it is new or has been removed.
 */
type Row = [what: string, join: Join, seen: unknown, given: unknown, held: unknown, result: unknown];

/**
 * What the user saw, what the user has left, what is there by now, and what comes of it. What has no time of its own has that
 * of its version: 1, 2 or 3.
 */
const rows: Row[] = [
  ['changes to the same field', fields(), { a: 1 }, { a: 2 }, { a: 3 }, { a: 2 }],
  ['a removed field that a colleague has changed', fields(), { a: 1 }, { a: undefined }, { a: 2 }, { a: 2 }],
  ['an empty field that a colleague has filled', fields(), {}, { a: '' }, { a: 2 }, { a: 2 }],
  [
    'a changed record that a colleague has removed',
    fields(),
    { a: 1, b: 1 },
    { a: 2, b: 1 },
    undefined,
    { a: 2, b: 1 },
  ],
  [
    'empty fields of a new record',
    fields({ b: timedAnswer }),
    undefined,
    { a: '', b: { Values: [] } },
    undefined,
    { a: '', b: { Values: [] } },
  ],
  [
    'elements that a device leaves out',
    fields({ a: timed, b: items }),
    { a: { c: 1 } },
    {},
    { a: { c: 1 }, b: { d: 1 } },
    { a: { c: 1, TimeStamp: 3 }, b: { d: 1 } },
  ],

  [
    'changes to the same entry',
    items,
    [{ id: 1, a: 1, b: 1 }],
    [{ id: 1, a: 2, b: 1 }],
    [{ id: 1, a: 1, b: 2 }],
    [{ id: 1, a: 2, b: 2 }],
  ],
  [
    'removed entries, of which a colleague has changed one',
    items,
    [{ id: 1 }, { id: 2 }, { id: 3 }],
    [{ id: 1 }],
    [{ id: 2 }, { id: 3, a: 1 }],
    [{ id: 3, a: 1 }],
  ],
  [
    'new entries at their places',
    items,
    ['b', 'x'],
    ['a', 'b', 'c', 'x', 'e'],
    ['b', 'd'],
    ['a', 'b', 'c', 'd', 'e'],
  ],
  ['an entry that is there twice', items, ['a'], ['a', 'a'], ['a', 'b'], ['a', 'a', 'b']],
  ['a text in place of a list', items, ['a'], 'b', ['a'], 'b'],

  [
    'a value that the user has entered once more',
    timed,
    { a: 1, TimeStamp: 1 },
    { a: 1, TimeStamp: 5 },
    { a: 2, TimeStamp: 5 },
    { a: 1, TimeStamp: 5 },
  ],
  [
    'a changed value that a colleague has removed',
    timed,
    { a: 1 },
    { a: 2 },
    undefined,
    { a: 2, TimeStamp: 2 },
  ],
  [
    'a later answer, and a comment that is only cleared later',
    timedFormAnswer,
    { Values: ['a'], Comment: 'a' },
    { Values: ['b'], Comment: 'b' },
    { Values: ['c'], Validity: 'VALID', Comment: '' },
    { Values: ['c'], Validity: 'VALID', ValuesTimeStamp: 3, Comment: 'b', CommentTimeStamp: 2 },
  ],
  [
    'a cleared answer and a cleared comment',
    timedAnswer,
    { Values: ['a'], Comment: 'a' },
    { Values: [], Comment: 'a' },
    { Values: ['a'], Comment: '' },
    { Values: [], Comment: '' },
  ],
  [
    'deleted answers, of which a colleague has commented one',
    entries('', timedAnswer),
    { a: { Values: ['a'] }, b: { Values: ['b'] } },
    {},
    { a: { Values: ['a'] }, b: { Values: ['b'], Comment: 'b' } },
    { b: { Comment: 'b', CommentTimeStamp: 3 } },
  ],
  [
    'rows of a repeated group',
    timedFormAnswer,
    { Values: [['a']] },
    { id: 1, Values: [['a'], ['b']] },
    { id: 1, Values: [['c']] },
    { id: 1, Values: [['c'], ['b']], ValuesTimeStamp: 3 },
  ],
];

// With these times the colleague's version is the later one, unless a value has its own time. In
// the row with the later answer, `['c']` wins with 3 against 2, but the emptied comment counts as
// 0, so `b` stays with 2. It has to be `toEqual`, which ignores undefined fields: a cleared answer
// comes back with `Validity: undefined`.
it.each(rows)('joins %s', (_, join, seen, given, held, result) => {
  expect(join({ seen, given, held }, { seen: 1, given: 2, held: 3 })).toEqual(result);
});
