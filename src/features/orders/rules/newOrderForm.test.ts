/*
 * Checks the rules of the form for a new order without a screen: which errors it gives, what is
 * stored, and which checklists follow from the settings. All cases start from the same `values`
 * and `settings` and change only what they are about.
 */
import { expect, test } from 'vitest';
import { ExtensionFieldType } from '~/schema';
import { findNewOrderErrors, getChecklistRules, type NewOrderValues, toShownValues } from './newOrderForm';

const HOUR = 60 * 60_000;
/**
 * Valid except for `ExtensionFieldOne`, which is empty though mandatory. The spaces around the
 * title are there to be trimmed.
 */
const values: NewOrderValues = {
  Title: ' Leak ',
  OrderTypeId: 'PM01',
  WorkTypeId: 'inside',
  PriorityId: 'high',
  StartDate: HOUR,
  EndDate: 2 * HOUR,
  Description: 'Wet',
  hasDirectProcessing: true,
  asset: { assetId: 'pump' },
  extensions: { ExtensionFieldOne: '', ExtensionFieldTwo: 'hidden' },
};
const field = (Key: string, IsEditable = true) => ({ Key, IsVisible: true, IsMandatory: true, IsEditable });
const settings = {
  Fields: ['ORDER_WORK_TYPE', 'PRIORITY', 'START_DATE', 'END_DATE', 'DESCRIPTION', 'ASSET'].map(key =>
    field(key),
  ),
  ExtensionField: { one: { IsVisible: true, IsMandatory: true } },
  HasDirectProcessing: true,
};
/**
 * `place` pairs the id one with `ExtensionFieldOne` and two with `ExtensionFieldTwo`. The settings
 * know only one, so the second counts as hidden.
 */
const definitions = ['one', 'two'].map((ExtensionFieldId, place) => ({
  ExtensionFieldId,
  Property: ['ExtensionFieldOne', 'ExtensionFieldTwo'][place],
  Type: ExtensionFieldType.TEXT,
  Title: [{ Language: 'EN', Text: 'Key' }],
}));
const errorsOf = (more: Partial<NewOrderValues>, other: object = settings) =>
  findNewOrderErrors({ ...values, ...more }, other, definitions);

test.each([
  [{ Title: ' ' }, { Title: 'A Title is required' }],
  [{ OrderTypeId: '' }, { OrderTypeId: 'A type is required' }],
  [
    { EndDate: HOUR },
    { StartDate: 'Start date must be before end date', EndDate: 'End date must be after start date' },
  ],
  [{ asset: {} }, { asset: 'An equipment or location is required' }],
  [{ PriorityId: '' }, { PriorityId: 'Priority is required' }],
])('a new order with %o is refused', (more, errors) => {
  // Fills the mandatory extension field, so that only the error of the row remains.
  expect(errorsOf({ extensions: { ExtensionFieldOne: 'red' }, ...more })).toEqual(errors);
});

test('what is hidden or can’t be edited is neither asked for nor stored', () => {
  expect(errorsOf({})).toEqual({ 'extensions.ExtensionFieldOne': 'Key is required' });
  // The asset is visible and mandatory but locked, and all other fields are hidden.
  const few = { Fields: [field('ASSET', false)] };
  expect(errorsOf({ asset: {}, EndDate: 0, PriorityId: '' }, few)).toEqual({});
  // The hidden end of 0 is replaced by the start plus an hour, HOUR + HOUR. `toEqual` ignores keys
  // that are undefined, such as `WorkTypeId` here.
  expect(toShownValues({ ...values, EndDate: 0 }, few, definitions)).toEqual({
    Title: 'Leak',
    OrderTypeId: 'PM01',
    StartDate: HOUR,
    EndDate: 2 * HOUR,
    hasDirectProcessing: false,
    extensions: {},
  });
  expect(toShownValues(values, settings, definitions)).toMatchObject({
    AssetId: 'pump',
    AssetLocationId: '',
    hasDirectProcessing: true,
    extensions: { ExtensionFieldOne: '' },
  });
});

/**
 * Operators and comparators are numbered separately, so 0 stands for both AND and EQUALS.
 */
const [AND, OR, EQUALS, UNEQUAL] = [0, 1, 0, 6];
const on = (Comparator: number, Values: string[], Operator = AND, Key = 'OrderTypeId') => ({
  ...{ Comparator, Values, Operator, Key },
});
// In the fifth row the results are false and true: OR accepts them, AND doesn't, and the rule
// needs both.
test.each([
  [[on(EQUALS, ['PM02', 'PM01'])], true],
  [[on(UNEQUAL, ['PM02', 'PM01'])], true],
  [[on(UNEQUAL, ['PM01'])], false],
  [[on(EQUALS, ['PM02'], OR), on(EQUALS, ['high'], OR, 'PriorityId')], true],
  [[on(EQUALS, ['PM02'], OR), on(EQUALS, ['high'], AND, 'PriorityId')], false],
  [[], false],
])('the conditions %o give a checklist: %s', (Conditions, isGiven) => {
  const rules = [{ Conditions, CheckListIds: ['a', 'a'] }];
  expect(getChecklistRules(rules, values).CheckListIds).toEqual(isGiven ? ['a'] : undefined);
});
