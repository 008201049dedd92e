/*
 * Checks that changes to the selected order end up in one record, written through the insert
 * effect and read back through the selector. The record belongs to an order and an assignment, so
 * both must be selected before a change is made.
 */
import { afterEach, expect, it } from 'vitest';
import { startWithOrder } from '~tests/order';
import { selectWorkOrderUpdateByObjectId } from './workOrderUpdate';

let app: Awaited<ReturnType<typeof startWithOrder>>;
afterEach(() => app.stop());

it('collects all changes to an order in one record, even if they come quickly', async () => {
  app = await startWithOrder();
  const { dispatch, getState } = app.store;
  const confirm = (AssetListId: string, IsConfirmed = true) =>
    dispatch.workOrderUpdate.insertWorkOrderUpdate({
      key: 'AssetList',
      value: [{ AssetListId, IsConfirmed }],
      identifier: 'AssetListId',
    });
  const find = (id: string) =>
    selectWorkOrderUpdateByObjectId(getState(), 'AssetList', id, 'AssetListId')?.WorkOrderUpdateId;

  // The calls overlap, but their edits run in turn. The second change to the valve replaces the
  // first in place, so the valve stays ahead of the motor.
  await Promise.all([confirm('valve'), confirm('motor'), confirm('valve', false)]);
  await dispatch.workOrderUpdate.insertWorkOrderUpdate({ key: 'Color', value: 'red' });
  // A changed field moves to the end, so the list now follows the colour.
  await confirm('hose');
  const [update, ...others] = Object.values(getState().workOrderUpdate);
  expect(others).toEqual([]);
  // List elements also get a `TimeStamp`, which `toMatchObject` ignores.
  expect(update).toMatchObject({
    ObjectId: 'pump',
    WorkOrderSchedulingAssignmentId: 'pump-ada',
    UpdatedFields: [
      { Key: 'Color', Value: 'red' },
      {
        Key: 'AssetList',
        Value: [
          { AssetListId: 'valve', IsConfirmed: false },
          { AssetListId: 'motor', IsConfirmed: true },
          { AssetListId: 'hose', IsConfirmed: true },
        ],
      },
    ],
  });
  expect(find('motor')).toBe(update?.WorkOrderUpdateId);
  expect(find('pipe')).toBeUndefined();
  expect(selectWorkOrderUpdateByObjectId(getState(), 'Color')).toEqual(update);

  dispatch.workOrderSchedulingAssignment.setSelectedId('');
  expect(find('motor')).toBeUndefined();
  // Loading replaces the slice instead of merging into it.
  await dispatch.workOrderUpdate.getWorkOrderUpdate();
  expect(getState().workOrderUpdate).toEqual({});
});
