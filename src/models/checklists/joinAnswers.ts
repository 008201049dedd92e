import { newestFirst } from '~/core/helpers/records';
import { CheckListBlobType, type RecordOf } from '~/schema';
import { type ChecklistAnswers, isAnswered } from './rules';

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

/** The answers that all users have given to a checklist of one owner. */
export interface JoinedAnswers {
  /** Without those that somebody has cleared. */
  answers: ChecklistAnswers;
  /** The id of the record from which each answer comes, also of cleared ones. A picture belongs to its record. */
  sources: Record<string, string>;
  /** The current user's record. */
  own?: CheckListData;
  /** The questions that others have answered. */
  ofOthers: Set<string>;
}

export const isGiven = (answer: ChecklistAnswers[string]) => isAnswered(answer) || Boolean(answer.Comment);

/**
 * Each user has a record of their own, so that nobody's answers replace those of a colleague. Of several answers to the
 * same question the one in the newest record counts. Permits are personal: each user sees only their own.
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
  const found = newestFirst(records.filter(isMeant));
  if (!found.length) return undefined;

  const own = found.find(record => isProduct || isWriter(record));
  const joined: JoinedAnswers = { answers: {}, sources: {}, own, ofOthers: new Set() };
  for (const record of found)
    for (const [id, answer] of Object.entries(record.Answers ?? {})) {
      if (record !== own && isGiven(answer)) joined.ofOthers.add(id);
      if (id in joined.sources) continue;
      joined.sources[id] = record.CheckListDataId ?? '';
      if (isGiven(answer)) joined.answers[id] = answer;
    }
  return joined;
}
