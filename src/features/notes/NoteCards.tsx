/*
 * Shows two cards that count the notes on the open work and lead to their lists. Both read the
 * store: a skeleton stands in while the first load runs, then the total picks the singular or
 * plural text. The comments card also carries a check, which lets the settings demand a comment
 * before the order is finished. A card is focused while its list is the current route.
 */
import { useSelector } from 'react-redux';
import { Card } from '~/components';
import { CheckedCard } from '~/components/checks/CheckedCard';
import type { Validator } from '~/components/checks/checks';
import { CardSkeleton } from '~/components/Skeleton';
import type { RootState } from '~/core/store';
import { useTranslation } from '~/i18n';
import { selectComments } from '~/models/orders/comments';
import { selectFollowUpTasks } from '~/models/orders/followUpTask';
import { useCurrentRoute } from '~/routing/useCurrentRoute';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute, MobileStatuses } from '~/schema';

/** Some orders can't be finished without a comment. */
const commentCheck: Validator<'Comment'> = {
  key: 'Comment',
  // Missing settings leave the comment optional, since only an explicit true counts.
  isMandatory: settings => settings?.IsMandatory === true,
  // Any status but FINISHED gets undefined, which is no verdict rather than a failed one.
  validation: ({ status, rootState }) =>
    status === MobileStatuses.FINISHED ? { isValid: selectComments(rootState).length > 0 } : undefined,
};

/** The number of comments on the order. A press lists them. */
export function CommentsCard() {
  const { t } = useTranslation('cards');
  const { jumpOnStack } = useNavigation();
  const isOpen = useCurrentRoute(ERoute.COMMENTS);
  // The loading flag alone would bring the skeleton back on every reload. Once the order has an
  // entry, even an empty list, the card stays.
  const isLoading = useSelector(
    ({ comments, loading, orders }: RootState) =>
      loading.effects.comments.getComments && !comments.data[orders.selectedId],
  );
  const total = useSelector((state: RootState) => selectComments(state).length);
  if (isLoading) return <CardSkeleton />;
  return (
    <CheckedCard
      check={commentCheck}
      error={t('validation.error.comments')}
      title={t('comments.title')}
      subtitle={t(total === 1 ? 'comments.comment_singular' : 'comments.comment_plural', { total })}
      icon="comment"
      focused={isOpen}
      onPress={() => jumpOnStack(ERoute.COMMENTS)}
    />
  );
}

/** The number of tasks that the technicians leave for later. */
export function FollowUpTasksCard() {
  const { t } = useTranslation('cards');
  const { jumpOnStack } = useNavigation();
  const isOpen = useCurrentRoute(ERoute.FOLLOW_TASK_LIST);
  // Tasks are kept by assignment, not by order as the comments are, so this looks under another
  // id.
  const isLoading = useSelector(
    ({ followUpTask, loading, workOrderSchedulingAssignment }: RootState) =>
      loading.effects.followUpTask.getFollowUpTasks &&
      !followUpTask.data[workOrderSchedulingAssignment.selectedId],
  );
  // Selecting the length rather than the list means that only a changed count renders the card
  // again.
  const total = useSelector((state: RootState) => selectFollowUpTasks(state).length);
  if (isLoading) return <CardSkeleton />;
  return (
    <Card
      type="navigation"
      title={t('followUpTask.title')}
      subtitle={`${total} ${t(total === 1 ? 'followUpTask.task_singular' : 'followUpTask.task_plural')}`}
      icon="clipboard-text"
      focused={isOpen}
      onPress={() => jumpOnStack(ERoute.FOLLOW_TASK_LIST)}
    />
  );
}
