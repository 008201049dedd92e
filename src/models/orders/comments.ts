/*
 * Keeps the comments of orders and of tickets in two separate maps, each keyed by the id of the
 * order or ticket, and stores what the user writes, edits or deletes. A write goes to the records
 * first, and the store changes only after that has succeeded, so a failed write leaves the lists
 * as they were. Afterwards the list is read again, except for a deleted ticket comment, which is
 * just taken out of the list in the store. The list selectors sort what the maps hold, with the
 * newest comment first.
 */
import { Api, type Change, changeOf, editRecord, notOf, removalOf, save } from '~/core/api';
import { createCachedSelector } from '~/core/cachedSelector';
import { getFullBase64 } from '~/core/helpers/files';
import { newestFirst } from '~/core/helpers/records';
import { orReport, report } from '~/core/report';
import { createModel, type RootState, store } from '~/core/store';
import { DEFAULT_LANGUAGE } from '~/i18n';
import { UtilsManager } from '~/platform';
import { ECommentType, EDataSource, MobileStatuses, type RecordOf } from '~/schema';
import { getUserName } from '../people/users';
import { selectWosa } from './workOrderSchedulingAssignment';

type Comment = RecordOf<'Comment'>;
/** The comments of each opened order or ticket. */
type Comments = Record<string, Record<string, Comment>>;

interface State {
  /** By order. */
  data: Comments;
  /** By ticket. */
  ticketComments: Comments;
  /** The comment that is open in the form. */
  selectedId: string;
}

const initialState: State = { data: {}, ticketComments: {}, selectedId: '' };

/** What a new comment on an order starts with. */
const toComment = (
  CommentId: string,
  orderId: string,
  assignmentId: string,
  { app }: RootState,
): Comment => ({
  CommentId,
  ObjectId: orderId,
  ObjectType: 'WorkOrder',
  OrganizationId: app.user.MainOrganizationId,
  WorkOrderSchedulingAssignmentId: assignmentId,
});

/** The comment that is stored together with the status of an order that the user rejects. */
export async function toRejectionReason(Text: string, assignmentId: string): Promise<Change> {
  // This only builds the change. The caller has to save it, and the comment doesn't appear in the
  // store until the order's comments are loaded again.
  const state = store.getState();
  // The order is looked up through the assignment, so the rejected order doesn't have to be the
  // selected one.
  const { OrderId = '' } = selectWosa(state, assignmentId);
  const id = await UtilsManager.generateUUID();
  const reason = { Text, TextLanguage: state.app.user.Language, CommentType: MobileStatuses.REJECTED };
  return changeOf('Comment', id, reason, toComment(id, OrderId, assignmentId, state));
}

export const comments = createModel({
  state: initialState,

  reducers: {
    // Replaces the whole list of each given order and keeps those of the others. A comment that is
    // missing from the new list thus disappears from the store.
    setComments: (state, comments: Comments) => ({ ...state, data: { ...state.data, ...comments } }),
    setTicketComments: (state, comments: Comments) => ({
      ...state,
      ticketComments: { ...state.ticketComments, ...comments },
    }),
    setSelected: (state, selectedId: string) => ({ ...state, selectedId }),
  },

  effects: dispatch => ({
    /** Loads the comments of the selected order. */
    async getComments(_: undefined, { orders }): Promise<void> {
      if (orders.selectedId) await loadComments(orders.selectedId);
    },

    async getTicketComments(ticketId: string): Promise<void> {
      const found = await Api.get('Comment', {
        selection: 'ObjectId = ? AND ObjectType = ?',
        selectionArgs: [ticketId, 'Ticket'],
      });
      // An empty result is still a result and empties the ticket's list. Only without any result
      // does the old list stay.
      if (found) dispatch.comments.setTicketComments({ [ticketId]: Object.fromEntries(found) });
    },

    /** Stores a new comment on the selected order, or changes the one with the given id. */
    async addComment(
      { id, comment: Text, CommentType }: { id?: string; comment: string; CommentType: string },
      state,
    ): Promise<void> {
      const { app, comments, orders, workOrderSchedulingAssignment } = state;
      const ObjectId = await orReport(orders.selectedId);
      const changes = { Text, TextLanguage: app.user.Language, CommentType };
      // An empty id counts as none, so it leads to a new comment too.
      const CommentId = id || (await orReport(UtilsManager.generateUUID()));
      // These values matter only if no comment with this id is stored yet. An edited comment keeps
      // its own organization and assignment.
      const started = toComment(CommentId, ObjectId, workOrderSchedulingAssignment.selectedId, state);
      await orReport(editRecord('Comment', CommentId, changes, started));
      await loadComments(ObjectId);
      // `comments` comes from the state at the start of the effect. After the reload a new comment
      // is in the store as well, and would be reported as changed.
      const isHeld = Boolean(comments.data[ObjectId]?.[CommentId]);
      report('info', isHeld ? 'notifications:comments.changed' : 'notifications:comments.added');
    },

    /** The same for the selected ticket. An edited comment keeps its time, and so its place in the chat. */
    async addTicketComment(
      { comment: Text, commentId }: { comment: string; commentId?: string },
      state,
    ): Promise<void> {
      const { MainOrganizationId, Language } = state.app.user;
      // This check comes before any write, so a user without a main organization gets this message
      // and nothing is stored.
      const OrganizationId = await orReport(
        MainOrganizationId,
        'screens:Ticket.comment.mainOrganizationIdNotFound',
      );
      const ObjectId = await orReport(state.ticket.selectedId);
      const started: Comment = {
        ObjectId,
        ObjectType: 'Ticket',
        OrganizationId,
        CommentType: ECommentType.INTERNAL,
        WorkOrderSchedulingAssignmentId: state.workOrderSchedulingAssignment.selectedId,
      };
      // A function, because the new time depends on the stored one: 1000 becomes 1001. The edit is
      // thus newer than the stored version, but still sorts before a comment of 2000. A new
      // comment has no stamp yet, so `ChangeControl` stays undefined for it.
      const change = ({ ChangeControl: stamp }: Comment) => ({
        Text,
        TextLanguage: Language || DEFAULT_LANGUAGE,
        ChangeControl: stamp && {
          ...stamp,
          Source: EDataSource.MOBILE,
          TimeStamp: (stamp.TimeStamp ?? 0) + 1,
        },
      });
      const CommentId = commentId || (await orReport(UtilsManager.generateUUID()));
      await orReport(editRecord('Comment', CommentId, change, { ...started, CommentId }));
      await dispatch.comments.getTicketComments(ObjectId);
    },

    async removeComment(id: string, { orders }): Promise<void> {
      // If this fails, the effect ends here, and both the list and the selected comment stay.
      await orReport(save([removalOf('Comment', id)]));
      await loadComments(orders.selectedId);
      report('info', 'notifications:comments.deleted');
      // Otherwise the selection could still name the comment that was just removed.
      dispatch.comments.setSelected('');
    },

    async removeTicketComment(id: string, { ticket }): Promise<void> {
      await orReport(save([removalOf('Comment', id)]));
      const ticketId = ticket.selectedId;
      // Takes the list from the store as it is after the save, not from the state at the start.
      // The reducer replaces the ticket's whole list, so an older copy would undo what was loaded
      // in the meantime.
      const { [id]: _removed, ...others } = store.getState().comments.ticketComments[ticketId] ?? {};
      dispatch.comments.setTicketComments({ [ticketId]: others });
    },
  }),
});

async function loadComments(orderId: string): Promise<void> {
  // Comments on tickets stay out of this list, since they have a map of their own.
  const selection = `ObjectId = ? AND ${notOf('Ticket')}`;
  const found = await Api.get('Comment', { selection, selectionArgs: [orderId] });
  if (found) store.dispatch.comments.setComments({ [orderId]: Object.fromEntries(found) });
}

/** The comments of the selected order. */
export const selectComments = createCachedSelector(
  state => [state.comments.data[state.orders.selectedId]],
  (comments = {}) => newestFirst(Object.values(comments)),
);

/** The comments that were written in the selected assignment. */
export const selectWosaComments = createCachedSelector(
  state => [selectComments(state), state.workOrderSchedulingAssignment.selectedId],
  (comments, assignmentId) =>
    comments.filter(comment => assignmentId && comment.WorkOrderSchedulingAssignmentId === assignmentId),
);

/** The comments of a ticket as the chat shows them. */
export const selectTicketComments = createCachedSelector(
  (state, ticketId: string = '') => [state.comments.ticketComments[ticketId], state.users],
  (comments = {}, { users, avatars }) =>
    newestFirst(Object.values(comments)).map(({ CommentId = '', Text = '', ChangeControl }) => {
      // A comment without a stamp gets the time at which the list is computed and an empty user
      // id. For an author who isn't among the loaded users, the email address is all that
      // `getUserName` gets.
      const { TimeStamp = Date.now(), UserId = '' } = ChangeControl ?? {};
      const { base64Data, mimeType } = avatars[UserId] ?? {};
      return {
        _id: CommentId,
        text: Text,
        createdAt: TimeStamp,
        user: {
          _id: UserId,
          name: getUserName({ Email: UserId, ...users[UserId] }),
          avatar: base64Data ? getFullBase64(base64Data, mimeType || 'image/png') : '',
        },
      };
    }),
);

/**
 * Counts what the store holds, so the result is 0 until the ticket's comments have been loaded.
 */
export const selectTicketCommentsCount = ({ comments }: RootState, ticketId = '') =>
  Object.keys(comments.ticketComments[ticketId] ?? {}).length;
