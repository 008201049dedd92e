/*
 * Checks how settings are found: by a path within a record, by the type and organisation of an
 * order, and by the organisations of the user. The path tests call plain functions, while the
 * others start the app with seeded records, load them by dispatching and ask the selectors. The
 * user mostly has north as the main organisation and south as a further one, which tells apart the
 * rules that look at one or the other.
 */
import { afterEach, describe, expect, it } from 'vitest';
import type { RootState } from '~/core/store';
import type { RecordOf } from '~/schema';
import { startApp } from '~tests/app';
import { selectMobileSettings, selectMobileSettingsProductConfirmationEF } from './mobileSettings';
import { getSettingsByPath, getWorkOrderSettingsByPath } from './settingsPath';
import { selectWocsByUserOrganization, selectWorkOrderCreationSettings } from './workOrderCreationSettings';
import { isOn, selectCanCreateOrder, selectSettings } from './workOrderSettings';

let app: Awaited<ReturnType<typeof startApp>>;
// The path tests start no app, so there may be nothing to stop.
afterEach(() => app?.stop());

const ada = { Email: 'ada@example.com', MainOrganizationId: 'north', Organizations: ['south'] };

describe('a path', () => {
  const settings = {
    On: true,
    Off: false,
    'Dotted.Name': 'found whole',
    Dotted: { Name: 'found in steps' },
    Block: { Fields: [{ Key: 'ADDRESS', IsVisible: true }] },
  };
  // A boolean on the way answers for everything below it, so 'On.Anything.Below' is true. If a
  // step before the last is missing, the answer is false, but a missing last step gives undefined.
  // A key that contains the dot wins over going in steps. Lists are searched by Key, so 'ADDRESS'
  // finds its entry, while 'length' is not taken as the property of the array.
  it.each([
    ['', settings],
    ['On.Anything.Below', true],
    ['Off.Anything', false],
    ['Missing', undefined],
    ['Missing.Below', false],
    ['Dotted.Name', 'found whole'],
    ['Block.Fields.ADDRESS', { Key: 'ADDRESS', IsVisible: true }],
    ['Block.Fields.ADDRESS.IsVisible', true],
    ['Block.Fields.STATUS.IsVisible', false],
    ['Block.Fields.length', undefined],
  ])('%s', (path, expected) => expect(getSettingsByPath(settings, path)).toEqual(expected));

  it('is on for all settings if it is on in one of them', () => {
    const on = { ServiceReport: { IsVisible: true } };
    const off = { ServiceReport: { IsVisible: false } };
    const ask = (all: Record<string, typeof on>) =>
      getWorkOrderSettingsByPath(all, 'ServiceReport.IsVisible');
    // The record that is off comes first, so taking the first one would give false. Without any
    // settings the result is an empty list, not false.
    expect([ask({ off, on }), ask({ off }), ask({})]).toEqual([true, false, []]);
  });
});

describe('the settings of an order', () => {
  // Shared by two records, so that both match the same order and their sequence has to decide.
  const northern = { RelevantOrderTypes: ['PM01'], Organizations: ['north'] };
  const records = {
    WorkOrderSettings: [
      { ...northern, WorkOrderSettingsId: 'first', Comment: { IsVisible: true, Types: ['A'] } },
      { ...northern, WorkOrderSettingsId: 'second', WorkOrderCreation: { IsVisible: true } },
      { WorkOrderSettingsId: 'south', RelevantOrderTypes: ['PM01'], Organizations: ['south'] },
      { WorkOrderSettingsId: 'far', RelevantOrderTypes: ['PM02'], Organizations: ['far'] },
    ],
  };
  // Lays the orders over a copy of the state. The store itself is not changed, so the selectors
  // must be given this copy.
  const withOrders = (state: RootState): RootState => ({
    ...state,
    orders: {
      ...state.orders,
      selectedId: 'a',
      byId: {
        a: { OrderTypeId: 'PM01', OrganizationId: 'north' },
        elsewhere: { OrderTypeId: 'PM01', OrganizationId: 'far' },
      },
    },
  });

  it('are the first that match its type and organisation', async () => {
    app = await startApp({ user: ada, records });
    await app.store.dispatch.workOrderSettings.getWorkOrderSettings();
    const state = withOrders(app.store.getState());

    // 'far' is dropped while loading, as the user belongs to no organisation that it lists.
    // 'south' stays because of her further organisation.
    expect(Object.keys(state.workOrderSettings)).toEqual(['first', 'second', 'south']);
    expect(selectSettings(state).WorkOrderSettingsId).toBe('first');
    expect(selectSettings(state, 'Comment.Types', 'a')).toEqual(['A']);
    // This order has a known type, but its organisation has no loaded settings. The selector then
    // gives an empty object, as it does for an unknown order, so callers can read from it without
    // a check.
    expect(selectSettings(state, 'StatusFlow', 'elsewhere')).toEqual({});
    expect(selectSettings(state, 'StatusFlow', 'unknown')).toEqual({});
    const orders = ['a', 'elsewhere', 'unknown'];
    expect(orders.map(id => isOn(state, 'Comment.IsVisible', id))).toEqual([true, false, false]);
    // @ts-expect-error there is no such flag
    expect(isOn(state, 'Comment.isVisible')).toBe(false);
    // The permission to create PM01 stands in 'second', although the order itself uses 'first'. So
    // this question is not limited to the first match. PM02 occurs only in 'far', which was not
    // loaded.
    expect([selectCanCreateOrder(state, 'PM01'), selectCanCreateOrder(state, 'PM02')]).toEqual([true, false]);
  });

  it("are replaced by the user's permissions in the asset browser", async () => {
    const reader = { Permissions: [{ Name: 'ASSET_BROWSER', Level: 1 }], Type: 'MOBILE' };
    // No work order settings are seeded, so the answers below can come only from the role.
    app = await startApp({
      user: { ...ada, Roles: [{ RoleAssignmentId: 'reader' }] },
      records: { RoleAssignment: [{ ...reader, RoleAssignmentId: 'reader' }] },
    });
    // The permissions of the role have to be in the store before the selector can derive anything
    // from them.
    await app.store.dispatch.roleAssignment.getRoleAssignment();
    const select = () => selectSettings(app.store.getState(), 'Asset.Description', '', true);
    // Level 1 lets the user see the field but not edit it.
    expect(select()).toEqual({ IsEditable: false, IsMandatory: false, IsVisible: true });
    // The same object must come back while the state is unchanged. A new one each time would look
    // like a change to whoever compares by reference.
    expect(select()).toBe(select());
    expect(isOn(app.store.getState(), 'Asset.Documents.IsVisible', '', true)).toBe(true);
  });
});

it('finds each kind of settings by its own rule for organisations', async () => {
  const south = { Organizations: ['south'] };
  app = await startApp({
    user: ada,
    records: {
      WorkOrderSettings: [{ ...south, WorkOrderSettingsId: 'south' }],
      MobileSettings: [{ ...south, MobileSettingsId: 'south' }],
      WorkOrderCreationSettings: [
        {
          WorkOrderCreationSettingsId: 'north',
          IsCreation: true,
          Organizations: ['north'],
          OrderTypes: ['PM01'],
        },
        { WorkOrderCreationSettingsId: 'south', IsFollowOn: true, OrderTypes: ['PM01', 'PM02'], ...south },
      ],
    },
  });
  const { dispatch, getState } = app.store;
  await dispatch.app.syncSettings();
  // Mobile settings go by the main organisation alone. The only record is for south and the user's
  // main one is north, so none is found.
  expect(getState().appError.errors).toEqual([{ key: 'MissingMobileSettings' }]);
  expect(Object.keys(getState().workOrderSettings)).toEqual(['south']);
  // The record for north allows creation, and north is her main organisation, yet it isn't found:
  // this rule looks at the list of further organisations, which has only south.
  expect(selectWocsByUserOrganization(getState(), 'IsCreation')).toBeUndefined();
  expect(selectWocsByUserOrganization(getState(), 'IsFollowOn')?.WorkOrderCreationSettingsId).toBe('south');
  // The form for a new order follows its type alone.
  const forms = ['PM01', 'PM02', 'PM03'].map(type => selectWorkOrderCreationSettings(getState(), type));
  // Both records know PM01, and the first one is taken. PM02 is only in the second, and PM03 in
  // neither.
  expect(forms.map(form => form?.WorkOrderCreationSettingsId)).toEqual(['north', 'south', undefined]);

  // Now south is the main organisation and the list is empty, so the record that was refused
  // before is found.
  dispatch.app.setUser({ ...ada, MainOrganizationId: 'south', Organizations: [] });
  await dispatch.app.syncSettings();
  expect(selectMobileSettings(getState()).MobileSettingsId).toBe('south');

  dispatch.app.reset();
  // The reset must clear the settings, or the next user would start with those of the last.
  expect(selectMobileSettings(getState())).toEqual({});
  await dispatch.workOrderSettings.getWorkOrderSettings();
  expect(getState().appError.errors).toContainEqual({ key: 'MissingWorkOrderSettings' });
});

it('shows the extension fields of spare parts that the settings enable', async () => {
  const define = (Property: string, IsActive: boolean): RecordOf<'ExtensionField'> => ({
    ExtensionFieldId: `ProductConfirmation~${Property}`,
    ObjectType: 'ProductConfirmation',
    Type: 'TEXT',
    Property,
    IsActive,
  });
  const enable = (ExtensionFieldName: string, more = {}) => ({
    TargetBusObject: 'ProductConfirmation',
    ExtensionFieldName,
    IsEnabled: true,
    ...more,
  });
  const fields = ['ExtensionFieldTwo', 'ExtensionFieldOne', 'ExtensionFieldThree'];
  app = await startApp({
    records: { ExtensionField: fields.map(field => define(field, field !== 'ExtensionFieldThree')) },
  });
  const { dispatch, getState } = app.store;
  await dispatch.extensionField.getExtensionField('ProductConfirmation');
  const select = () => selectMobileSettingsProductConfirmationEF(getState());
  // The definitions are loaded by now, so the null is due to the settings, which don't control the
  // fields yet.
  expect(select()).toBeNull();

  // Only the second field, ExtensionFieldOne, becomes required. For the others false is spread,
  // which adds nothing.
  const EnabledExtensionFieldsList = fields.map((field, i) => enable(field, i === 1 && { IsRequired: true }));
  dispatch.mobileSettings.setMobileSettings({
    ExtensionFieldsManagment: { IsProductConfirmationExtensionsManaged: true, EnabledExtensionFieldsList },
  });
  // One comes before Two, although the settings list them the other way round, because the order
  // is that of the loaded definitions. Three is enabled in the settings but not active, so it is
  // left out.
  expect(select()).toEqual([
    { ...define('ExtensionFieldOne', true), isRequired: true },
    { ...define('ExtensionFieldTwo', true), isRequired: false },
  ]);
});
