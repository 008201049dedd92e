/*
 * Checks which pictures satisfy the image check when an order is finished. The order is split into
 * two assignments, one for each of two users. Each case puts a record into the cloud, syncs the
 * app and runs the check on the resulting state. After that a picture is added and removed on the
 * device itself.
 */
import { afterEach, expect, it } from 'vitest';
import { MobileStatuses, type RecordOf } from '~/schema';
import { startWithOrder } from '~tests/order';
import { imageCheck } from './ImagesCard';

let app: Awaited<ReturnType<typeof startWithOrder>>;
afterEach(() => app.stop());

const [ADA, BOB, OFFICE] = ['ada@example.com', 'bob@example.com', 'office@example.com'];
const CARL = 'carl@example.com';

/**
 * The DocumentId is the same in each case, so the cases are successive states of one picture. An
 * empty part ties it to the order alone and to no assignment.
 */
const picture = (UserId: string, part = 'pump-ada', more = {}): RecordOf<'Attachment'> => ({
  DocumentId: 'picture',
  DocumentType: 'IMAGE',
  ObjectId: 'pump',
  ObjectType: 'WorkOrder',
  WorkOrderSchedulingAssignmentId: part,
  Data: 'data:image/png;base64,cGljdHVyZQ==',
  Extension: 'png',
  ChangeControl: { UserId, ...more },
});

it('counts the pictures of everybody who works on the order, but none that came with it', async () => {
  const split = { OrderId: 'pump', GroupId: 'G', IsSplit: true, OrganizationId: 'north' };
  app = await startWithOrder({
    WorkOrderSchedulingAssignment: [
      { ...split, WorkOrderSchedulingAssignmentId: 'pump-ada', UserId: ADA },
      { ...split, WorkOrderSchedulingAssignmentId: 'pump-bob', UserId: BOB },
    ],
  });
  const { records } = app.device.cloud;
  const { dispatch, getState } = app.store;
  // Reads the state anew at each call, as every sync changes it. With a status other than FINISHED
  // the check would return undefined.
  const isValid = () =>
    imageCheck.validation({ status: MobileStatuses.FINISHED, settings: undefined, rootState: getState() })
      ?.isValid;
  const cases = {
    'by a colleague on the other part': [picture(BOB, 'pump-bob'), true],
    'by a colleague, who has deleted it': [picture(BOB, 'pump-bob', { Deleted: 'X' }), false],
    'by the user on another device': [picture(ADA), true],
    'by a technician who has had the order before': [picture(CARL), true],
    'by a technician who has created the order': [picture(CARL, ''), false],
    'by a technician, and corrected by the office': [picture(OFFICE), true],
    'by a technician, in a cloud that keeps no authors': [picture(''), true],
    'by the office, for the whole order': [picture(OFFICE, ''), false],
  } as const;
  for (const [name, [record, expected]] of Object.entries(cases)) {
    records.put('Attachment', record);
    await app.sync();
    expect(isValid(), name).toBe(expected);
  }

  // The last case left no picture that counts, so this one alone makes the check pass, both before
  // and after its upload.
  await dispatch.attachments.addAttachments([{ Data: 'bmV3', Extension: 'png' }]);
  expect(isValid()).toBe(true);
  await app.sync();
  expect(isValid()).toBe(true);
  // Looked up after the sync, under the assignment "pump-ada". Once it is removed, nothing is left
  // to count.
  const [own = ''] = Object.keys(getState().attachments.data['pump-ada'] ?? {});
  await dispatch.attachments.removeAttachmentById(own);
  expect(isValid()).toBe(false);
});
