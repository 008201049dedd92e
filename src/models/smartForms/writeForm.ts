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
import {
  type Answer,
  type Answers,
  changeAnswer,
  isAnswered,
  PICTURE,
  readAnswers,
  writeAnswers,
} from './evaluate';
import { type SmartFormEntry, selectDefinition } from './smartForm';

type SmartFormData = RecordOf<'SmartFormData'>;

/** What the user has entered so far. */
export interface FormContent {
  answers: Answers;
  /** The pictures and signatures by question. */
  pictures: Record<string, UploadFile>;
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
    // In old records of the office, answers have no time. They get that of their record.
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
  /** The questions that the user has changed. */
  const changed = new Set<string>();
  /**
   * The answers as the user saw them before, and as the pool had them then. All that the user has changed since counts as
   * one change, though it is stored letter by letter: a word that is typed and deleted again changes nothing.
   */
  let before = { seen: opened.answers, held: opened.answers };
  /** The answers that the last write was given, and what the pool had after it. */
  let last = { given: opened.answers, stored: opened.answers };
  /** The pictures of this form that are in the pool. */
  let attached = opened.pictures;
  let waiting: Promise<SmartFormData> | undefined;

  /** Lays the user's changes over the answers in the pool. Also answers what the next write has to start from. */
  function merge(found: Answers, given: Answers) {
    // The pool doesn't have the answers to hidden questions, which can be shown again.
    const present = { ...last.stored, ...found };
    const isForeign = (question: string) => !isSame(present[question], last.stored[question]);
    const foreign = new Set(Object.keys(present).filter(isForeign));
    const seen = { ...before.seen, ...pick(last.given, foreign) };
    const held = { ...before.held, ...pick(present, foreign) };
    const joined = joinChange('SmartFormData', {
      seen: { Answers: pick(seen, changed) },
      given: { Answers: pick(given, changed) },
      held: { Answers: pick(held, changed) },
    });
    return { answers: { ...given, ...present, ...joined.Answers }, before: { seen, held } };
  }

  async function write(isSubmit: boolean): Promise<SmartFormData> {
    const { answers, pictures } = content;
    const given = { ...answers, ...readAnswers(writeAnswers(form, answers, false)) };
    const [found, raised] = await orReport(
      Promise.all([Api.getOrThrow('SmartFormData', id), takeRequests(id)]),
    );
    let merged = { answers: given, before };
    const layOver = (held: SmartFormData) => {
      merged = merge(readAnswers(held), given);
      const isSubmitted = isSubmit || held.Status === SmartFormStates.COMPLETED;
      const answered = writeAnswers(form, merged.answers, isSubmitted);
      return raised.named.length
        ? { ...answered, Tickets: addTickets(held.Tickets ?? [], raised.named) }
        : answered;
    };
    const shown = findPictures(layOver(joinRecords('SmartFormData', found ? [found] : []) ?? start));
    // A colleague may have added a later one.
    const isOwn = (question: string) =>
      merged.answers[question]?.ValuesTimeStamp === given[question]?.ValuesTimeStamp;
    const own = pick(pictures, new Set(shown.filter(isOwn)));
    const added = new Set(Object.keys(own).filter(question => own[question] !== attached[question]));
    const removed = Object.keys(attached).filter(question => !shown.includes(question));
    let stored: SmartFormData = start;
    const show = (record: SmartFormData) => {
      stored = record;
      store.dispatch.smartForm.addSmartFormData(record);
    };
    await orReport(
      save([
        changeOf('SmartFormData', id, layOver, start, show),
        ...Object.entries(pick(own, added)).map(toPicture),
        ...removed.map(question => removalOf('Attachment', `${id}~${question}`)),
        ...raised.changes,
      ]),
    );
    attached = own;
    last = { given, stored: { ...merged.answers, ...readAnswers(stored) } };
    // A new picture has replaced the record of the earlier one, which can't come back.
    before = {
      seen: { ...merged.before.seen, ...pick(given, added) },
      held: { ...merged.before.held, ...pick(last.stored, added) },
    };
    raised.finish();
    return stored;
  }

  function toPicture([question, picture]: [string, UploadFile]): Change {
    const key = `${id}~${question}`;
    return changeOf(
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
  }

  return {
    /** Answers the new content, with the default answers that depend on this one. Call `save` next. */
    change(question: string, { picture, ...given }: AnswerChange): FormContent {
      const change = picture === undefined ? given : { ...given, Values: picture ? [PICTURE] : [] };
      const answers = mapValues(changeAnswer(form, content.answers, question, change), (answer, id) => {
        const held = content.answers[id];
        if (answer === held) return answer;
        changed.add(id);
        return dated(answer, held, picture ? undefined : before.seen[id]);
      });
      const { [question]: replaced, ...others } = content.pictures;
      const pictures =
        picture === undefined ? content.pictures : { ...others, ...(picture && { [question]: picture }) };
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

/** Gives the changed parts of an answer their time. `seen` is the answer as the user saw it before. */
const dated = (answer: Answer, held: Answer = {}, seen: Answer = {}): Answer => ({
  ...answer,
  ...(answer.Values !== held.Values && {
    ValuesTimeStamp: isSame(answer.Values, seen.Values)
      ? seen.ValuesTimeStamp
      : timeOf(isAnswered(answer), held.ValuesTimeStamp),
  }),
  ...(answer.Comment !== held.Comment && {
    CommentTimeStamp: isSame(answer.Comment, seen.Comment)
      ? seen.CommentTimeStamp
      : timeOf(Boolean(answer.Comment), held.CommentTimeStamp),
  }),
});

/** What is cleared has no time. So it never clears what a colleague has entered without being seen. */
const timeOf = (isGiven: boolean, before?: number) => (isGiven ? timeAfter(before) : undefined);

const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other);

const pick = <Entry>(named: Record<string, Entry>, names: Set<string>): Record<string, Entry> =>
  Object.fromEntries(Object.entries(named).filter(([name]) => names.has(name)));
