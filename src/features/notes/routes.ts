import { isOn } from '~/models/settings/workOrderSettings';
import type { AppNavigation } from '~/routing/useNavigation';
import { ERoute } from '~/schema';
import { additions, detailsCards } from '../orders/rules/places';
import type { NoteKindName } from './kinds';
import { CommentsCard, FollowUpTasksCard } from './NoteCards';
import { NoteFormScreen } from './NoteFormScreen';
import { NoteListScreen } from './NoteListScreen';

declare module '~/routing/RouteParams' {
  interface RouteParams {
    /** Without an id the form creates a new note. */
    CONTENT_FORM: { kind: NoteKindName; id?: string };
  }
}

/** The screens of this feature, by their routes. */
export const noteScreens = {
  COMMENTS: NoteListScreen,
  FOLLOW_TASK_LIST: NoteListScreen,
  CONTENT_FORM: NoteFormScreen,
};

detailsCards.register({
  CommentsCard: { isShown: state => isOn(state, 'Comment.IsVisible'), Card: CommentsCard },
  FollowUpTasksCard: { isShown: state => isOn(state, 'FollowUpTask.IsVisible'), Card: FollowUpTasksCard },
});

/** Opens the list with the form on top, so that the new note can be seen afterwards. */
const create =
  (list: 'COMMENTS' | 'FOLLOW_TASK_LIST', kind: NoteKindName) =>
  ({ jumpOnStack, navigate, whenFree }: AppNavigation) =>
    whenFree(() => {
      jumpOnStack(list);
      navigate(ERoute.CONTENT_FORM, { kind });
    });

additions.register({
  AddComment: {
    icon: 'comment',
    label: 'cards:comments.add',
    isOffered: state => isOn(state, 'Comment.IsVisible'),
    open: create(ERoute.COMMENTS, 'comment'),
  },
  FollowUpTasks: {
    icon: 'clipboard-text',
    label: 'cards:followUpTask.add',
    isOffered: state => isOn(state, 'FollowUpTask.IsVisible'),
    open: create(ERoute.FOLLOW_TASK_LIST, 'followUpTask'),
  },
});
