import { weakMapMemoize } from 'reselect';
import { Api, type Change, changeOf, removalOf, save } from '~/core/api';
import { inTurns } from '~/core/async';
import { mapValues } from '~/core/helpers/lists';
import { newestFirst } from '~/core/helpers/records';
import { orReport } from '~/core/report';
import { type RootState, store } from '~/core/store';
import { UtilsManager } from '~/platform';
import { CheckListBlobType, type RecordOf } from '~/schema';
import { type RawImage, toAnswerPicture } from '../attachments/attachments';
import { pictureChangeOf, pictureRemovalOf } from '../attachments/pictureChanges';
import { selectOrder } from '../orders/orders';
import { addTickets, takeStaged } from '../tickets/staging';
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

export interface GivenAnswers {
  checklist: NormalizedChecklist;
  owner: ChecklistOwner;
  changes: AnswerChanges;
  /** The owner of the staged requests that were raised from answers. See `tickets/staging.ts`. */
  ticketOwner?: string;
}

/** Lays the changes over the answers in the pool, and stores them with their pictures and requests. */
export const storeAnswers = (given: GivenAnswers, state: RootState) =>
  inTurn(async () => {
    const { raised, changes } = await orReport(toChanges(given, state));
    await orReport(save(changes));
    raised.finish();
  });

async function toChanges({ checklist, owner, changes, ticketOwner = '' }: GivenAnswers, state: RootState) {
  const { app, workOrderSchedulingAssignment } = state;
  const { OrderId = '', OrganizationId } = selectOrder(state);
  const { type, checklistId, taskId, assetId, productId } = owner;
  const query = { selection: 'OrderId = ? AND CheckListId = ?', selectionArgs: [OrderId, checklistId] };
  const found = await Api.getOrThrow('CheckListData', query);
  const held = findAnswers([...found.values()], owner, app.user.Email ?? '');
  const id = productId || held?.CheckListDataId || (await UtilsManager.generateUUID());
  const raised = await takeStaged(ticketOwner);
  const tickets = findQuestions(checklist, raised.ids);
  const start: CheckListData = {
    CheckListDataId: id,
    CheckListId: checklistId,
    OrderId,
    OrganizationId: OrganizationId || app.user.MainOrganizationId,
    TaskId: taskId ?? '',
    WorkOrderSchedulingAssignmentId: workOrderSchedulingAssignment.selectedId,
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
  const { addChecklistData, dropChecklistData } = store.dispatch.checklistData;
  const isEmpty = !Object.keys(change(held ?? {}).Answers).length;
  return {
    raised,
    changes: [
      isEmpty
        ? removalOf('CheckListData', id, () => dropChecklistData(id))
        : changeOf('CheckListData', id, change, start, addChecklistData),
      ...(await toPictures(id, findShown(checklist, held?.Answers, changes), state)),
      ...raised.changes,
    ],
  };
}

/** The requests that the record names, each with the question from which it was raised. */
const findQuestions = ({ sections }: NormalizedChecklist, ids: Record<string, string>) =>
  sections
    .flatMap(({ questions }) => questions)
    .flatMap(({ id, answerId }) => (ids[answerId] ? { QuestionId: id, TicketId: ids[answerId] } : []));

/** The changes to questions that are shown after them. */
function findShown(checklist: NormalizedChecklist, held: ChecklistAnswers = {}, changes: AnswerChanges) {
  const { Answers } = validateBeforeSubmit(checklist, layOver(held, changes));
  return Object.entries(changes).filter(([answerId]) => Answers[answerId]);
}

/** Changes and rates the answers to the shown questions, and leaves out empty ones. Hidden answers stay as they are. */
function rate(checklist: NormalizedChecklist, held: ChecklistAnswers, changes: AnswerChanges) {
  const { Answers, Status } = validateBeforeSubmit(checklist, layOver(held, changes));
  const given = Object.entries({ ...held, ...Answers }).filter(
    ([, answer]) => isAnswered(answer) || answer.Comment,
  );
  return { Answers: Object.fromEntries(given), Status };
}

/** Deletes the answers and their pictures. */
export const deleteAnswers = (id: string) =>
  inTurn(async () => {
    const pictures = await orReport(readPictures(id));
    await orReport(
      save([
        removalOf('CheckListData', id, () => store.dispatch.checklistData.dropChecklistData(id)),
        ...[...pictures.keys()].map(pictureRemovalOf),
      ]),
    );
  });

const readPictures = (checklistDataId: string) =>
  Api.getOrThrow('Attachment', { selection: 'ObjectId = ?', selectionArgs: [checklistDataId] });

/** Adds new pictures, and removes those that they replace. */
async function toPictures(
  checklistDataId: string,
  changes: [answerId: string, AnswerChange][],
  state: RootState,
): Promise<Change[]> {
  const held = await readPictures(checklistDataId);
  const pictures = changes.map(async ([checklistDataAnswerId, { picture }]) => {
    if (picture === undefined) return [];
    const answer = { checklistDataId, checklistDataAnswerId };
    const added = picture && (await toAnswerPicture(picture, answer, state));
    const replaced = [...held].filter(
      ([id, { CheckListDataAnswerId }]) =>
        CheckListDataAnswerId === checklistDataAnswerId && id !== added?.DocumentId,
    );
    return [...(added ? [pictureChangeOf(added)] : []), ...replaced.map(([id]) => pictureRemovalOf(id))];
  });
  return (await Promise.all(pictures)).flat();
}
