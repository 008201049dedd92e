import { weakMapMemoize } from 'reselect';
import { Api } from '~/core/api';
import { inTurns } from '~/core/async';
import { mapValues } from '~/core/helpers/lists';
import { editRecord, newestFirst, underOneId } from '~/core/helpers/records';
import { orReport } from '~/core/report';
import { type RootState, store } from '~/core/store';
import { CheckListBlobType, type RecordOf } from '~/schema';
import type { RawImage } from '../attachments/attachments';
import { selectOrder } from '../orders/orders';
import { addTickets } from '../tickets/staging';
import type { NormalizedChecklist } from './document';
import { type ChecklistAnswers, isAnswered, validateBeforeSubmit } from './rules';

type CheckListData = RecordOf<'CheckListData'>;

/** Whose answers they are. The same checklist can be given to several tasks and assets. */
export interface ChecklistOwner {
  type: CheckListBlobType;
  checklistId: string;
  taskId?: string;
  assetId?: string;
  /** For a product form: the part that it describes, which is also the key of its record. Empty for a new part. */
  productId?: string;
}

export interface AnswerChange {
  Values?: string[];
  Comment?: string;
  /** A new picture or signature. Null if the old one was removed. */
  picture?: RawImage | null;
}

/** What the user has changed, by question. */
export type AnswerChanges = Record<string, AnswerChange>;

/** What the answers of questions with a picture contain. The picture itself is an attachment. */
export const PICTURE = 'IMAGE';

/** The answers of this owner. Each user has permits of their own. */
export function findAnswers(
  records: CheckListData[],
  { type, checklistId, taskId = '', assetId = '', productId }: ChecklistOwner,
  user: string,
): CheckListData | undefined {
  const isOwn = (record: CheckListData) =>
    type === CheckListBlobType.PRODUCT_FORM
      ? record.CheckListDataId === productId
      : record.CheckListId === checklistId &&
        (record.TaskId ?? '') === taskId &&
        (record.AssetId ?? '') === assetId &&
        (type !== CheckListBlobType.WORK_PERMIT || record.ChangeControl?.UserId === user);
  return newestFirst(records.filter(isOwn))[0];
}

/** The answers that haven't changed stay the same objects, so that only edited questions are drawn again. */
export const layOver = (answers: ChecklistAnswers, changes: AnswerChanges): ChecklistAnswers => ({
  ...answers,
  ...mapValues(changes, (change, id) => mergeAnswer(answers[id], change)),
});

const mergeAnswer = weakMapMemoize(
  (answer: ChecklistAnswers[string] | undefined, { picture, ...change }: AnswerChange) => ({
    ...answer,
    ...change,
  }),
);

/** One after the other, so that the second save of a new record finds the first one. */
const inTurn = inTurns();

/**
 * Lays the changes over the answers in the pool. The record is stored first and then its pictures. If one of them
 * fails, this tells the user and throws, and can be called again with the same changes.
 */
export const storeAnswers = (
  checklist: NormalizedChecklist,
  owner: ChecklistOwner,
  changes: AnswerChanges,
  state: RootState,
  tickets: NonNullable<CheckListData['Tickets']> = [],
) =>
  inTurn(async () => {
    const { app, workOrderSchedulingAssignment } = state;
    const { OrderId = '', OrganizationId } = selectOrder(state);
    const assignmentId = workOrderSchedulingAssignment.selectedId;
    const { type, checklistId, taskId, assetId, productId } = owner;
    const query = { selection: 'OrderId = ? AND CheckListId = ?', selectionArgs: [OrderId, checklistId] };
    const found = await orReport(Api.get('CheckListData', query));
    const held = findAnswers([...found.values()], owner, app.user.Email ?? '');

    async function write(id: string) {
      const start: CheckListData = {
        CheckListDataId: id,
        CheckListId: checklistId,
        OrderId,
        OrganizationId: OrganizationId || app.user.MainOrganizationId,
        TaskId: taskId ?? '',
        WorkOrderSchedulingAssignmentId: assignmentId,
        ObjectId: OrderId,
        ObjectType: 'WorkOrder',
        ...(type !== CheckListBlobType.PRODUCT_FORM && {
          AssetId: assetId ?? '',
          CheckListType: checklist.type,
        }),
      };
      const change = ({ Answers = {}, Tickets = [] }: CheckListData) => ({
        ...rate(checklist, Answers, changes),
        ...(tickets.length && { Tickets: addTickets(Tickets, tickets) }),
      });
      if (!Object.keys(change(held ?? {}).Answers).length) {
        if (held) await orReport(Api.delete('CheckListData', id));
        store.dispatch.checklistData.dropChecklistData(id);
      } else {
        const record = await orReport(editRecord('CheckListData', id, change, start));
        store.dispatch.checklistData.addChecklistData(record);
      }
      const { Answers } = validateBeforeSubmit(checklist, layOver(held?.Answers ?? {}, changes));
      const shown = Object.entries(changes).filter(([answerId]) => Answers[answerId]);
      await storePictures(id, assignmentId, shown);
    }
    const id = productId || held?.CheckListDataId;
    await (id ? write(id) : underOneId(`answers ${OrderId} ${Object.values(owner).join(' ')}`, write));
  });

/** Changes and rates the answers to the shown questions, and leaves out empty ones. Hidden answers stay as they are. */
function rate(checklist: NormalizedChecklist, held: ChecklistAnswers, changes: AnswerChanges) {
  const { Answers, Status } = validateBeforeSubmit(checklist, layOver(held, changes));
  const given = Object.entries({ ...held, ...Answers }).filter(
    ([, answer]) => isAnswered(answer) || answer.Comment,
  );
  return { Answers: Object.fromEntries(given), Status };
}

/** Deletes the answers, and then their pictures. */
export const deleteAnswers = (id: string) =>
  inTurn(async () => {
    await orReport(Api.delete('CheckListData', id));
    store.dispatch.checklistData.dropChecklistData(id);
    for (const picture of (await readPictures(id)).keys())
      await store.dispatch.attachments.removeAttachmentById(picture);
  });

const readPictures = (checklistDataId: string) =>
  orReport(Api.get('Attachment', { selection: 'ObjectId = ?', selectionArgs: [checklistDataId] }));

/** Stores new pictures, and then removes those that they replace. */
async function storePictures(
  checklistDataId: string,
  WorkOrderSchedulingAssignmentId: string,
  changes: [answerId: string, AnswerChange][],
) {
  const { attachments } = store.dispatch;
  for (const [checklistDataAnswerId, { picture }] of changes) {
    if (picture === undefined) continue;
    const added = await attachments.addChecklistAttachments({
      checklistDataId,
      checklistDataAnswerId,
      WorkOrderSchedulingAssignmentId,
      image: picture ?? undefined,
    });
    for (const [id, { CheckListDataAnswerId }] of await readPictures(checklistDataId))
      if (CheckListDataAnswerId === checklistDataAnswerId && id !== added?.documentId)
        await attachments.removeAttachmentById(id);
  }
}
