import { Api, type Change, changeOf, removalOf, save, timeAfter } from '~/core/api';
import { inTurns } from '~/core/async';
import { getFullBase64 } from '~/core/helpers/files';
import { mapValues } from '~/core/helpers/lists';
import { orReport } from '~/core/report';
import { type RootState, store } from '~/core/store';
import type { UploadFile } from '~/kit/media/uploadFiles';
import { ImageType, joinChange, joinRecords, type RecordOf, SmartFormStates } from '~/schema';
import { selectOrder } from '../orders/orders';
import { selectCurrentWosa } from '../orders/workOrderSchedulingAssignment';
import { addTickets, takeStaged } from '../tickets/staging';
import type { SmartForm } from './definition';
import { type Answer, type Answers, changeAnswer, PICTURE, readAnswers, writeAnswers } from './evaluate';
import { type SmartFormEntry, selectDefinition } from './smartForm';

type SmartFormData = RecordOf<'SmartFormData'>;

/** What the user has entered so far. */
export interface FormContent {
  answers: Answers;
  /** The pictures and signatures by question. */
  pictures: { [questionId: string]: UploadFile | undefined };
}

export interface AnswerChange extends Answer {
  /** A new picture or signature. Null if the old one was removed. */
  picture?: UploadFile | null;
}

export type OpenedForm = Awaited<ReturnType<typeof openForm>>;

/** Forms are read and written one after the other. So a form that is opened again has the latest answers. */
const inTurn = inTurns();

/** Reads the answers of an entry, for the user to change them. */
export function openForm(entry: SmartFormEntry, state: RootState) {
  const id = entry.SmartFormDataId;
  const form = selectDefinition(state, entry.SmartFormId);
  const start = getStart(entry, state);
  return inTurn(async () => {
    const ofForm = { selection: 'ObjectId = ?', selectionArgs: [id] };
    const [records, attachments] = await orReport(
      Promise.all([
        Api.getOrThrow('SmartFormData', { selection: 'SmartFormDataId = ?', selectionArgs: [id] }),
        Api.getOrThrow('Attachment', ofForm),
      ]),
    );
    // Answers of an earlier version of the app get the time of their record.
    const record = joinRecords('SmartFormData', [...records.values()]) ?? {};
    const answers = readAnswers(record);
    const pictures = [...attachments.values()].flatMap(attachment => {
      const question = attachment.CheckListDataAnswerId ?? '';
      return answers[question]?.Values?.includes(PICTURE) ? [[question, readPicture(attachment)]] : [];
    });
    const content: FormContent = { answers, pictures: Object.fromEntries(pictures) };
    const isSubmitted = record.Status === SmartFormStates.COMPLETED;
    return { id, form, content, isSubmitted, ...edit(form, start, content) };
  });
}

/** What a new record starts with: the order and the assignment for which the form was opened. */
function getStart(entry: SmartFormEntry, state: RootState): SmartFormData {
  const { AssetListId: _listed, ...owner } = entry;
  const { OrderId = '', OrganizationId } = selectOrder(state);
  return {
    ...owner,
    OrderId,
    ObjectId: OrderId,
    ObjectType: 'WorkOrder',
    WorkOrderSchedulingAssignmentId: state.workOrderSchedulingAssignment.selectedId,
    OrganizationId:
      selectCurrentWosa(state).OrganizationId || OrganizationId || state.app.user.MainOrganizationId,
  };
}

const readPicture = (record: RecordOf<'Attachment'>): UploadFile => ({
  base64: record.Data ?? '',
  name: record.Description ?? '',
  extension: record.Extension ?? '',
  mimetype: record.MetaInformation?.MimeType ?? '',
  size: Number(record.MetaInformation?.Size) || 0,
});

/**
 * The functions that change an open form and store it. While a write is running, further changes are collected, and the
 * next write stores all of them.
 */
function edit(form: SmartForm, start: SmartFormData, opened: FormContent) {
  const id = start.SmartFormDataId ?? '';
  let content = opened;
  /** The questions that have changed since the last write. */
  let changed = new Set<string>();
  /** The answers as this form has read or written them last. Whatever else is in the pool comes from somebody else. */
  let seen = opened.answers;
  /** The questions that have an attachment. */
  let attached = new Set(Object.keys(opened.pictures));
  let waiting: Promise<SmartFormData> | undefined;

  async function write(isSubmit: boolean): Promise<SmartFormData> {
    const { answers, pictures } = content;
    const written = changed;
    changed = new Set();
    const given = readAnswers(writeAnswers(form, answers, false));
    try {
      const [held, raised] = await orReport(
        Promise.all([Api.getOrThrow('SmartFormData', id), takeRequests(id)]),
      );
      const merge = (held: Answers): Answers => {
        const joined = joinChange('SmartFormData', {
          seen: { Answers: pick(seen, written) },
          given: { Answers: pick(given, written) },
          held: { Answers: held },
        });
        // The pool doesn't have the answers to hidden questions. If such a question is shown again, its answer comes from
        // the open form.
        return { ...answers, ...joined.Answers };
      };
      const layOver = (held: SmartFormData) => {
        const isSubmitted = isSubmit || held.Status === SmartFormStates.COMPLETED;
        const answered = writeAnswers(form, merge(readAnswers(held)), isSubmitted);
        return raised.named.length
          ? { ...answered, Tickets: addTickets(held.Tickets ?? [], raised.named) }
          : answered;
      };
      const shown = findPictures(layOver(held ?? start));
      let stored: SmartFormData = start;
      const show = (record: SmartFormData) => {
        stored = record;
        store.dispatch.smartForm.addSmartFormData(record);
      };
      await orReport(
        save([
          changeOf('SmartFormData', id, layOver, start, show),
          ...toPictures(shown, pictures, written),
          ...raised.changes,
        ]),
      );
      attached = new Set(shown);
      seen = given;
      raised.finish();
      return stored;
    } catch (failure) {
      changed = new Set([...written, ...changed]);
      throw failure;
    }
  }

  /** Stores new pictures, and removes those of questions that no longer show one. */
  function toPictures(shown: string[], pictures: FormContent['pictures'], written: Set<string>): Change[] {
    const added = shown.flatMap(question => {
      const picture = pictures[question];
      if (!picture || (attached.has(question) && !written.has(question))) return [];
      return toPicture(`${id}~${question}`, question, picture);
    });
    const removed = [...attached].filter(question => !shown.includes(question));
    return [...added, ...removed.map(question => removalOf('Attachment', `${id}~${question}`))];
  }

  const toPicture = (key: string, question: string, picture: UploadFile) =>
    changeOf(
      'Attachment',
      key,
      {
        Data: getFullBase64(picture.base64, picture.mimetype),
        Description: picture.name,
        Extension: picture.extension,
        MetaInformation: {
          MimeType: picture.mimetype,
          Size: String(picture.size || picture.base64.length),
          OrderId: start.OrderId,
        },
      },
      {
        DocumentId: key,
        DocumentType: ImageType.default,
        ObjectId: id,
        ObjectType: 'SmartFormData',
        CheckListDataAnswerId: question,
        OrganizationId: start.OrganizationId,
        WorkOrderSchedulingAssignmentId: start.WorkOrderSchedulingAssignmentId,
      },
    );

  return {
    /** Answers the new content, with the default answers that depend on this one. Call `save` next. */
    change(question: string, { picture, ...given }: AnswerChange): FormContent {
      const change = picture === undefined ? given : { ...given, Values: picture ? [PICTURE] : [] };
      const answers = mapValues(changeAnswer(form, content.answers, question, change), (answer, id) => {
        const before = content.answers[id];
        if (answer === before) return answer;
        changed.add(id);
        return dated(answer, before);
      });
      const pictures =
        picture === undefined ? content.pictures : { ...content.pictures, [question]: picture ?? undefined };
      content = { answers, pictures };
      return content;
    },
    /** If this fails, the user is told, and the next call tries again. */
    save(): Promise<SmartFormData> {
      waiting ??= inTurn(() => {
        waiting = undefined;
        return write(false);
      });
      return waiting;
    },
    /** Stores the form as submitted, if all that it needs is answered. */
    submit: (): Promise<SmartFormData> => inTurn(() => write(true)),
  };
}

/** The questions that show a picture. */
const findPictures = ({ Answers = [] }: SmartFormData) =>
  Answers.flatMap(({ QuestionId = '', Values }) => (Values?.includes(PICTURE) ? QuestionId : []));

/** The requests that were raised from answers, and how the form's record names them. */
async function takeRequests(formId: string) {
  const raised = await takeStaged(formId, question => ({
    ObjectId: question,
    ObjectType: 'SmartFormQuestion',
  }));
  const named = Object.entries(raised.ids).map(([QuestionId, TicketId]) => ({ QuestionId, TicketId }));
  return { ...raised, named };
}

/** Gives an answer the time of its change. */
const dated = (answer: Answer, before: Answer = {}): Answer => ({
  ...answer,
  ...(answer.Values !== before.Values && { ValuesTimeStamp: timeAfter(before.ValuesTimeStamp) }),
  ...(answer.Comment !== before.Comment && { CommentTimeStamp: timeAfter(before.CommentTimeStamp) }),
});

const pick = (answers: Answers, questions: Set<string>): Answers =>
  Object.fromEntries(Object.entries(answers).filter(([question]) => questions.has(question)));
