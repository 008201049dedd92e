import { mapValues } from '~/core/helpers/lists';
import { newestFirst } from '~/core/helpers/records';
import { CheckListBlobType, joinRecords, type RecordOf } from '~/schema';
import { type ChecklistAnswers, isAnswered } from './rules';

type CheckListData = RecordOf<'CheckListData'>;

/** What the answers of questions with a picture contain. The picture itself is an attachment. */
export const PICTURE = 'IMAGE';

/** Whose answers they are. The same checklist can be given to several tasks and assets. */
export interface ChecklistOwner {
  type: CheckListBlobType;
  checklistId: string;
  taskId?: string;
  assetId?: string;
  /** For a product form: the part that it describes, which is also the key of its record. Empty for a new part. */
  productId?: string;
}

/** The answers that all users have given to a checklist of one owner. */
interface JoinedAnswers {
  /** Without those that somebody has cleared. */
  answers: ChecklistAnswers;
  /** All of them, with the times at which their values and comments were changed. */
  latest: ChecklistAnswers;
  /** The ids of the records with the latest values of each answer. A picture belongs to one of them. */
  sources: Record<string, string[]>;
  /** The current user's record. */
  own?: CheckListData;
  /** What all other records contain. */
  ofOthers: ChecklistAnswers;
}

const isGiven = (answer: ChecklistAnswers[string]) => isAnswered(answer) || Boolean(answer.Comment);

/**
 * Each user has a record of their own, so that nobody's answers replace those of a colleague. Of several answers to the
 * same question the newest counts. Permits are personal: each user sees only their own.
 */
export function joinAnswers(
  records: CheckListData[],
  { type, checklistId, taskId = '', assetId = '', productId }: ChecklistOwner,
  user: string,
): JoinedAnswers | undefined {
  const isProduct = type === CheckListBlobType.PRODUCT_FORM;
  const isWriter = ({ ChangeControl }: CheckListData) => ChangeControl?.UserId === user;
  const isMeant = (record: CheckListData) =>
    isProduct
      ? record.CheckListDataId === productId
      : record.CheckListId === checklistId &&
        (record.TaskId ?? '') === taskId &&
        (record.AssetId ?? '') === assetId &&
        (type !== CheckListBlobType.WORK_PERMIT || isWriter(record));
  // Read alone, a record gets its time into the answers that have none.
  const found = newestFirst(records.filter(isMeant)).flatMap(
    record => joinRecords('CheckListData', [record]) ?? [],
  );
  if (!found.length) return undefined;

  const own = found.find(record => isProduct || isWriter(record));
  const latest = joinRecords('CheckListData', found)?.Answers ?? {};
  const isSource = ({ Answers }: CheckListData, id: string) =>
    Answers?.[id] && Answers[id].ValuesTimeStamp === latest[id]?.ValuesTimeStamp;
  return {
    answers: Object.fromEntries(Object.entries(latest).filter(([, answer]) => isGiven(answer))),
    latest,
    sources: mapValues(latest, (_, id) =>
      found.flatMap(record => (isSource(record, id) ? (record.CheckListDataId ?? '') : [])),
    ),
    own,
    ofOthers:
      joinRecords(
        'CheckListData',
        found.filter(record => record !== own),
      )?.Answers ?? {},
  };
}

/** The pictures that answer questions, by question. Two devices of one user can each have added one: the newest counts. */
export function findPictures<Picture extends RecordOf<'Attachment'>>(
  attachments: Picture[],
  { answers, sources }: JoinedAnswers,
): Record<string, Picture> {
  const pictures = newestFirst(attachments).flatMap(picture => {
    const { ObjectId = '', CheckListDataAnswerId: id = '' } = picture;
    const isShown = sources[id]?.includes(ObjectId) && answers[id]?.Values?.[0] === PICTURE;
    return isShown ? [[id, picture] as const] : [];
  });
  return Object.fromEntries(pictures.toReversed());
}
