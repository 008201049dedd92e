/*
 * Takes one comment through a device and a plain cloud in both directions: recorded on the device
 * and sent, then corrected in the cloud and fetched.
 */
import { afterEach, expect, it } from 'vitest';
import { Api, editRecord } from '~/core/api';
import { store } from '~/core/store';
import { startPlainCloud, startPlainDevice } from '~tests/plainBackEnd';

let device: Awaited<ReturnType<typeof startPlainDevice>>;
afterEach(() => device.stop());

it('brings what was recorded to the cloud, and the corrections of the office back', async () => {
  const cloud = startPlainCloud();
  device = await startPlainDevice(cloud);
  expect(Object.keys(store.getState().orders.byId)).toEqual(['pump']);
  const note = { CommentId: 'note', WorkOrderSchedulingAssignmentId: 'pump-ada', ObjectId: 'pump' };
  await editRecord('Comment', 'note', { ...note, Text: 'Old seal' });
  await device.sync();
  expect(cloud.takeSent()).toEqual(['Comment note']);
  cloud.write('Comment', { CommentId: 'note', Text: 'New seal' });
  await device.sync();
  expect(await Api.get('Comment', 'note')).toMatchObject({ Text: 'New seal' });
  // The device must not send a correction back that it has just received, or it would look like a
  // change of its own.
  expect(cloud.takeSent()).toEqual([]);
});
