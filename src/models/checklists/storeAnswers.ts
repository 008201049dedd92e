import { weakMapMemoize } from 'reselect';
import { Api, type Change, changeOf, removalOf, save } from '~/core/api';
import { inTurns } from '~/core/async';
import { distinct, mapValues } from '~/core/helpers/lists';
import { orReport } from '~/core/report';
import { type RootState, store } from '~/core/store';
import { UtilsManager } from '~/platform';
import { CheckListBlobType, type RecordOf } from '~/schema';
import { type RawImage, toAnswerPicture } from '../attachments/attachments';
import { pictureChangeOf, pictureRemovalOf } from '../attachments/pictureChanges';
import { selectOrder } from '../orders/orders';
import { addTickets, takeStaged } from '../tickets/staging';
import type { NormalizedChecklist } from './document';
import { type ChecklistOwner, joinAnswers } from './joinAnswers';
import { toOwnAnswer } from './ownAnswer';
import { type ChecklistAnswers, validateBeforeSubmit } from './rules';

type CheckListData = RecordOf<'CheckListData'>;

export interface AnswerChange {
  Values?: string[];
  Comment?: string;
  /** A new picture or signature. Null if the old one was removed. */
  picture?: RawImage | null;
}

/** What the user has changed, by question. */
export type AnswerChanges = Record<string, AnswerChange>;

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
  const joined = joinAnswers([...found.values()], owner, app.user.Email ?? '');
  const { answers: held = {}, latest = {}, own, ofOthers } = joined ?? {};
  const id = productId || own?.CheckListDataId || (await UtilsManager.generateUUID());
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
  const { Answers: rated, Status } = validateBeforeSubmit(checklist, layOver(held, changes));
  const answerIds = distinct([...Object.keys(own?.Answers ?? {}), ...Object.keys(changes)]);
  const Answers: ChecklistAnswers = Object.fromEntries(
    answerIds.flatMap(answerId => {
      // The user's answers to hidden questions stay as they are.
      const given = changes[answerId] && rated[answerId];
      const answer = toOwnAnswer({
        latest: latest[answerId],
        own: own?.Answers?.[answerId],
        others: ofOthers?.[answerId],
        given,
        hasNewPicture: given !== undefined && changes[answerId]?.picture !== undefined,
      });
      return answer ? [[answerId, answer]] : [];
    }),
  );
  const isNew = ([answerId, answer]: [string, unknown]) =>
    !(answerId in changes) && JSON.stringify(answer) !== JSON.stringify(own?.Answers?.[answerId]);
  const change = ({ Answers: present = {}, Tickets = [] }: CheckListData) => ({
    // A download may have brought answers since they were read.
    Answers: { ...Answers, ...Object.fromEntries(Object.entries(present).filter(isNew)) },
    Status,
    ...(tickets.length && { Tickets: addTickets(Tickets, tickets) }),
  });
  const { addChecklistData, dropChecklistData } = store.dispatch.checklistData;
  return {
    raised,
    changes: [
      Object.keys(Answers).length
        ? changeOf('CheckListData', id, change, start, addChecklistData)
        : removalOf('CheckListData', id, () => dropChecklistData(id)),
      ...(await toPictures(
        id,
        Object.entries(changes).filter(([answerId]) => rated[answerId]),
        state,
      )),
      ...raised.changes,
    ],
  };
}

/** The requests that the record names, each with the question from which it was raised. */
const findQuestions = ({ sections }: NormalizedChecklist, ids: Record<string, string>) =>
  sections
    .flatMap(({ questions }) => questions)
    .flatMap(({ id, answerId }) => (ids[answerId] ? { QuestionId: id, TicketId: ids[answerId] } : []));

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
