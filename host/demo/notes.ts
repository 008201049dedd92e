/*
 * Builds two acceptance orders and hangs comments, photos and links on the first of them. The
 * helpers for comments and photos take the position of a part in that order, so the order of the
 * parts in the job matters. Status needs care in the export: its key stands after the spread of
 * ordersOf(jobs) and replaces the list from there, so the original entries are copied in again
 * before the ones from editableOrder. That list names its orders by number, and a further job
 * would have to be added to it.
 */
import { LinkTypes, type RecordOf } from '~/schema';
import type { Records } from '../cloud';
import after from './files/gauge-after.jpg?inline';
import before from './files/gauge-before.jpg?inline';
import { editableOrder, type Job, onOrder, orderId, ordersOf, partId, planned } from './jobs';
import { JONAS, LENA } from './people';
import { orderSettings } from './settings';
import { orderType } from './types';
import { at } from './words';

/** Orders of this type can't be finished without a comment and a picture. */
const ACCEPTANCE = 'PM20';

/**
 * All comments, photos and links belong to this order. Order 6051 gets none, so its mandatory
 * comment and picture are still to be recorded.
 */
const NUMBER = 6050;

/**
 * The tasks of a part are positions in the task list of the order: Lena has 0, the walk along the
 * pipe, and Jonas has 1, the photographs. The part of 6051 names no tasks.
 */
const jobs: Job[] = [
  {
    number: NUMBER,
    title: 'Hand over the new riser pipe',
    description: 'The waterworks accepts the pipe with us. Show them the gauge and the valve.',
    asset: 'WW-HALL',
    type: ACCEPTANCE,
    workType: 'INSPECTION',
    priority: 'LOW',
    tasks: ['Walk along the pipe', 'Photograph gauge and valve'],
    parts: [
      { user: LENA, ...planned(2, '08:00', '10:00'), tasks: [0] },
      { user: JONAS, ...planned(2, '08:00', '10:00'), tasks: [1] },
    ],
  },
  {
    number: 6051,
    title: 'Accept the repaired gate valve',
    description: 'Nobody has been there since the repair.',
    asset: 'WW-HALL',
    type: ACCEPTANCE,
    workType: 'INSPECTION',
    priority: 'LOW',
    tasks: ['Open and close the valve'],
    parts: [{ user: LENA, ...planned(2, '10:30', '11:30') }],
  },
];

/**
 * The part is a position in the parts of the order, 0 for Lena and 1 for Jonas. It isn't checked
 * against UserId, so the caller has to keep the two in step. The id must be unique within the
 * order: 'LENA' gives COMMENT-6050-LENA, and a second comment of hers would need another id.
 */
const comment = (
  id: string,
  UserId: string,
  part: number,
  Text: string,
  time: string,
): RecordOf<'Comment'> => ({
  ...onOrder(NUMBER),
  WorkOrderSchedulingAssignmentId: partId(NUMBER, part),
  CommentId: `COMMENT-${NUMBER}-${id}`,
  CommentType: 'NOTE',
  Text,
  TextLanguage: 'EN',
  ChangeControl: { UserId, TimeStamp: at(-1, time) },
});

/**
 * Data is the text that the inline import of the picture yields, and Size is the length of that
 * text, written as a string. Both photos get the time 15:00, after the two comments of 14:10 and
 * 14:30.
 */
const photo = (
  id: string,
  UserId: string,
  part: number,
  Description: string,
  Data: string,
): RecordOf<'Attachment'> => ({
  ...onOrder(NUMBER),
  WorkOrderSchedulingAssignmentId: partId(NUMBER, part),
  DocumentId: `PHOTO-${NUMBER}-${id}`,
  DocumentType: 'IMAGE',
  Description,
  Extension: 'jpeg',
  Data,
  MetaInformation: { MimeType: 'image/jpeg', OrderId: orderId(NUMBER), Size: String(Data.length) },
  ChangeControl: { UserId, TimeStamp: at(-1, '15:00') },
});

/**
 * The three addresses differ in form: one has no scheme, one is complete, and one is no address at
 * all. A link doesn't know its order. The export makes one relation for each entry, from the order
 * to the link, such as LINK-6050-PIPE-PLAN, so an entry added here is attached without further
 * work.
 */
const links: RecordOf<'Link'>[] = [
  { LinkId: 'PIPE-PLAN', Title: 'Plan of the pump hall', Url: 'plans.example/ww-hall' },
  { LinkId: 'PIPE-RULES', Title: 'Rules for an acceptance', Url: 'https://rules.example/acceptance' },
  { LinkId: 'PIPE-FOLDER', Title: 'Old folder of the office', Url: 'no link' },
];

/** An order that two people work on, with what both have recorded. The office lets it be edited. */
export const notes: Records = {
  ...ordersOf(jobs),
  OrderType: [orderType(ACCEPTANCE, 'Acceptance', 'Abnahme', ['INSPECTION'])],
  WorkOrderSettings: [
    {
      ...orderSettings,
      WorkOrderSettingsId: 'ACCEPTANCES',
      Title: 'Acceptances',
      RelevantOrderTypes: [ACCEPTANCE],
      Comment: { ...orderSettings.Comment, IsMandatory: true },
      Image: { ...orderSettings.Image, IsMandatory: true },
      TimeConfirmation: { ...orderSettings.TimeConfirmation, IsMandatory: false },
    },
  ],
  Comment: [
    comment('LENA', LENA, 0, 'The bracket behind the gauge was loose. Now it holds.', '14:10'),
    comment('JONAS', JONAS, 1, 'The new valve turns easily.', '14:30'),
  ],
  Attachment: [
    photo('BEFORE', LENA, 0, 'Gauge before the repair', before),
    photo('AFTER', JONAS, 1, 'Gauge and new valve', after),
  ],
  Status: [...(ordersOf(jobs).Status ?? []), ...[NUMBER, 6051].map(editableOrder)],
  Link: links,
  ObjectRelation: links.map(({ LinkId = '' }) => ({
    ObjectRelationId: `LINK-${NUMBER}-${LinkId}`,
    LinkType: LinkTypes.LINK,
    FromObjectId: orderId(NUMBER),
    FromObjectType: 'WorkOrder',
    ToObjectId: LinkId,
    ToObjectType: 'Link',
  })),
};
