/*
 * Counts the links of the selected order and shows the number on a card that opens their list. The
 * same count decides, where the card is registered, whether it appears at all.
 */
import { useSelector } from 'react-redux';
import { Card } from '~/components';
import type { RootState } from '~/core/store';
import { useTranslation } from '~/i18n';
import { selectObjectRelation } from '~/models/orders/objectRelation';
import { useCurrentRoute } from '~/routing/useCurrentRoute';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute, LinkTypes } from '~/schema';

/**
 * Returns a plain number, so a component that selects it renders again only when the count
 * changes.
 */
export const countLinks = (state: RootState) =>
  selectObjectRelation(state, state.orders.selectedId, LinkTypes.LINK, 'Link').length;

/** The number of web pages that belong to the order. A press lists them. */
export function LinksCard() {
  const { t } = useTranslation('cards');
  const { jumpOnStack } = useNavigation();
  const isOpen = useCurrentRoute(ERoute.LINKS);
  const count = useSelector(countLinks);
  return (
    <Card
      type="navigation"
      title={t('links.title')}
      subtitle={t(count === 1 ? 'links.subtitle_singular' : 'links.subtitle_plural', { count })}
      icon="link"
      focused={isOpen}
      onPress={() => jumpOnStack(ERoute.LINKS)}
    />
  );
}
