/*
 * Checks the tables that the schema derives from the kinds of records: that each path of a column
 * leads to a declared field, what a column stores for a given record, and how the lists of names
 * and the integration keys are built. The tests read the finished `schema` and change nothing, so
 * their order doesn't matter.
 */
import { describe, expect, it, test } from 'vitest';
import { fieldLists, IntegrationName, type PoolName, schema, storedValue } from '.';
import type { Field, Fields } from './fields';

/**
 * A list is described by its first element, so a path goes straight through it. A step that leads
 * nowhere gives undefined, and so do the steps after it.
 */
const fieldAt = (field: Field | undefined, step: string) =>
  ((Array.isArray(field) ? field[0] : field) as Fields | undefined)?.[step];

test('every key and every column has a field', () => {
  // The key is checked like a column with a path of one step. Names are collected rather than
  // asserted one by one, so a failure shows them all.
  const lost = Object.entries(schema).flatMap(([pool, { key, fields, columns }]) =>
    [{ name: 'key', from: [[key]] }, ...columns]
      .filter(({ from }) => !from.every(path => path.reduce<Field | undefined>(fieldAt, fields)))
      .map(({ name }) => `${pool}.${name}`),
  );
  expect(lost).toEqual([]);
});

describe('a column holds', () => {
  const cases: [string, PoolName, string, object, unknown][] = [
    ['a field', 'WorkOrder', 'StartDate', { StartDate: 5 }, 5],
    ['a field of a common block', 'WorkOrder', 'UserId', { ChangeControl: { UserId: 'ann' } }, 'ann'],
    [
      "the record's own field rather than that of a block",
      'TimeConfirmation',
      'UserId',
      { UserId: 'bob', ChangeControl: { UserId: 'ann' } },
      'bob',
    ],
    [
      'a field of a nested record',
      'Asset',
      'DivisionId',
      { Metering: { Division: { DivisionId: 'G' } } },
      'G',
    ],
    [
      'the values of several lists',
      'WorkOrder',
      'TaskId',
      { PlannedProducts: [{ TaskId: '1' }, {}], WorkOrderTasks: [{ TaskId: '2' }] },
      '["1","2"]',
    ],
    ['a list as JSON', 'WorkOrder', 'ExtensionFieldOne', { ExtensionFieldOne: ['red'] }, '["red"]'],
    ['null for an empty list', 'WorkOrder', 'Tags', { Tags: [] }, null],
    ['null if a block is missing', 'WorkOrder', 'Deleted', {}, null],
    [
      'the change stamp of a kind that the app does not read',
      'MeterReadingDocument',
      'Source',
      { ChangeControl: { Source: 'MOB' } },
      'MOB',
    ],
    ['a flag as text', 'StatusCategoryType', 'IsActive', { IsActive: true }, 'true'],
  ];
  it.each(cases)('%s', (_, pool, name, record, expected) => {
    const column = schema[pool].columns.find(column => column.name === name);
    // An unknown column gives undefined, which differs from the expected null, too.
    expect(column && storedValue(column, record)).toBe(expected);
  });
});

test('the lists of names are derived from the kinds of records', () => {
  expect(fieldLists.ProductTextIndexedFieldsArray.slice(0, 4)).toEqual([
    'Text',
    'ProductId',
    'Language',
    'DeletionTimeStamp',
  ]);
  expect(fieldLists.StatusTypeFieldsEnum).toEqual({
    ChangeControl: 'ChangeControl',
    Color: 'Color',
    Descriptions: 'Descriptions',
    StatusTypeId: 'StatusTypeId',
  });
  expect(fieldLists.MobileSettingsMapMapFieldsArray).toEqual(['IsVisible']);
});

test('an operation of the cloud has its own name in capital letters as its key', () => {
  // For example, `login-user` needs the key `LOGIN_USER`.
  for (const [key, name] of Object.entries(IntegrationName))
    expect(key).toBe(name.toUpperCase().replaceAll('-', '_'));
});
