/*
 * Shows a card that counts one kind of a ticket's entries and is highlighted while their list is
 * the current route. What a press does is left to the caller.
 */
import type { ComponentProps } from 'react';
import { Card } from '~/components';
import { useTranslation } from '~/i18n';
import { useCurrentRoute } from '~/routing/useCurrentRoute';
import { ERoute } from '~/schema';

/**
 * The keys are the values that `of` accepts, and apart from `comments` they equal the names of the
 * form's lists.
 */
const cards = {
  comments: {
    route: ERoute.TICKET_COMMENT_LIST,
    title: 'ticket.comment.label',
    one: 'ticket.comment.comment_singular',
    many: 'ticket.comment.comment_plural',
  },
  Items: {
    route: ERoute.TICKET_ITEM_LIST,
    title: 'ticket.item.label',
    one: 'ticket.item.items_singular',
    many: 'ticket.item.items_plural',
  },
  Tasks: {
    route: ERoute.TICKET_TASK_LIST,
    title: 'ticket.tasks.label',
    one: 'ticket.tasks.tasks_singular',
    many: 'ticket.tasks.tasks_plural',
  },
  Actions: {
    route: ERoute.TICKET_ACTION_LIST,
    title: 'ticket.actions.label',
    one: 'ticket.actions.actions_singular',
    many: 'ticket.actions.actions_plutral',
  },
} as const;

/**
 * Takes all props of the card too. They are spread last, so a caller's title or subtitle replaces
 * the one made here.
 */
interface TicketNavigationCardProps extends ComponentProps<typeof Card> {
  of: keyof typeof cards;
  amount?: number;
}

/** The number of a ticket's comments, items, tasks or actions. A press lists them. */
export function TicketNavigationCard({ of, amount = 0, ...card }: TicketNavigationCardProps) {
  const { t } = useTranslation('cards');
  // An amount of 1 takes the singular text; 0 takes the plural, with a total of 0.
  const { route, title, one, many } = cards[of];
  const isOpen = useCurrentRoute(route);
  return (
    <Card
      type="navigation"
      icon="format-list-bulleted"
      title={t(title)}
      subtitle={t(amount === 1 ? one : many, { total: amount })}
      focused={isOpen}
      {...card}
    />
  );
}
