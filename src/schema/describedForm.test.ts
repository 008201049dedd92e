/*
 * Runs a table of records through `toDescribedForm` and checks for each the result, that the input
 * stays untouched, and that a described record comes back as the same object. The last check feeds
 * in the expected record, so a row's expectation must itself be fully in the described form.
 */
import { expect, test } from 'vitest';
import { type PoolName, toDescribedForm } from '.';

/**
 * Title, pool, record as sent, record as expected. '11,6' becomes '11.6' and then 11.6, while
 * 'soon' is no finite number, so its key is deleted.
 */
const cases: [string, PoolName, object, object][] = [
  [
    'leaves out what is null, unless the kind allows that',
    'TimeConfirmation',
    { Text: null, Duration: null, IsFinal: null, TimeZone: null, ToolId: null, ExtensionFieldOne: null },
    { ToolId: null, ExtensionFieldOne: null },
  ],
  [
    'leaves out other values in place of lists and records',
    'Asset',
    {
      CheckListIds: {},
      Metering: 'G',
      Registers: 5,
      Organizations: '',
      ManufacturerDetails: [],
      Warranties: {},
    },
    {},
  ],
  [
    'converts numbers and texts into each other',
    'WorkOrder',
    {
      ExternalId: 4711,
      Latitude: '48.1',
      Longitude: '11,6',
      StartDate: 'soon',
      Tags: [7],
      PlannedProducts: [{ Amount: '2' }],
    },
    { ExternalId: '4711', Latitude: 48.1, Longitude: 11.6, Tags: ['7'], PlannedProducts: [{ Amount: '2' }] },
  ],
  [
    'makes a list of a single entry',
    'WorkOrder',
    { Tags: 'urgent', AssetList: { AssetId: 'P7' } },
    { Tags: ['urgent'], AssetList: [{ AssetId: 'P7' }] },
  ],
  [
    'makes a list of numbered entries, but not of a map',
    'CheckListData',
    { Answers: { 1: { Values: { 0: 'dry', 2: 'clean' } } }, Tickets: { 1: { TicketId: 'T1' } } },
    { Answers: { 1: { Values: ['dry', 'clean'] } }, Tickets: [{ TicketId: 'T1' }] },
  ],
  [
    'does the same with the rows of a group',
    'SmartFormData',
    { Answers: [{ Values: { 1: 'dry', 2: { 0: 'wet', 2: 'dirty' } } }] },
    { Answers: [{ Values: ['dry', ['wet', 'dirty']] }] },
  ],
  [
    'reads flags that come as numbers or texts',
    'TimeConfirmation',
    { IsFinal: 1, IsOverNight: 0, IsNonWorkOrderTime: '0' },
    { IsFinal: true, IsOverNight: false, IsNonWorkOrderTime: false },
  ],
  [
    'looks into lists and maps, and keeps what it does not know',
    'CheckListData',
    { Answers: { a: { Values: null, Comment: '' }, b: null }, Tickets: [null, { Old: null }], Colour: null },
    { Answers: { a: { Comment: '' } }, Tickets: [{ Old: null }], Colour: null },
  ],
];
test.each(cases)('%s', (_, pool, sent, described) => {
  // Taken before the call, since a record changed in place would still equal itself.
  const before = structuredClone(sent);
  // Unlike `toEqual`, this fails if a dropped field is left behind as undefined.
  expect(toDescribedForm(pool, sent)).toStrictEqual(described);
  expect(sent).toEqual(before);
  // Fails if a converter rebuilds a list or nested record that needs no change, because the parent
  // is then copied too.
  expect(toDescribedForm(pool, described)).toBe(described);
});
