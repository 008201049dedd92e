import { timeAfter } from '~/core/api';
import { type ChecklistAnswers, isAnswered } from './rules';

type Answer = ChecklistAnswers[string];

/** The versions of an answer that a save has to know. */
interface AnswerVersions {
  /** The latest one of all users. */
  latest?: Answer;
  own?: Answer;
  others?: Answer;
  /** The one that the user has left, if that has changed it. */
  given?: Answer;
  hasNewPicture: boolean;
}

/**
 * What the user's own record contains of an answer: the values and the comment only if this user has entered them, and
 * nobody has changed them since. A copy of what a colleague has entered would still be there when the colleague deletes it.
 */
export function toOwnAnswer({ latest = {}, own = {}, others = {}, given, hasNewPicture }: AnswerVersions) {
  const { Values, Comment, Validity } = given ?? latest;
  const ValuesTimeStamp = timeOf({
    isChanged: hasNewPicture || toText(Values) !== toText(latest.Values),
    isCleared: !isAnswered({ Values }),
    latest: latest.ValuesTimeStamp,
    own: own.ValuesTimeStamp,
    others: isAnswered(others) ? others.ValuesTimeStamp : undefined,
  });
  const CommentTimeStamp = timeOf({
    isChanged: (Comment ?? '') !== (latest.Comment ?? ''),
    isCleared: !Comment,
    latest: latest.CommentTimeStamp,
    own: own.CommentTimeStamp,
    others: others.Comment ? others.CommentTimeStamp : undefined,
  });
  if (!ValuesTimeStamp && !CommentTimeStamp) return undefined;
  return {
    Values: [],
    Comment: '',
    Validity,
    ...(ValuesTimeStamp && { Values, ValuesTimeStamp }),
    ...(CommentTimeStamp && { Comment, CommentTimeStamp }),
  };
}

/** A part of an answer: whether the user has changed or cleared it, and when it was entered before. */
interface Part {
  isChanged: boolean;
  isCleared: boolean;
  latest?: number;
  own?: number;
  /** Undefined if no other record has it. */
  others?: number;
}

/** The time of a part in the user's own record. Undefined if it isn't in there. */
function timeOf({ isChanged, isCleared, latest, own, others }: Part): number | undefined {
  if (!isChanged) return own === latest ? own : undefined;
  if (!isCleared) return timeAfter(latest);
  // Others keep what they have entered. It is cleared for all, but not what they have entered since without being seen.
  return others && others + 1;
}

export const toText = (values: string[] = []) => JSON.stringify(values.filter(Boolean));
