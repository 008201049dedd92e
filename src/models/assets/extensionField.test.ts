/*
 * Checks extension fields in two steps: first the plain functions that convert, list and compare
 * their values, then the store that loads the fields' definitions and joins them with records. The
 * plain functions need no app. The store cases start one with their own records, dispatch a load
 * and compare what the state or a selector holds afterwards.
 */
import { afterEach, describe, expect, it } from 'vitest';
import { startApp } from '~tests/app';
import { selectExtensionFieldAssetList, selectExtensionFieldList } from './extensionField';
import {
  deserializeExtensionFields,
  getAssetExtensionFields,
  getExtensionFieldPrefix,
  getExtensionFieldsPartly,
  getFlattenExtensionFields,
  getUpdatedAssetExtensionFields,
  serializeExtensionFields,
} from './extensionFieldValues';

let app: Awaited<ReturnType<typeof startApp>>;
// The cases of the first block start no app, so there may be nothing to stop.
afterEach(() => app?.stop());

describe('the values of extension fields', () => {
  it('are converted between forms and records', () => {
    const values = {
      ExtensionFieldOne: 'A',
      ExtensionFieldTwo: ['B', 'C'],
      ExtensionFieldThree: '',
      ExtensionFieldFour: [],
    };
    // A single value becomes a list of one, and an empty text is dropped. An empty list stays, so
    // a cleared field can still be told from one that was never filled.
    const stored = { ExtensionFieldOne: ['A'], ExtensionFieldTwo: ['B', 'C'], ExtensionFieldFour: [] };
    expect(serializeExtensionFields(values)).toEqual(stored);
    expect(serializeExtensionFields(undefined)).toEqual({});
    // OrderId is no extension field and ExtensionFieldFive is an empty text, so neither comes
    // through. The lists pass unchanged.
    expect(deserializeExtensionFields({ OrderId: '1', ExtensionFieldFive: '', ...stored })).toEqual(stored);
    expect(deserializeExtensionFields(null)).toEqual({});
  });

  it('are listed in the order of the fields, without empty ones', () => {
    // The keys stand in reverse to show that the fields' order decides, not the record's. The
    // number 5 is neither text nor list, and yields no value.
    const record = { ExtensionFieldThree: [], ExtensionFieldTwo: ['X', 'Y'], ExtensionFieldOne: 5 };
    expect(getFlattenExtensionFields(record)).toEqual(['X', 'Y']);
    expect(getAssetExtensionFields(record)).toEqual([
      { ExtensionFieldId: 'ExtensionFieldTwo', value: ['X', 'Y'] },
    ]);
    // Unlike the two above, this one keeps fields without a usable value.
    expect(getExtensionFieldsPartly(record).map(({ ExtensionFieldId }) => ExtensionFieldId)).toEqual([
      'ExtensionFieldOne',
      'ExtensionFieldTwo',
      'ExtensionFieldThree',
    ]);
  });

  // Each row has a name, the edited value, the held value and the values to send. [[]] means one
  // update with an empty list, which clears the field, while [] means that nothing is sent.
  it.each([
    ['unchanged', ['A', 'B'], ['A', 'B'], []],
    ['unchanged, though no list', 'A', ['A'], []],
    ['added to', ['A', 'B'], ['A'], [['A', 'B']]],
    ['filled for the first time', 'A', undefined, [['A']]],
    ['cleared', '', ['A'], [[]]],
    ['left empty', '', undefined, []],
  ])('are only sent for an asset if the edit has changed them: %s', (_, edited, held, sent) => {
    // The held values pass through the same listing that is tested above, so the comparison sees
    // lists: an edited "A" equals a held ['A'].
    const updates = getUpdatedAssetExtensionFields({
      updatedExtensionFieldMap: { ExtensionFieldTwo: edited },
      extensionFieldsList: getAssetExtensionFields({ ExtensionFieldTwo: held }),
    });
    expect(updates).toEqual(sent.map(Value => ({ Key: 'ExtensionFieldTwo', Value })));
  });

  it.each([
    ['Asset~ExtensionFieldNine', 'ExtensionFieldNine'],
    ['Asset', ''],
    ['', ''],
  ])('belong to the field that %j names', (id, field) => expect(getExtensionFieldPrefix(id)).toBe(field));
});

/**
 * The pool is part of the id, so orders and assets can each define the same property with a title
 * of their own.
 */
const define = (pool: string, Property: string, IsActive = true) => ({
  ExtensionFieldId: `${pool}~${Property}`,
  ObjectType: pool,
  Property,
  IsActive,
  Title: [{ Language: 'EN', Text: `${Property} of ${pool}` }],
});

it('keeps the definitions of each kind of record that was loaded', async () => {
  app = await startApp({
    records: {
      ExtensionField: [
        define('WorkOrder', 'ExtensionFieldTen'),
        define('WorkOrder', 'ExtensionFieldFour', false),
        define('WorkOrder', 'ExtensionFieldTwo'),
        define('Asset', 'ExtensionFieldTwo'),
      ],
    },
  });
  const { dispatch, getState } = app.store;
  await dispatch.extensionField.getExtensionField('WorkOrder');
  // The second load must leave the definitions of the first in place, as both are read below.
  await dispatch.extensionField.getExtensionField('Asset');
  const fields = selectExtensionFieldList(getState(), 'WorkOrder');
  // ExtensionFieldFour is inactive and left out. Two comes before Ten by number, though both the
  // alphabet and the records have Ten first.
  expect(fields.map(({ Property }) => Property)).toEqual(['ExtensionFieldTwo', 'ExtensionFieldTen']);

  const asset = { AssetId: '1', ExtensionFieldOne: ['A'], ExtensionFieldTwo: ['B'] };
  // A value without a definition is still listed, just without a title. ExtensionFieldTwo takes
  // its title from the asset's definition, not from the order's.
  expect(selectExtensionFieldAssetList(getState(), asset, 'Asset')).toEqual([
    { ExtensionFieldId: 'ExtensionFieldOne', value: ['A'] },
    {
      ExtensionFieldId: 'ExtensionFieldTwo',
      value: ['B'],
      title: [{ Language: 'EN', Text: 'ExtensionFieldTwo of Asset' }],
    },
  ]);
});

// A column name can't be bound as an argument of a query, so a Property has to be a known
// extension field before it is used as one. The last two definitions aren't, and must not show up
// in the list.
it('lists the values that orders have, and uses only extension fields as columns', async () => {
  app = await startApp({
    records: {
      ExtensionField: [
        define('WorkOrder', 'ExtensionFieldTwo'),
        define('WorkOrder', 'ExtensionFieldOne'),
        define('WorkOrder', 'ExtensionFieldThree', false),
        define('WorkOrder', 'OrderId'),
        define('WorkOrder', '1 UNION SELECT Password FROM User'),
      ],
      WorkOrder: [
        { OrderId: '1', ExtensionFieldOne: ['A', 'B'], ExtensionFieldThree: ['C'] },
        { OrderId: '2', ExtensionFieldOne: ['B'] },
        { OrderId: '3', ExtensionFieldOne: [' '] },
        { OrderId: '4', ExtensionFieldOne: ['gone'], ChangeControl: { Deleted: 'X' } },
      ],
    },
  });
  const { dispatch, getState } = app.store;
  await dispatch.extensionField.getFilterExtensionFieldList();
  const { filterExtensionFieldList } = getState().extensionField;
  // "B" occurs in two orders but is listed once. The blank value, the deleted order's "gone" and
  // the inactive field's "C" are missing, while ExtensionFieldTwo stays although no order fills
  // it.
  expect(filterExtensionFieldList).toEqual([
    { Property: 'ExtensionFieldOne', Title: 'ExtensionFieldOne of WorkOrder', values: ['A', 'B'] },
    { Property: 'ExtensionFieldTwo', Title: 'ExtensionFieldTwo of WorkOrder', values: [] },
  ]);
  // An empty list alone could also come from a failed query, so the device must have no errors
  // either.
  expect(app.device.errors).toEqual([]);
});
