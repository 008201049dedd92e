import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { useSelector } from 'react-redux';
import { useDraft } from '~/components/form';
import type { ImageRaw } from '~/components/media/imageRaw';
import { saveWithDrafts } from '~/core/drafts';
import { type RootState, store } from '~/core/store';
import { selectWosaAttachments } from '~/models/attachments/attachments';
import { selectJoinedAnswers } from '~/models/checklists/checklistData';
import type { NormalizedChecklist } from '~/models/checklists/document';
import { type ChecklistOwner, findPictures, PICTURE } from '~/models/checklists/joinAnswers';
import { toText } from '~/models/checklists/ownAnswer';
import type { ChecklistAnswers } from '~/models/checklists/rules';
import { type AnswerChange, type AnswerChanges, layOver } from '~/models/checklists/storeAnswers';
import { bringBackStaged, dropStaged, getStagedOf, toStagingKey } from '~/models/tickets/staging';

type Answer = ChecklistAnswers[string] | undefined;

const isChanged = (answer: Answer, change: AnswerChange) =>
  Object.keys(findChanged(answer, change)).length > 0;

/** The parts of a change that differ from the stored answer. The others mustn't undo what a colleague changes later. */
const findChanged = (
  { Values: stored, Comment: comment = '' }: Answer = {},
  { Values, picture, Comment = comment }: AnswerChange,
): AnswerChange => ({
  ...((picture || (Values && toText(Values) !== toText(stored))) && { Values, picture }),
  ...(Comment !== comment && { Comment }),
});

/** Whether two changes lead to the same answer. An answer that was cleared isn't the same as one that was left alone. */
const isSameChange = (one: AnswerChange = {}, other: AnswerChange = {}) =>
  one.picture === other.picture &&
  one.Comment === other.Comment &&
  !one.Values === !other.Values &&
  toText(one.Values) === toText(other.Values);

/** Lays later changes over earlier ones. */
const joinChanges = (earlier: AnswerChanges, later: AnswerChanges): AnswerChanges => ({
  ...earlier,
  ...Object.fromEntries(Object.entries(later).map(([id, change]) => [id, { ...earlier[id], ...change }])),
});

interface Options {
  isLocked?: boolean;
  /** A form whose changes are staged starts with them. */
  staged?: AnswerChanges;
  /** The requests that the user raises from answers are staged under this owner, and stored together with the answers. */
  ticketOwner?: string;
}

/**
 * The answers in a form: what the user has changed, laid over the stored answers. Ids of questions may contain points,
 * which the form library would take for paths.
 */
export function useAnswers(
  owner: ChecklistOwner,
  { isLocked = false, staged = {}, ticketOwner = '' }: Options = {},
) {
  const joined = useSelector((state: RootState) => selectJoinedAnswers(state, owner));
  const attachments = useSelector(selectWosaAttachments);
  const [start] = useState(staged);
  const [given, setGiven] = useState(start);

  const changes = useMemo(
    () =>
      Object.fromEntries(
        Object.entries(given).filter(([id, change]) => isChanged(joined?.answers[id], change)),
      ),
    [given, joined],
  );
  const answers = useMemo(() => layOver(joined?.answers ?? {}, changes), [joined, changes]);

  const pictures = useMemo(() => {
    const shown: Record<string, ImageRaw> = {};
    for (const [id, attachment] of Object.entries(joined ? findPictures(attachments, joined) : {})) {
      if (answers[id]?.Values?.[0] !== PICTURE) continue;
      const { Data = '', Description = '', Extension = '', MetaInformation = {} } = attachment;
      const { MimeType: mimetype = '', Size } = MetaInformation;
      shown[id] = {
        base64: Data,
        name: Description,
        metadata: { mimetype, extension: Extension, size: Number(Size) },
      };
    }
    for (const [id, { picture }] of Object.entries(changes)) if (picture) shown[id] = picture;
    return shown;
  }, [attachments, joined, answers, changes]);

  const shown = useRef(answers);
  shown.current = answers;
  const stored = useRef(joined?.answers);
  stored.current = joined?.answers;
  const change = useCallback(
    (id: string, change: AnswerChange) => {
      setGiven(held => ({ ...held, [id]: findChanged(stored.current?.[id], { ...held[id], ...change }) }));
      // Another answer may need no request. A comment or the same answer again doesn't change that.
      if (change.Values && toText(change.Values) !== toText(shown.current[id]?.Values))
        store.dispatch.ticket.removeStagedTicket(toStagingKey(ticketOwner, id));
    },
    [ticketOwner],
  );
  const raised = useSelector((state: RootState) =>
    ticketOwner ? getStagedOf(state, ticketOwner).length : 0,
  );
  useEffect(() => () => dropStaged(ticketOwner), [ticketOwner]);

  /** Stores the changes. What the user changes meanwhile stays. */
  async function save(checklist: NormalizedChecklist) {
    if (!Object.keys(changes).length && !raised) return;
    await saveWithDrafts(async () => {
      await store.dispatch.checklistData.saveAnswers({ checklist, owner, changes, ticketOwner });
      // Pictures would otherwise stay in the next draft.
      setGiven(held => Object.fromEntries(Object.entries(held).filter(([id]) => held[id] !== changes[id])));
    });
  }
  const isEdited =
    raised > 0 || Object.keys({ ...start, ...changes }).some(id => !isSameChange(changes[id], start[id]));

  const orderId = useSelector(({ orders }: RootState) => orders.selectedId);
  useDraft(
    isLocked ? undefined : ['answers', orderId, ...Object.values(owner)].join(' '),
    () => {
      const requests = getStagedOf(store.getState(), ticketOwner);
      return isEdited || requests.length ? { changes, requests } : undefined;
    },
    draft => {
      const join = (held: AnswerChanges) => joinChanges(draft.changes, held);
      setGiven(join);
      const newest = join(given);
      // Where the user has given another answer meanwhile, it may need no request.
      const requests = draft.requests.filter(
        ([id]) => toText(newest[id]?.Values) === toText(draft.changes[id]?.Values),
      );
      return bringBackStaged(ticketOwner, requests);
    },
  );
  return { answers, pictures, changes, isEdited, change, save };
}

export type Answering = ReturnType<typeof useAnswers>;
