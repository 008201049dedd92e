/*
 * Checks the selectors of the reference data against an app that is started anew for each test
 * with the records below. Settings and types are synced first, and getState then adds a selected
 * order, on whose type and organization many of the results depend. Status sets and catalogues are
 * loaded by the tests that need them.
 */
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import type { RootState } from '~/core/store';
import { setLanguage } from '~/i18n';
import { ActivityTypes } from '~/schema';
import { startApp } from '~tests/app';
import { selectActivityType, selectTypes } from './activityTypes';
import { selectCatalogs, selectCodes } from './catalog';
import { selectCommentType, selectCommentTypesBySettings } from './commentTypes';
import { selectHintsType, selectHintsTypes } from './hintsTypes';
import { selectOrderTypesBySettings } from './orderTypes';
import { selectPriorities, selectPriority } from './priority';
import { selectReadingNotes } from './readingNotes';
import { selectStatus, selectStatusSet } from './statusSet';
import { selectWorkTypes } from './workTypes';

/**
 * Translations with English as their only language.
 */
const label = (Text: string) => [{ Language: 'EN', Text }];
/**
 * The text follows from the id: 'leak' gets the label 'code leak'.
 */
const codes = (...ids: string[]) => ids.map(CodeId => ({ CodeId, Descriptions: label(`code ${CodeId}`) }));
/**
 * Makes settings apply to an order of type PM01 in the organization 'north'. Settings 'b' override
 * the order type with PM02, so each order type has its own list of activity types.
 */
const matching = { RelevantOrderTypes: ['PM01'], Organizations: ['north'] };

/**
 * Some ids lead nowhere: the comment type 'GONE' and the order type 'PM03' are allowed by settings
 * but have no record. Others have a record but are not allowed, such as 'REJECTED' and 'PM02'.
 */
const records = {
  CommentType: [
    { CommentTypeId: 'NOTE', Descriptions: [...label('Note'), { Language: 'DE', Text: 'Notiz' }] },
    { CommentTypeId: 'REJECTED', Descriptions: label('Rejected') },
  ],
  ActivityType: [
    { ActivityTypeId: 'work', Type: 'CUSTOM', Format: 'OWN', Descriptions: label('Work'), IsGlobal: true },
    { ActivityTypeId: 'lift', Type: 'TOOL', Unit: 'H', Descriptions: label('Lift') },
    {
      ActivityTypeId: 'travel',
      Type: 'CUSTOM',
      Descriptions: label('Travel'),
      ActivityTypeDetails: [{ Language: 'EN', Title: 'On the road' }],
    },
    { ActivityTypeId: 'weld', Format: 'TIME_FIELD_RANGE' },
    { ActivityTypeId: 'crane', Type: 'TOOL', Format: 'TIME_FIELD_NUMBER' },
    { ActivityTypeId: ActivityTypes.DRIVEN_TO, Format: 'TIME_FIELD_RANGE', Unit: 'MIN' },
  ],
  OrderType: [
    { OrderType: 'PM01', Descriptions: label('Repair'), Priorities: ['high'], WorkTypes: ['inside'] },
    { OrderType: 'PM02', Descriptions: label('Inspection') },
    { OrderType: 'PM09' },
  ],
  Priority: [
    { PriorityId: 'low', Descriptions: label('Low') },
    { PriorityId: 'high', Descriptions: label('High') },
  ],
  WorkType: [{ WorkTypeId: 'inside', Descriptions: label('Inside') }, { WorkTypeId: 'outside' }],
  WorkOrderSettings: [
    {
      ...matching,
      WorkOrderSettingsId: 'a',
      Comment: { Types: ['NOTE', 'GONE'] },
      TimeConfirmation: {
        Types: [
          { Key: 'work', Type: 'TIME_FIELD_RANGE', HasText: true },
          { Key: 'lift', Type: 'TIME_FIELD_NUMBER' },
        ],
      },
    },
    {
      ...matching,
      WorkOrderSettingsId: 'b',
      RelevantOrderTypes: ['PM02'],
      TimeConfirmation: { Types: [{ Key: 'weld' }, { Key: 'crane' }] },
    },
  ],
  WorkOrderCreationSettings: [
    { WorkOrderCreationSettingsId: 'a', IsCreation: true, OrderTypes: ['PM01', 'PM03', 'PM09'] },
  ],
  HintsType: [
    { HintsTypeId: '1', Language: 'EN', Type: 'DOG', Text: 'Beware of the dog' },
    { HintsTypeId: '2', Language: 'DE', Type: 'DOG', Text: 'Bissiger Hund' },
  ],
  ReadingNote: [
    { ReadingNoteId: '1', Language: 'EN', Text: 'Broken', IsDeviceReplacement: 1 },
    { ReadingNoteId: '2', Language: 'EN', Text: 'Estimated', IsDeviceReplacement: 0 },
    { ReadingNoteId: '3', Language: 'DE', Text: 'Defekt', IsDeviceReplacement: 1 },
  ],
  StatusSet: [
    { StatusSetId: 'a', Statuses: [{ StatusId: 'ON', Descriptions: label('Running') }] },
    { StatusSetId: 'empty' },
  ],
  Catalog: [
    {
      CatalogId: 'damages',
      CodeGroups: [
        { CodeGroupId: 'water', Codes: codes('leak', 'flood') },
        { CodeGroupId: 'fire', Codes: codes('smoke') },
        { CodeGroupId: 'air', Codes: codes('draught') },
      ],
    },
    { CatalogId: 'causes' },
  ],
};

let app: Awaited<ReturnType<typeof startApp>>;
/** The store's state with a selected order. */
const getState = (order = { OrderTypeId: 'PM01', OrganizationId: 'north' }): RootState => {
  // Only a copy of the state gets the order, the store itself is unchanged. A state taken before a
  // dispatch is therefore out of date, and tests call this again after each change.
  const state = app.store.getState();
  return { ...state, orders: { ...state.orders, selectedId: '1', byId: { 1: order } } };
};

beforeEach(async () => {
  app = await startApp({ user: { Email: 'ada@example.com', MainOrganizationId: 'north' }, records });
  // The selectors only read the state and load nothing, so both syncs have to be done before a
  // test begins.
  await app.store.dispatch.app.syncSettings();
  await app.store.dispatch.app.syncTypes();
});
afterEach(() => app.stop());

it("offers the comment types that the order's settings allow, in the app's language", () => {
  // Takes a new state on each call. Undefined stands for the default order, in 'north'.
  const select = (organization?: string) =>
    selectCommentTypesBySettings(
      getState(organization ? { OrderTypeId: 'PM01', OrganizationId: organization } : undefined),
    );
  expect(select()).toEqual([{ key: 'NOTE', value: 'NOTE', title: 'Note' }]);
  // No settings are for the organization 'far', which gives an empty list and not null.
  expect(select('far')).toEqual([]);

  // The records stay the same here, so a cached English result must not survive the change of
  // language.
  setLanguage('DE');
  expect(select()).toEqual([{ key: 'NOTE', value: 'NOTE', title: 'Notiz' }]);
  expect(selectCommentType(getState(), 'GONE')).toEqual({ Key: 'GONE', Description: '' });

  // These settings match the order but say nothing about comments, which gives null, unlike the
  // empty list for 'far'. The id is taken out to serve as the key.
  const { WorkOrderSettingsId, ...settings } = { ...matching, WorkOrderSettingsId: 'a' };
  app.store.dispatch.workOrderSettings.setWorkOrderSettings({ [WorkOrderSettingsId]: settings });
  expect(select()).toBeNull();
});

describe('a time entry', () => {
  it('can have the types in the settings, or all types of a format', () => {
    // What the selector fills in for fields that the records of both types lack.
    const listed = { ActivityTypeDetails: [], IsActive: false, Organizations: [] };
    // The format in the settings wins over that of the type: 'work' has 'OWN' in its record but
    // gets TIME_FIELD_RANGE. The order is that of the settings.
    expect(selectTypes(getState())).toEqual([
      {
        ...listed,
        Key: 'work',
        key: 'work',
        value: 'work',
        title: 'Work',
        Format: 'TIME_FIELD_RANGE',
        HasText: true,
        IsGlobal: true,
      },
      {
        ...listed,
        Key: 'lift',
        key: 'lift',
        value: 'lift',
        title: 'Lift',
        Format: 'TIME_FIELD_NUMBER',
        HasText: false,
        IsGlobal: false,
      },
    ]);
    // The format is compared with the record's Type and the settings play no part, so 'travel' is
    // found although they don't list it. Its title comes from the details, which go before the
    // descriptions.
    const custom = selectTypes(getState(), '', 'CUSTOM');
    expect(Object.fromEntries(custom.map(({ value, title }) => [value, title]))).toEqual({
      work: 'Work',
      travel: 'On the road',
    });
  });

  // For a tool, only a type with Type 'TOOL' keeps its format: 'lift' does, while 'work' becomes a
  // dropdown. 'travel' has no format and isn't in the settings, so its own Type 'CUSTOM' is used.
  // Without a unit in the record the result is MIN.
  it.each([
    ['work', false, { Type: 'TIME_FIELD_RANGE', Description: 'Work', Unit: 'MIN' }],
    ['work', true, { Type: 'TIME_FIELD_DROPDOWN', Description: 'Work', Unit: 'MIN' }],
    ['lift', true, { Type: 'TIME_FIELD_NUMBER', Description: 'Lift', Unit: 'H' }],
    ['travel', false, { Type: 'CUSTOM', Description: 'On the road', Unit: 'MIN' }],
  ])('has the fields of the type %s, for a tool: %s', (id, forTool, expected) =>
    expect(selectActivityType(getState(), '', id, forTool)).toMatchObject({ ...expected, ActivityType: id }),
  );

  it.each([
    ['weld', false, { Type: 'TIME_FIELD_RANGE' }],
    ['crane', true, { Type: 'TIME_FIELD_NUMBER' }],
  ])("has the type %s's own fields where the settings name none, for a tool: %s", (id, forTool, expected) => {
    // An order of type PM02 gets settings 'b', whose entries have only a key. The format then
    // comes from the record, as TIME_FIELD_RANGE for 'weld'.
    const state = getState({ OrderTypeId: 'PM02', OrganizationId: 'north' });
    expect(selectActivityType(state, '', id, forTool)).toMatchObject(expected);
  });

  // The record itself has TIME_FIELD_RANGE and MIN. Being a distance overrides both, whether or
  // not it is for a tool.
  it.each([false, true])('has kilometres for a distance, for a tool: %s', forTool =>
    expect(selectActivityType(getState(), '', ActivityTypes.DRIVEN_TO, forTool)).toMatchObject({
      Type: 'TIME_FIELD_NUMBER',
      Unit: 'KM',
    }),
  );

  it('has no unknown type', () => expect(selectActivityType(getState(), '', 'gone')).toBeNull());
});

it('offers the values that the type of a new order allows', () => {
  const state = getState();
  const choice = (key: string, value: string, title: string) => ({ key, value, title, selected: false });
  // 'PM03' is allowed but has no record, and 'PM02' has a record but isn't allowed. 'PM09' has no
  // description, so its title is the bare id without a dash.
  expect(selectOrderTypesBySettings(state, 'IsCreation')).toEqual([
    choice('OrderTypeId', 'PM01', 'PM01 - Repair'),
    choice('OrderTypeId', 'PM09', 'PM09'),
  ]);
  // No settings have the flag IsFollowOn, so there is no list at all.
  expect(selectOrderTypesBySettings(state, 'IsFollowOn')).toBeNull();
  expect(selectPriorities(state, 'PM01')).toEqual([choice('PriorityId', 'high', 'High')]);
  // Without an order type both priorities are offered, with an unknown one none.
  expect([selectPriorities(state), selectPriorities(state, 'gone')].map(({ length }) => length)).toEqual([
    2, 0,
  ]);
  expect(selectWorkTypes(state, 'PM01')).toEqual([choice('WorkTypeId', 'inside', 'Inside')]);
  expect([selectPriority(state, 'low').PriorityId, selectPriority(state, 'gone')]).toEqual(['low', {}]);
});

it('loads notes in one language only, also after a change of language', async () => {
  expect(selectHintsTypes(getState())).toEqual([{ label: 'Beware of the dog', key: 'DOG', value: 'DOG' }]);
  // Note 2 is in English too, but is left out because it isn't for a device replacement.
  expect(selectReadingNotes(getState())).toEqual([{ key: '1', value: '1', title: 'Broken' }]);

  // Both settings are needed: reading notes follow the user's language, hints that of the app.
  app.store.dispatch.app.setUser({ Email: 'ada@example.com', Language: 'DE' });
  setLanguage('DE');
  // The store holds the texts of one language only, so the German ones have to be loaded.
  await app.store.dispatch.app.syncTypes();
  expect(selectHintsType(getState(), 'DOG')?.Text).toBe('Bissiger Hund');
  expect(selectReadingNotes(getState())).toEqual([{ key: '3', value: '3', title: 'Defekt' }]);
});

it('finds the labels of asset statuses', async () => {
  await app.store.dispatch.statusSet.getStatusSet();
  const state = getState();
  expect(selectStatusSet(state, 'a')).toEqual([{ key: 'ON', value: 'ON', title: 'Running' }]);
  // A set without statuses gives an empty list, and an unknown set below gives an empty label.
  expect(selectStatusSet(state, 'empty')).toEqual([]);
  expect([selectStatus(state, 'a', 'ON'), selectStatus(state, 'gone', 'ON')]).toEqual(['Running', '']);
});

it('keeps the catalogues of one screen while another loads its own', async () => {
  const { getCatalogs } = app.store.dispatch.catalog;
  await getCatalogs(['damages', '', undefined]);
  await getCatalogs(['']);
  // Makes the next load fail. It must neither throw nor remove the catalogue that is already held.
  app.device.broken.add('queryBusinessObjects');
  await getCatalogs(['causes']);
  app.device.broken.clear();
  const select = () => selectCodes(getState(), 'damages', ['air', 'water']);
  // The codes come in the order of the catalogue's groups, 'water' before 'air', and not in the
  // order of the ids asked for.
  expect(select().map(({ value }) => value)).toEqual(['leak', 'flood', 'draught']);
  // Each call passes a new state and a new array of ids, yet the result is the same object. This
  // works because the selector compares the ids one by one and not the array.
  expect(select()).toBe(select());
  expect(selectCatalogs(getState(), 'damages', ['fire'], 'Damages')).toMatchObject({
    catalog: { CatalogId: 'damages' },
    codeGroups: [{ CodeGroupId: 'fire' }],
    type: 'Damages',
  });

  // With the device working again the second catalogue is added beside the first.
  await getCatalogs(['causes']);
  expect(Object.keys(getState().catalog)).toEqual(['damages', 'causes']);
});
