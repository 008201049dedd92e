import { createCachedSelector } from '~/core/cachedSelector';
import { type RootState, store } from '~/core/store';
import type { IconName } from '~/headless/Glyph';
import type { TextKey } from '~/i18n';
import { selectComments } from '~/models/orders/comments';
import { selectFollowUpTasks } from '~/models/orders/followUpTask';
import { selectCommentTypesBySettings } from '~/models/types/commentTypes';
import { selectFollowUpTaskTypesBySettings } from '~/models/types/followUpTaskTypes';

/** A comment or a follow-up task, in the form in which the list and the form show both. */
export interface Note {
  id: string;
  /** The id of its type. */
  type: string;
  text: string;
  author: string;
  time: number;
  /** It was written in another part of a split order, and can only be read. */
  isForeign: boolean;
}

/** What the user enters in the form. */
export interface NoteInput {
  /** The id of its type. */
  type: string;
  text: string;
}

/** What differs between comments and follow-up tasks. */
interface NoteKind {
  select: (state: RootState) => Note[];
  /** The types that the user can choose. */
  selectTypes: (state: RootState) => { value: string; title: string; key: string }[] | null;
  /** The name of each type, also of those that the settings no longer offer. */
  selectLabels: (
    state: RootState,
  ) => Record<string, { Descriptions?: { Language?: string; Text?: string }[] }>;
  selectSelected: (state: RootState) => string | undefined;
  setSelected: (id: string) => void;
  /** Stores a new note, or changes the one with the given id. */
  save: (note: NoteInput & { id?: string }) => Promise<unknown>;
  remove: (id: string) => Promise<unknown>;
  icon: IconName;
  texts: Record<'create' | 'edit' | 'type' | 'text', TextKey>;
}

const toNote = (
  id: string | undefined,
  type: string | undefined,
  { Text = '', ChangeControl }: { Text?: string; ChangeControl?: { UserId?: string; TimeStamp?: number } },
  isForeign = false,
): Note => ({
  id: id ?? '',
  type: type ?? '',
  text: Text,
  author: ChangeControl?.UserId ?? '',
  time: ChangeControl?.TimeStamp ?? 0,
  isForeign,
});

const selectCommentNotes = createCachedSelector(
  state => [selectComments(state), state.workOrderSchedulingAssignment.selectedId],
  (comments, assignmentId) =>
    comments.map(comment => {
      const isForeign = comment.WorkOrderSchedulingAssignmentId !== assignmentId;
      return toNote(comment.CommentId, comment.CommentType, comment, isForeign);
    }),
);

const selectTaskNotes = createCachedSelector(
  state => [selectFollowUpTasks(state)],
  tasks => tasks.map(task => toNote(task.FollowUpTaskId, task.Code, task)),
);

const noteKinds = {
  comment: {
    select: selectCommentNotes,
    selectTypes: selectCommentTypesBySettings,
    selectLabels: ({ commentTypes }) => commentTypes,
    selectSelected: ({ comments }) => comments.selectedId,
    setSelected: id => store.dispatch.comments.setSelected(id),
    save: ({ id, type, text }) =>
      store.dispatch.comments.addComment({ id, CommentType: type, comment: text }),
    remove: id => store.dispatch.comments.removeComment(id),
    icon: 'comment-text',
    texts: {
      create: 'screens:CommentsList.create',
      edit: 'screens:CommentsList.edit',
      type: 'screens:CommentsForm.type',
      text: 'screens:CommentsForm.comment.label',
    },
  },
  followUpTask: {
    select: selectTaskNotes,
    selectTypes: selectFollowUpTaskTypesBySettings,
    selectLabels: ({ followUpTaskTypes }) => followUpTaskTypes,
    selectSelected: ({ followUpTask }) => followUpTask.selectedId,
    setSelected: id => store.dispatch.followUpTask.setSelected(id),
    save: ({ id, type, text }) =>
      store.dispatch.followUpTask.addFollowUpTask({ id, code: type, followUpTask: text }),
    remove: id => store.dispatch.followUpTask.removeFollowUpTask(id),
    icon: 'pen',
    texts: {
      create: 'screens:FollowList.create',
      edit: 'screens:FollowList.edit',
      type: 'screens:FollowForm.type',
      text: 'screens:FollowForm.comment.label',
    },
  },
} satisfies Record<string, NoteKind>;

export type NoteKindName = keyof typeof noteKinds;

export const getNoteKind = (name: NoteKindName): NoteKind => noteKinds[name];
