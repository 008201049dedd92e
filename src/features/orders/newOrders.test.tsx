/*
 * Fills in the form for a new order and the one for extension fields in a browser, on top of an
 * app with a simulated device and cloud. Both tests call `open` first, which loads the settings
 * and shows the screens, and then navigate to their form. Each lets one write fail, checks that
 * the input is still there, and saves again with the device repaired.
 */
import { afterEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { Api } from '~/core/api';
import { navigationRef } from '~/routing/navigationRef';
import { ERoute, ExtensionFieldType } from '~/schema';
import { startWithOrder } from '~tests/order';
import { getRoute, showScreens } from '~tests/showScreens';
import { WorkOrderCreationScreen } from './Creation/WorkOrderCreationScreen';
import { ExtensionFieldsScreen } from './ExtensionFieldsScreen';

const { ORDER_DETAILS, WORK_ORDER_CREATION, EXTENSION_FIELDS } = ERoute;

let app: Awaited<ReturnType<typeof startWithOrder>>;
afterEach(() => app.stop());

const fields = ['ExtensionFieldOne', 'ExtensionFieldTwo'] as const;
const order = { OrderId: 'valve', OrganizationId: 'north', OrderTypeId: 'PM03', ExtensionFieldOne: ['Red'] };

async function open() {
  // The settings differ on purpose: a new order requires both extension fields, while for an
  // existing order only the first is visible and editable. The second is thus mandatory but locked
  // when valve is corrected.
  app = await startWithOrder({
    ExtensionField: fields.map(Property => ({
      ExtensionFieldId: `WorkOrder~${Property}`,
      ObjectType: 'WorkOrder',
      Property,
      Type: ExtensionFieldType.TEXT,
      Title: [{ Language: 'EN', Text: Property }],
      IsActive: true,
    })),
    WorkOrder: [order],
    WorkOrderSchedulingAssignment: [
      { WorkOrderSchedulingAssignmentId: 'valve-ada', OrderId: 'valve', UserId: 'ada@example.com' },
    ],
    WorkOrderSettings: [
      {
        WorkOrderSettingsId: 'calls',
        Organizations: ['north'],
        RelevantOrderTypes: ['PM03'],
        ExtensionField: { 'WorkOrder~ExtensionFieldOne': { IsVisible: true, IsEditable: true } },
      },
    ],
    WorkOrderCreationSettings: [
      {
        WorkOrderCreationSettingsId: 'new',
        OrderTypes: ['PM03'],
        IsCreation: true,
        HasDirectProcessing: true,
        ExtensionField: Object.fromEntries(
          fields.map(field => [`WorkOrder~${field}`, { IsMandatory: true }]),
        ),
      },
    ],
    OrderType: [{ OrderType: 'PM03' }],
  });
  const { dispatch } = app.store;
  // The forms read these from the store, so they are loaded before a screen is shown.
  await Promise.all([
    dispatch.workOrderCreationSettings.getWorkOrderCreationSettings(),
    dispatch.orderTypes.getOrderTypes(),
    dispatch.extensionField.getExtensionField('WorkOrder'),
  ]);
  await showScreens(app.store, ORDER_DETAILS, {
    [WORK_ORDER_CREATION]: WorkOrderCreationScreen,
    [EXTENSION_FIELDS]: ExtensionFieldsScreen,
  });
}
/**
 * The name has to match exactly, so a button that merely contains it isn't pressed.
 */
const press = (name: string) => page.getByRole('button', { name, exact: true }).click();

test('a new order keeps its input through a reload and a failed write', async () => {
  await open();
  navigationRef.navigate(WORK_ORDER_CREATION);
  await page.getByLabelText('Title', { exact: true }).fill('Leak');
  await page.getByRole('combobox', { name: 'Work Order Type' }).click();
  await page.getByRole('option', { name: 'PM03' }).click();
  const isDirect = page.getByRole('checkbox');
  await isDirect.click();
  // The box starts checked, as the settings allow direct processing, and the click has cleared it.
  // Loading the settings anew must not bring the default back.
  await app.store.dispatch.workOrderCreationSettings.getWorkOrderCreationSettings();
  await expect.element(isDirect).not.toBeChecked();
  await isDirect.click();

  app.device.broken.add('insertOrUpdateBusinessObject');
  await press('create');
  // Polled, as the click returns before the write has failed. Exactly one error may be reported.
  await expect.poll(() => app.reports.map(({ kind }) => kind)).toEqual(['error']);
  await expect.element(page.getByLabelText('Title', { exact: true })).toHaveValue('Leak');
  app.device.broken.clear();
  await press('create');
  await expect.poll(getRoute).toBe(ORDER_DETAILS);
  const titles = [...((await Api.get('WorkOrder'))?.values() ?? [])].map(({ Title }) => Title);
  // One order, not two: the failed attempt must not leave a record behind that the second one adds
  // to.
  expect(titles.filter(title => title === 'Leak')).toHaveLength(1);
});

test('an extension field is corrected alone, and a mandatory one that is locked does not bar that', async () => {
  await open();
  app.store.dispatch.orders.setSelectedId('valve');
  const extensionFields = { ExtensionFieldOne: ['Red'], ExtensionFieldTwo: ['-'] };
  navigationRef.navigate(EXTENSION_FIELDS, { order, extensionFields });
  const field = page.getByLabelText('ExtensionFieldOne');
  const save = page.getByRole('button', { name: 'Save' });
  // Nothing has changed yet, so there is nothing to save.
  await expect.element(save).toBeDisabled();
  // `ExtensionFieldOne` is mandatory, so emptying it is a change that still can't be saved.
  await field.fill('');
  await expect.element(page.getByText('This field is required')).toBeVisible();
  await expect.element(save).toBeDisabled();
  await field.fill('Blue');

  app.device.broken.add('insertOrUpdateBusinessObject');
  await save.click();
  await expect.poll(() => app.reports.map(({ kind }) => kind)).toEqual(['error']);
  await expect.element(field).toHaveValue('Blue');
  app.device.broken.clear();
  // The office fills in the other field while the form is open and still holds '-' for it. If the
  // form sent all its values, it would overwrite this.
  app.device.cloud.records.put('WorkOrder', { ...order, ExtensionFieldTwo: ['By the office'] });
  await app.sync();
  await save.click();
  await expect.poll(getRoute).toBe(ORDER_DETAILS);
  // The screen closes before the cloud necessarily has the record, hence the poll.
  await expect
    .poll(() => app.device.cloud.records.get('WorkOrder', 'valve'))
    .toMatchObject({ ExtensionFieldOne: ['Blue'], ExtensionFieldTwo: ['By the office'] });
});
