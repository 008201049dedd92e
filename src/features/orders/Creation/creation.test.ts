/*
 * Checks the rules, the stored values and the checklists of a new order without drawing the form.
 * The cases share one set of entered values and one set of settings, and each changes only what it
 * is about. Several pass the same entries through different settings, because hidden and locked
 * fields must affect validation and storage alike.
 */
import { expect, test } from 'vitest';
import type { ValidationError } from 'yup';
import { ExtensionFieldType } from '~/schema';
import { getChecklistRules } from './checklistRules';
import { getShownValues, type WorkOrderCreationValues } from './creationValues';
import { getWorkOrderCreationSchema } from './schema';

/**
 * Dates in these cases are small multiples of this, counted from zero, which keeps the one-hour
 * default length of an order easy to see.
 */
const HOUR = 60 * 60_000;
/**
 * Complete except for the first extension field, which is mandatory in the settings below and
 * empty here. Cases about other fields have to fill it to avoid a second message.
 */
const values: WorkOrderCreationValues = {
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
  ExtensionField: {
    'WorkOrder~ExtensionFieldOne': { IsVisible: true, IsMandatory: true },
    'WorkOrder~ExtensionFieldThree': { IsVisible: true, IsMandatory: true },
  },
  HasDirectProcessing: true,
};
/** Nobody can choose a value of the third field, since there is none. */
const definitions = ['ExtensionFieldOne', 'ExtensionFieldTwo', 'ExtensionFieldThree'].map(Property => ({
  ExtensionFieldId: `WorkOrder~${Property}`,
  Property,
  Type: Property.endsWith('Three') ? ExtensionFieldType.SINGLE_SELECTION : ExtensionFieldType.TEXT,
  Title: [{ Language: 'EN', Text: 'Key' }],
}));

/** The messages under the fields of the form. */
async function errorsOf(
  more: Partial<WorkOrderCreationValues>,
  other: object = settings,
  lacksChoices?: () => boolean,
) {
  // The shared values also serve as those with which the form has opened, so a hidden start is one
  // hour in these cases.
  const schema = getWorkOrderCreationSchema(other, definitions, values, lacksChoices);
  const errors: Record<string, string> = {};
  // Without abortEarly set to false, yup would stop at the first problem, and the case with two
  // date messages would see only one.
  await schema.validate({ ...values, ...more }, { abortEarly: false }).catch(({ inner }: ValidationError) => {
    for (const { path = '', message } of inner) errors[path] = message;
  });
  // Stays empty when the validation passes, so an empty object means that the values are accepted.
  return errors;
}

// An end equal to the start is refused too, and the message appears under both dates. The title of
// one blank shows that texts are trimmed before they are checked.
test.each([
  [{ Title: ' ' }, { Title: 'A Title is required' }],
  [{ OrderTypeId: '' }, { OrderTypeId: 'A type is required' }],
  [
    { EndDate: HOUR },
    { StartDate: 'Start date must be before end date', EndDate: 'End date must be after start date' },
  ],
  [{ asset: {} }, { asset: 'An equipment or location is required' }],
  [{ PriorityId: '' }, { PriorityId: 'Priority is required' }],
  [{ extensions: { ExtensionFieldOne: [] } }, { 'extensions.ExtensionFieldOne': 'Key is required' }],
])('a new order with %o is refused', async (more, errors) => {
  // The case is spread last, so that the one about extensions can replace the filled field with an
  // empty list.
  expect(await errorsOf({ extensions: { ExtensionFieldOne: 'red' }, ...more })).toEqual(errors);
});

test('what is hidden or can’t be edited is neither asked for nor stored', async () => {
  // Only the first extension field is reported. The second isn't in the settings, and the third is
  // mandatory but has no choices, so it gets no rule.
  expect(await errorsOf({})).toEqual({ 'extensions.ExtensionFieldOne': 'Key is required' });
  const few = { Fields: [field('ASSET', false)] };
  // The asset is shown and mandatory but locked, so leaving it empty is accepted. The end and the
  // priority are hidden here.
  expect(await errorsOf({ asset: {}, EndDate: 0, PriorityId: '' }, few)).toEqual({});
  const start = { ...values, StartDate: 0, asset: { locationId: 'cellar' } };
  // The hidden start falls back to 0, that of the opened form, and the end to one hour after it.
  // The locked asset adds no asset ids at all, which differs from storing empty ones.
  expect(getShownValues({ ...values, EndDate: 0 }, start, few)).toEqual({
    Title: 'Leak',
    OrderTypeId: 'PM01',
    WorkTypeId: '',
    PriorityId: '',
    Description: '',
    StartDate: 0,
    EndDate: HOUR,
    hasDirectProcessing: false,
    extensions: {},
  });
  expect(getShownValues(values, start, settings)).toMatchObject({
    AssetId: 'pump',
    AssetLocationId: '',
    hasDirectProcessing: true,
    extensions: { ExtensionFieldOne: '' },
  });
  // A hidden end follows the start that the user has chosen.
  const later = getShownValues({ ...values, StartDate: 5 * HOUR }, start, { Fields: [field('START_DATE')] });
  // The entered end of two hours is ignored: 5 hours plus the default hour gives 6.
  expect(later).toMatchObject({ StartDate: 5 * HOUR, EndDate: 6 * HOUR });
  // A hidden asset stays that of the order that the new one follows.
  const hidden = { Fields: [{ Key: 'ASSET', IsEditable: true }] };
  // The entered pump is ignored as well. Both ids are written, so the empty one is explicit.
  expect(getShownValues(values, start, hidden)).toMatchObject({ AssetId: '', AssetLocationId: 'cellar' });
});

test('an end is compared with the start that is stored, whatever was entered before another type hid it', async () => {
  const onlyEnd = { Fields: [field('END_DATE')] };
  const tooEarly = { EndDate: 'End date must be after start date' };
  // The stored start is one hour, so an end at half an hour is too early, although it lies after
  // the entered 0. The hidden start gets no message.
  expect(await errorsOf({ StartDate: 0, EndDate: HOUR / 2 }, onlyEnd)).toEqual(tooEarly);
  // The entered 5 hours would be after the end at 2 hours, but the stored start of one hour is
  // before it.
  expect(await errorsOf({ StartDate: 5 * HOUR }, onlyEnd)).toEqual({});
});

test('a choice isn’t required where there is nothing to choose from', async () => {
  const more = { extensions: { ExtensionFieldOne: 'red' }, PriorityId: '', WorkTypeId: '' };
  // By default each field counts as having choices, so both empty ones are reported.
  expect(Object.keys(await errorsOf(more))).toEqual(['WorkTypeId', 'PriorityId']);
  expect(await errorsOf(more, settings, () => true)).toEqual({});
});

/**
 * AND and EQUALS are both 0 without a clash, since one is read as an operator and the other as a
 * comparator.
 */
const [AND, OR, EQUALS, UNEQUAL] = [0, 1, 0, 6];
const on = (Comparator: number, Values: string[], Operator = AND, Key = 'OrderTypeId') => ({
  Comparator,
  Values,
  Operator,
  Key,
});
// The order has type PM01. UNEQUAL with PM02 and PM01 holds because PM02 differs. In the mixed
// case the results are false and true: OR accepts them, AND doesn't, and every operator has to
// hold. A rule without conditions gives nothing.
test.each([
  [[on(EQUALS, ['PM02', 'PM01'])], true],
  [[on(UNEQUAL, ['PM02', 'PM01'])], true],
  [[on(UNEQUAL, ['PM01'])], false],
  [[on(EQUALS, ['PM02'], OR), on(EQUALS, ['high'], OR, 'PriorityId')], true],
  [[on(EQUALS, ['PM02'], OR), on(EQUALS, ['high'], AND, 'PriorityId')], false],
  [[], false],
])('the conditions %o give a checklist: %s', (Conditions, isGiven) => {
  // The repeated id shows that an order gets each checklist once.
  const rules = [{ Conditions, CheckListIds: ['a', 'a'] }];
  expect(getChecklistRules(rules, values).CheckListIds).toEqual(isGiven ? ['a'] : undefined);
});
