/*
 * Runs the app on seeded records and checks how readings are stored, counted and shown. Each test
 * calls open() first, which starts the app, selects part A of a split order and loads its
 * readings. Then add() sends a form through the same effect that the app uses. The outcome is
 * checked in two places: stored() reads the pool itself, while the selectors and the validator
 * work on the state of the store. So a reading that was written but not loaded again would be
 * noticed.
 */
import { afterEach, expect, test } from 'vitest';
import { Api } from '~/core/api';
import { startApp } from '~tests/app';
import { assetValidator } from '../assets/assetValidator';
import { sortPrioMeasurements, thresholdLabel } from './limits';
import { countOwnReadings, selectPoints } from './measuringDefinitions';
import { countReadings, selectReadings } from './measuringDocuments';

/**
 * Set by open(). The hook after a test stops it without a check, so a test here has to call open()
 * before anything else.
 */
let app: Awaited<ReturnType<typeof startApp>>;
afterEach(() => app.stop());

const point = (id: string, ObjectId: string) => ({ MeasuringDefinitionId: id, ObjectId });
const counter = { ...point('flow', 'machine'), IsCounter: true };
const reading = (id: string, definition: string, part: string, more = {}) => ({
  MeasuringDocumentId: id,
  MeasuringDefinitionId: definition,
  WorkOrderSchedulingAssignmentId: part,
  CapturedValue: '1',
  ObjectId: 'O',
  ...more,
});

/** A split order with a list of one machine, which has a part with a point of its own. */
async function open() {
  // The machine and the valve name each other as superior, so a search for the parts of an asset
  // has to cope with a circle.
  app = await startApp({
    records: {
      Asset: [
        { AssetId: 'machine', SuperiorAssetId: 'valve' },
        { AssetId: 'valve', SuperiorAssetId: 'machine' },
        // No list shows it, so nobody could read its point.
        { AssetId: 'removed', SuperiorAssetId: 'machine', ChangeControl: { Deleted: 'X' } },
      ],
      MeasuringDefinition: [
        point('hours', 'machine'),
        { ...counter, PriorMeasurements: [{ CapturedValue: '4', Date: 1e12 }] },
        point('leak', 'valve'),
        point('gone', 'removed'),
        // The office has sent no codes for it, so a number is read there.
        { ...point('noise', 'machine'), CatalogId: 'CONDITION', CodeGroupId: 'NOISE' },
      ],
      MeasuringDocument: [
        reading('by-ada', 'hours', 'A', { TicketId: 'T' }),
        reading('by-bob', 'flow', 'B', { CloudStatusControl: { SentToBackend: 'X' } }),
      ],
      WorkOrderSettings: [
        {
          WorkOrderSettingsId: 'S',
          RelevantOrderTypes: ['PM'],
          Organizations: ['north'],
          Asset: { IsVisible: true, IsAssetList: true, MeasuringDocument: { IsMandatory: true } },
        },
      ],
    },
  });
  const { dispatch } = app.store;
  await dispatch.workOrderSettings.getWorkOrderSettings();
  // Both parts share the group, so Bob's reading for B counts while A is selected.
  const split = { OrderId: 'O', IsSplit: true, GroupId: 'G' };
  dispatch.workOrderSchedulingAssignment.addAssignments({
    A: { ...split, WorkOrderSchedulingAssignmentId: 'A' },
    B: { ...split, WorkOrderSchedulingAssignmentId: 'B' },
  });
  const AssetList = [{ AssetListId: '1', AssetId: 'machine' }];
  dispatch.orders.addOrders({ O: { OrderId: 'O', OrderTypeId: 'PM', OrganizationId: 'north', AssetList } });
  // The selection comes before the loading, because getMeasuringDocuments takes the ids of the
  // assignments from the state at that moment.
  dispatch.workOrderSchedulingAssignment.setSelectedId('A');
  dispatch.orders.setSelectedId('O');
  await dispatch.assets.getWorkAssets();
  await dispatch.measuringDocuments.getMeasuringDocuments();
}

const add = (form: Record<string, string>, more = {}) =>
  app.store.dispatch.measuringDocuments.addMeasuringDocuments({ assetId: 'machine', form, ...more });
const stored = async () =>
  Array.from((await Api.getOrThrow('MeasuringDocument', {})).values(), it => [
    it.MeasuringDefinitionId,
    it.CapturedValue,
    it.WorkOrderSchedulingAssignmentId,
    it.TicketId,
  ]).toSorted();

test('readings of all parts of a split order count, and only changed ones are written', async () => {
  await open();
  // Takes the state anew on each call, so that it sees what the last add() has loaded.
  const check = () =>
    assetValidator.validation({
      status: 'FINISHED',
      settings: { IsAssetList: true, MeasuringDocument: { IsMandatory: true } },
      rootState: app.store.getState(),
    } as never);
  // Hours and flow have been read, but leak and noise have not.
  expect(check()).toEqual({ isValid: false, missingFields: ['documents'] });

  // The text '0' is not empty, so it is stored as a reading and doesn't remove one. Noise is still
  // unread afterwards.
  await add({ hours: '2', leak: '0' });
  expect(check()).toMatchObject({ isValid: false });
  await add({ noise: '60' });
  expect(check()).toMatchObject({ isValid: true });
  // Hours keeps the id and the ticket of Ada's reading, since a held reading is changed in place.
  // Flow was not in a form, so it still belongs to B and has no TicketId at all, whereas new
  // readings get an empty one.
  expect(await stored()).toEqual([
    ['flow', '1', 'B', undefined],
    ['hours', '2', 'A', 'T'],
    ['leak', '0', 'A', ''],
    ['noise', '60', 'A', ''],
  ]);
  // The empty text removes Ada's reading. Flow with '1' and leak with '0' remain, which makes 2.
  await add({ hours: '' });
  expect(countReadings(app.store.getState(), ['hours', 'flow', 'leak'])).toBe(2);

  // In the asset browser each save is a new reading of the asset.
  await add({ flow: '9' }, { isAssetBrowser: true });
  expect(await stored()).toContainEqual(['flow', '9', '', '']);
  expect(selectReadings(app.store.getState()).flow?.CapturedValue).toBe('1');
});

test('what was read in the asset browser counts there, and is the first of the last values, but no limit', async () => {
  await open();
  const show = (isAssetBrowser: boolean) => {
    const flow = selectPoints(app.store.getState(), 'machine', isAssetBrowser).find(
      ({ MeasuringDefinitionId }) => MeasuringDefinitionId === 'flow',
    );
    const values = sortPrioMeasurements(flow?.lastValues).map(({ CapturedValue }) => CapturedValue);
    return [thresholdLabel(flow ?? {}), ...values];
  };
  await add({ flow: '1.8' }, { isAssetBrowser: true });
  // Hours was read for the order only, so it doesn't count here.
  expect(countOwnReadings(app.store.getState(), ['hours', 'flow'])).toBe(1);
  // The limit stays at 4, the value from the back end, although 1.8 is newer. Bob's '1' has no
  // time and comes last.
  expect(show(true)).toEqual(['4 < x', '1.8', '4', '1']);
  // The order's own reading stands in its form.
  expect(show(false)).toEqual(['4 < x', '1.8', '4']);
  // By now the back end lists the reading, too.
  const PriorMeasurements = [{ CapturedValue: '1,8', Date: Date.now() }];
  app.store.dispatch.measuringDefinitions.setMeasuring({
    flow: { ...counter, PriorMeasurements },
  });
  // The new list replaces the 4, so the limit is now 1.8. The user's own '1.8' is not shown beside
  // '1,8', as both are the same value.
  expect(show(true)).toEqual(['1.8 < x', '1,8', '1']);
});

test('a failed write says so, and the next try makes no second reading', async () => {
  await open();
  // The write fails inside save(), so the effect ends before it loads the readings again or
  // reports success. That is why the error is the only report.
  app.device.broken.add('insertOrUpdateBusinessObject');
  await expect(add({ leak: '3' })).rejects.toThrow();
  expect(app.reports).toEqual([{ kind: 'error', text: 'screens:Error.description' }]);
  app.device.broken.clear();
  await add({ leak: '3' });
  // Leak had no reading before, so the second try creates one under a new id. A single row shows
  // that the failed try left nothing in the pool.
  expect((await stored()).filter(([id]) => id === 'leak')).toHaveLength(1);
});
