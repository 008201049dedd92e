import { Api } from '~/core/api';
import { inTurns } from '~/core/async';
import { getFullBase64 } from '~/core/helpers/files';
import { editRecord } from '~/core/helpers/records';
import { orReport } from '~/core/report';
import { type RootState, store } from '~/core/store';
import { ImageType, type RecordOf, SmartFormStates } from '~/schema';
import { selectOrder } from '../orders/orders';
import { selectCurrentWosa } from '../orders/workOrderSchedulingAssignment';
import type { SmartForm } from './definition';
import { type Answers, PICTURE, readAnswers, writeAnswers } from './evaluate';
import { type SmartFormEntry, selectDefinition } from './smartForm';

type SmartFormData = RecordOf<'SmartFormData'>;

/** A picture or signature that answers a question. */
export interface FormPicture {
  /** A data address, or its content alone. */
  base64: string;
  name: string;
  extension: string;
  mimetype: string;
  /** In bytes; 0 if it isn't known. */
  size: number;
}

export type FormPictures = { [questionId: string]: FormPicture | undefined };

/** A smart form as it was stored when the user opened it. */
export interface OpenedForm {
  form: SmartForm;
  answers: Answers;
  pictures: FormPictures;
  isSubmitted: boolean;
  /** Stores what the user changes. */
  writer: ReturnType<typeof createWriter>;
}

/** What a new record starts with: the order, the assignment and the user for whom the form was opened. */
function getStart(entry: SmartFormEntry, state: RootState): SmartFormData {
  const { AssetListId: _listed, ...owner } = entry;
  const { OrderId = '', OrganizationId } = selectOrder(state);
  const assignment = selectCurrentWosa(state);
  return {
    ...owner,
    OrderId,
    ObjectId: OrderId,
    ObjectType: 'WorkOrder',
    WorkOrderSchedulingAssignmentId: state.workOrderSchedulingAssignment.selectedId,
    OrganizationId: assignment.OrganizationId || OrganizationId || state.app.user.MainOrganizationId,
  };
}

/** Forms are read and written one after the other. So a form that is opened again has the latest answers. */
const inTurn = inTurns();

export function openForm(entry: SmartFormEntry, state: RootState): Promise<OpenedForm> {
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
    const record = records.get(id) ?? {};
    const answers = readAnswers(record);
    const stored = [...attachments.values()].flatMap(
      ({ CheckListDataAnswerId: question = '', ...picture }) =>
        answers[question]?.Values?.includes(PICTURE) ? [[question, readPicture(picture)] as const] : [],
    );
    return {
      form,
      answers,
      pictures: Object.fromEntries(stored),
      isSubmitted: record.Status === SmartFormStates.COMPLETED,
      writer: createWriter(form, start, new Set(stored.map(([question]) => question))),
    };
  });
}

const readPicture = (record: RecordOf<'Attachment'>): FormPicture => ({
  base64: record.Data ?? '',
  name: record.Description ?? '',
  extension: record.Extension ?? '',
  mimetype: record.MetaInformation?.MimeType ?? '',
  size: Number(record.MetaInformation?.Size) || 0,
});

/**
 * Stores the answers of an open form after each change. While a write is running, further changes are collected, and
 * the next write stores all of them. `stored` names the questions that have an attachment.
 */
function createWriter(form: SmartForm, start: SmartFormData, stored: Set<string>) {
  const id = start.SmartFormDataId ?? '';
  let shown: { answers: Answers; pictures: FormPictures } = { answers: {}, pictures: {} };
  /** The questions whose answers or pictures the user has changed since the last write. */
  let changed = new Set<string>();
  let next: Promise<SmartFormData> | undefined;

  async function write(isSubmit: boolean): Promise<SmartFormData> {
    const { answers, pictures } = shown;
    const written = changed;
    changed = new Set();
    try {
      const record = await orReport(
        editRecord('SmartFormData', id, held => layOver(held, answers, written, isSubmit), start),
      );
      await writePictures(record, pictures, written);
      store.dispatch.smartForm.addSmartFormData(record);
      return record;
    } catch (failure) {
      changed = new Set([...written, ...changed]);
      throw failure;
    }
  }

  /**
   * Only what the user has changed replaces what the pool holds now. Answers to questions that were hidden for a while
   * aren't in the pool any more, but still in the open form.
   */
  function layOver(held: SmartFormData, answers: Answers, written: Set<string>, isSubmit: boolean) {
    const own = Object.entries(answers).filter(([question]) => written.has(question));
    const merged = { ...answers, ...readAnswers(held), ...Object.fromEntries(own) };
    return writeAnswers(form, merged, isSubmit || held.Status === SmartFormStates.COMPLETED);
  }

  /** Stores new pictures, and removes those of questions that no longer have one. */
  async function writePictures(
    { Answers = [] }: SmartFormData,
    pictures: FormPictures,
    written: Set<string>,
  ) {
    const wanted = new Set(
      Answers.flatMap(({ QuestionId = '', Values }) => (Values?.includes(PICTURE) ? QuestionId : [])),
    );
    for (const question of wanted) {
      const picture = pictures[question];
      if (!picture || (stored.has(question) && !written.has(question))) continue;
      await orReport(storePicture(question, picture));
      stored.add(question);
    }
    for (const question of stored) {
      if (wanted.has(question)) continue;
      await orReport(Api.delete('Attachment', keyOf(question)));
      stored.delete(question);
    }
  }

  const keyOf = (question: string) => `${id}~${question}`;

  const storePicture = (question: string, { base64, name, extension, mimetype, size }: FormPicture) =>
    editRecord(
      'Attachment',
      keyOf(question),
      {
        Data: getFullBase64(base64, mimetype),
        Description: name,
        Extension: extension,
        MetaInformation: { MimeType: mimetype, Size: String(size || base64.length), OrderId: start.OrderId },
      },
      {
        DocumentId: keyOf(question),
        DocumentType: ImageType.default,
        ObjectId: id,
        ObjectType: 'SmartFormData',
        CheckListDataAnswerId: question,
        OrganizationId: start.OrganizationId,
        WorkOrderSchedulingAssignmentId: start.WorkOrderSchedulingAssignmentId,
      },
    );

  return {
    /** Notes which answers have changed, and what the form shows now. Call `save` next. */
    change(answers: Answers, pictures: FormPictures, questions: string[]) {
      shown = { answers, pictures };
      changed = new Set([...changed, ...questions]);
    },
    /** Answers the stored record. A failure is told to the user, and the next call tries again. */
    save(): Promise<SmartFormData> {
      next ??= inTurn(() => {
        next = undefined;
        return write(false);
      });
      return next;
    },
    /** Stores the form as submitted, if all that it needs is answered. */
    submit: (): Promise<SmartFormData> => inTurn(() => write(true)),
    hasChanges: () => changed.size > 0,
  };
}
