/*
 * Checks how changes to assets and their classifications are stored, shown and exchanged with the
 * office. Most tests open an app with one pump, write through the update or classify helper, and
 * compare the records on the device, the selectors' view and the cloud. The helpers work on the
 * shared app variable, so open has to finish before they are used. One test brings its own plain
 * cloud and device instead.
 */
import { afterEach, expect, it, onTestFinished } from 'vitest';
import { Api } from '~/core/api';
import { store } from '~/core/store';
import type { RecordOf } from '~/schema';
import { startWithOrder } from '~tests/order';
import { startPlainCloud, startPlainDevice } from '~tests/plainBackEnd';
import { setSelection } from '../orders/selection';
import { assetValidator } from './assetValidator';
import { selectAssetHints, selectChangedAsset, selectIsClassified } from './pendingChanges';

let app: Awaited<ReturnType<typeof startWithOrder>>;
afterEach(() => app.stop());

const assetId = 'pump';
/**
 * The flag decides where a change belongs: to the selected assignment, here pump-ada, or to none
 * if it comes from the asset browser.
 */
const inOrder = { assetId, isAssetBrowser: false };
const inBrowser = { assetId, isAssetBrowser: true };
/**
 * Turns { Location: 'Roof' } into [{ Key: 'Location', Value: 'Roof' }]. The order of the keys
 * matters in expectations, as arrays are compared position by position.
 */
const fields = (values: Record<string, unknown>) =>
  Object.entries(values).map(([Key, Value]) => ({ Key, Value }));

const machine: RecordOf<'Asset'> = {
  AssetId: assetId,
  Description: 'Old',
  AssetStatusId: 'ON',
  ManufacturerDetails: { Name: 'Norrflow', Model: 'CP' },
};
const group = (AssetAttributeGroupId: string) => ({
  AssetAttributeGroupId,
  AssetAttributes: [{ AssetAttributeId: 'size', Values: ['1'] }],
});
/**
 * A pool passed in replaces the default pool of that name as a whole: a test that gives its own
 * Asset list has no pump unless it adds one.
 */
const open = (more: Parameters<typeof startWithOrder>[0] = {}) =>
  startWithOrder({
    Asset: [machine],
    AssetModelData: [
      { AssetModelDataId: 'M', AssetId: assetId, AssetAttributeGroups: [group('a'), group('b')] },
    ],
    ...more,
  });

const update = (change: typeof inOrder, values: Record<string, unknown>) =>
  app.store.dispatch.assetUpdate.updateAsset({ ...change, UpdatedFields: fields(values) });
/**
 * Without values this still counts as classifying the asset by the group, which the test of
 * mandatory classifications relies on.
 */
const classify = (change: typeof inOrder, groupId: string, values: Record<string, unknown> = {}) =>
  app.store.dispatch.assetUpdate.createClassification({
    ...change,
    groups: [{ groupId, UpdatedFields: fields(values) }],
  });
/**
 * Reads the records from the device's storage rather than the store's state, so a change that was
 * merely shown wouldn't pass.
 */
const stored = async () => [...(await Api.getOrThrow('AssetUpdate')).values()];
const shown = () => selectChangedAsset(app.store.getState(), assetId);

it('collects the changes of an asset in one record, and keeps those of the asset browser apart', async () => {
  app = await open();
  await app.store.dispatch.assets.getAssetById(assetId);
  // Both changes start before either is stored. If each were built on the same old record, the
  // later write would lose the other's field.
  await Promise.all([update(inOrder, { Description: 'New' }), update(inOrder, { AssetStatusId: 'OFF' })]);
  await update(inOrder, { Description: 'Newer', ManufacturerDetails: { Name: '' } });
  // Details are merged field by field: the emptied Name from the step before has to survive next
  // to the new Model.
  await update(inOrder, { ManufacturerDetails: { Model: 'CP 2' } });
  await Promise.all([update(inBrowser, { Description: 'Seen' }), update(inBrowser, { Location: 'Cellar' })]);

  // Six updates have to end up in two records, one for the order and one for the asset browser.
  const [ofOrder, ofBrowser, ...others] = await stored();
  expect(others).toEqual([]);
  // The record's id joins the assignment and the asset with "~", so a further change finds the
  // same record again.
  expect(ofOrder).toMatchObject({
    AssetUpdateId: 'pump-ada~pump',
    WorkOrderSchedulingAssignmentId: 'pump-ada',
    UpdatedFields: fields({
      AssetStatusId: 'OFF',
      Description: 'Newer',
      ManufacturerDetails: { Name: '', Model: 'CP 2' },
    }),
  });
  expect(ofBrowser).toMatchObject({
    WorkOrderSchedulingAssignmentId: '',
    UpdatedFields: fields({ Description: 'Seen', Location: 'Cellar' }),
  });
  // Everywhere the latest changes are shown, whichever order they belong to.
  expect(shown()).toMatchObject({
    AssetStatusId: 'OFF',
    Description: 'Seen',
    Location: 'Cellar',
    ManufacturerDetails: { Name: '', Model: 'CP 2' },
  });
});

it('gives way to the office once that has applied a change', async () => {
  app = await open();
  await app.store.dispatch.assets.getAssetById(assetId);
  await update(inOrder, { Description: 'New', ManufacturerDetails: { Name: '' } });
  await classify(inOrder, 'a', { size: ['2', '3'] });
  await app.sync();
  const { records } = app.device.cloud;
  const applied = { Description: 'New', ManufacturerDetails: { Name: '', Model: 'CP' } };
  expect(records.get('Asset', assetId)).toMatchObject(applied);
  // Group a takes the new values, and group b, which nobody touched, has to come through
  // unchanged.
  expect(records.get('AssetModelData', 'M')?.AssetAttributeGroups).toEqual([
    { ...group('a'), AssetAttributes: [{ AssetAttributeId: 'size', Values: ['2', '3'] }] },
    group('b'),
  ]);

  // The local change to Description is already applied by now. If it were still laid over the
  // asset, the office's newer text would stay hidden.
  records.put('Asset', { ...records.get('Asset', assetId), Description: 'By the office' });
  await app.sync();
  expect(shown().Description).toBe('By the office');
  expect(selectIsClassified(app.store.getState(), assetId)).toBe(true);

  // Changing another field afterwards mustn't send the applied Description again, or "New" would
  // overwrite the office's text.
  await update(inOrder, { AssetStatusId: 'OFF' });
  await app.sync();
  expect(records.get('Asset', assetId)).toMatchObject({ Description: 'By the office', AssetStatusId: 'OFF' });
});

it("sends all of the manufacturer's details, but doesn't undo what the office corrects meanwhile", async () => {
  app = await open();
  await app.store.dispatch.assets.getAssetById(assetId);
  await update(inOrder, { ManufacturerDetails: { Model: 'CP 2' } });
  const { records } = app.device.cloud;
  const correct = (Name: string) =>
    records.put('Asset', { ...machine, ManufacturerDetails: { ...machine.ManufacturerDetails, Name } });
  // The office corrects Name between the edit and the sync. The device still knew "Norrflow" when
  // Model was edited, so sending that along unchecked would undo the correction.
  correct('Nordflow');
  await app.sync();
  const result = { Name: 'Nordflow', Model: 'CP 2' };
  expect(records.get('Asset', assetId)).toMatchObject({ ManufacturerDetails: result });
  expect(shown().ManufacturerDetails).toEqual(result);
});

it('sends whole details to a back end that keeps what it gets, and shows what the office has corrected', async () => {
  // The details include a number, an empty text and a zero on purpose. What is sent has the year
  // as the text '2015' and leaves out the empty PartId and the zero month.
  const ManufacturerDetails = {
    Name: 'Norrflow',
    Model: 'CP',
    PartId: '',
    ConstructionYear: 2015,
    ConstructionMonth: 0,
  };
  const cloud = startPlainCloud({ Asset: [{ ...machine, ManufacturerDetails }] });
  const device = await startPlainDevice(cloud);
  // This device isn't held in the shared variable, so it needs its own cleanup, which also runs if
  // the test fails.
  onTestFinished(device.stop);
  device.openOrder();
  const edit = (values: object) =>
    store.dispatch.assetUpdate.updateAsset({
      ...inOrder,
      UpdatedFields: fields({ ManufacturerDetails: values }),
    });
  // Answers a pair: the details as the cloud received them, and as the app shows them. The first
  // updated field is the details because this test edits nothing else. Loading the asset again
  // after the sync brings the office's correction into view.
  const sync = async () => {
    await device.sync();
    await store.dispatch.assets.getAssetById(assetId);
    const sent = cloud.get('AssetUpdate', 'pump-ada~pump') as RecordOf<'AssetUpdate'>;
    return [
      sent.UpdatedFields?.[0]?.Value,
      selectChangedAsset(store.getState(), assetId).ManufacturerDetails,
    ];
  };
  await edit({ Model: 'CP 2' });
  await edit({ Country: 'SE' });
  const edited = { Name: 'Norrflow', Model: 'CP 2', Country: 'SE' };
  expect(await sync()).toEqual([{ ...edited, ConstructionYear: '2015' }, expect.objectContaining(edited)]);

  cloud.write('Asset', { ...machine, ManufacturerDetails: { ...ManufacturerDetails, Name: 'Nordflow' } });
  // Nothing was edited since the last sync, so the sent record still has "Norrflow", while the
  // view already has the corrected name.
  expect(await sync()).toMatchObject([edited, { ...edited, Name: 'Nordflow' }]);
  // The next edit takes up the corrected name, so sent and shown details agree again. The emptied
  // Model is sent as an empty text and not left out.
  await edit({ Model: '' });
  const corrected = { Name: 'Nordflow', Model: '', Country: 'SE' };
  expect(await sync()).toMatchObject([corrected, corrected]);
});

it('shows the notes on a meter as the technician has left them, even if none is left', async () => {
  const Hints = [{ HintId: '1', Text: 'Behind the panel' }];
  app = await open({ Asset: [{ AssetId: 'meter', Metering: { Level: '-1', Hints } }] });
  await app.store.dispatch.assets.getAssetById('meter');
  const hints = () => selectAssetHints(app.store.getState(), [{ AssetId: 'meter' }]);
  expect(hints()).toEqual(Hints);
  // An empty list is a change of its own. Treating it like a missing one would bring back the note
  // that the technician removed.
  await update({ assetId: 'meter', isAssetBrowser: false }, { Metering: { Hints: [] } });
  expect(hints()).toEqual([]);
});

it('shows an asset in the form of its kind, whatever the value of a change is', async () => {
  app = await open();
  await app.store.dispatch.assets.getAssetById(assetId);
  // None of these values fits its field. The number has to become the text "7", and a null has to
  // remove the property, even though the stored pump has details.
  await update(inOrder, { Metering: { Hints: null }, ManufacturerDetails: null, Description: 7 });
  expect(shown()).toMatchObject({ Metering: {}, Description: '7' });
  expect(shown()).not.toHaveProperty('ManufacturerDetails');
  expect(shown().Metering).not.toHaveProperty('Hints');
});

it('keeps the later of two changes to a field, also if they belong to two orders', async () => {
  const lamp = { OrderId: 'lamp', OrganizationId: 'north' };
  app = await open({
    WorkOrder: [{ ...lamp, OrderTypeId: 'REPAIR' }],
    WorkOrderSchedulingAssignment: [
      { ...lamp, WorkOrderSchedulingAssignmentId: 'lamp-ada', UserId: 'ada@example.com' },
    ],
  });
  await app.store.dispatch.assets.getAssetById(assetId);
  // Offline, all three changes stay pending together, so the outcome depends on how they are
  // ranked against each other.
  app.device.goOffline();
  await update(inOrder, { Location: 'Cellar' });
  setSelection('lamp-ada');
  await update(inOrder, { Location: 'Roof' });
  setSelection('pump-ada');
  // The record of pump-ada is now the last one touched, but its Location is older than that of
  // lamp-ada. If the age of whole records counted, "Cellar" would win over "Roof".
  await update(inOrder, { Description: 'Loud' });
  expect(shown()).toMatchObject({ Location: 'Roof', Description: 'Loud' });
  app.device.goOnline();
  await app.sync();
  const stored = app.device.cloud.records.get('Asset', assetId);
  expect(stored).toMatchObject({ Location: 'Roof', Description: 'Loud' });
});

it('finds the change of a colleague on the same order, and extends it', async () => {
  // Both assignments share the order and the group, which makes them parts of one split job for
  // two users.
  const part = { OrderId: 'pump', GroupId: 'G', IsSplit: true, OrganizationId: 'north' };
  app = await open({
    WorkOrderSchedulingAssignment: [
      { ...part, WorkOrderSchedulingAssignmentId: 'one', UserId: 'ada@example.com' },
      { ...part, WorkOrderSchedulingAssignmentId: 'two', UserId: 'bob@example.com' },
    ],
    AssetUpdate: [
      {
        AssetUpdateId: 'two~pump',
        AssetId: assetId,
        ObjectId: assetId,
        ObjectType: 'Asset',
        WorkOrderSchedulingAssignmentId: 'two',
        UpdatedFields: fields({ Description: 'By Bob' }),
      },
    ],
  });
  // The selected assignment is "one", but the existing change belongs to "two", so it has to be
  // found through what the assignments share.
  app.store.dispatch.workOrderSchedulingAssignment.setSelectedId('one');
  expect(shown().Description).toBe('By Bob');
  await update(inOrder, { AssetStatusId: 'OFF' });
  expect(shown()).toMatchObject({ Description: 'By Bob', AssetStatusId: 'OFF' });
  // A single record proves that Bob's was extended and no second one was created for Ada's
  // assignment.
  expect(await stored()).toHaveLength(1);
});

it('rejects and shows nothing if a change was not stored, or belongs to no asset', async () => {
  app = await open();
  app.device.broken.add('insertOrUpdateBusinessObject');
  await expect(update(inOrder, { Description: 'New' })).rejects.toThrow();
  await expect(classify(inOrder, 'a')).rejects.toThrow();
  // Storing works again from here on, so the third rejection can only come from the empty asset
  // id.
  app.device.broken.clear();
  await expect(update({ ...inOrder, assetId: '' }, { Description: 'New' })).rejects.toThrow();
  // A failed change must leave no trace in the state, or users would see something that was never
  // stored.
  expect(app.store.getState().assetUpdate).toEqual({});
  expect(app.reports).toEqual(Array(3).fill({ kind: 'error', text: 'screens:AssetDetails.error' }));
});

const list = { IsAssetList: true };
// A list alone doesn't lift the demand for a classification. Once its check is enabled too,
// confirmed entries are wanted in place of the classification.
it.each([
  { settings: { Classifications: { IsMandatory: true } }, before: ['classifications'] },
  { settings: { ...list, Classifications: { IsMandatory: true } }, before: ['classifications'] },
  {
    settings: { ...list, IsAssetListCheckEnabled: true, Classifications: { IsMandatory: true } },
    before: ['confirmation'],
  },
])(
  'wants one classification for each asset, or each entry confirmed: $settings',
  async ({ settings, before }) => {
    app = await open({
      WorkOrder: [
        {
          OrderId: 'pump',
          OrderTypeId: 'REPAIR',
          OrganizationId: 'north',
          AssetId: assetId,
          AssetList: [
            { AssetListId: '1', AssetId: assetId, IsConfirmed: true },
            { AssetListId: '2', AssetId: 'missing on the device' },
          ],
        },
      ],
    });
    const { dispatch, getState } = app.store;
    // The pump's existing groups are loaded, yet the classification is still reported as missing
    // below: one has to be made in the order.
    await dispatch.assetModel.getAssetModelData([assetId]);
    const check = (status = 'FINISHED') =>
      assetValidator.validation({ status, settings, rootState: getState() });
    expect(assetValidator.isMandatory(settings)).toBe(true);
    // A status other than the finished one, such as a pause, gets no verdict at all.
    expect(check('PAUSED')).toBeUndefined();
    // Entry 1 is confirmed from the start, so in the last case it is entry 2 that holds the order
    // back.
    expect(check()).toEqual({ isValid: false, missingFields: before });

    await classify(inOrder, 'b');
    // Confirms the open entry. Together with the classification just made, this meets the demands
    // of all three cases, so one final check fits each of them.
    await dispatch.workOrderUpdate.insertWorkOrderUpdate({
      key: 'AssetList',
      identifier: 'AssetListId',
      value: [{ AssetListId: '2', AssetId: 'missing on the device', IsConfirmed: true }],
    });
    expect(check()).toEqual({ isValid: true, missingFields: [] });
  },
);
