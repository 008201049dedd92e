/*
 * Shows a short form of the order's description in a card that is marked while the screen with the
 * whole text is open.
 */
import { useSelector } from 'react-redux';
import { DescriptionCard } from '~/components/cards/DescriptionCard';
import type { RootState } from '~/core/store';
import { useTranslation } from '~/i18n';
import { selectOrder } from '~/models/orders/orders';
import { useCurrentRoute } from '~/routing/useCurrentRoute';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute } from '~/schema';

/** The first lines of the description. A press opens the whole text. */
export function OrderDescriptionCard() {
  const { t } = useTranslation();
  const { jumpOnStack } = useNavigation();
  const isFocused = useCurrentRoute(ERoute.ORDER_DESCRIPTION);
  // The default lets replace work on an order without a description. Line breaks become single
  // spaces there, so "It leaks.", a blank line and a second sentence share the two lines of the
  // card.
  const { Description = '' } = useSelector((state: RootState) => selectOrder(state));
  return (
    <DescriptionCard
      type="navigation"
      title={t('commons:description')}
      icon="text"
      description={Description.replace(/\s+/g, ' ')}
      numberOfLines={2}
      focused={isFocused}
      onPress={() => jumpOnStack(ERoute.ORDER_DESCRIPTION)}
    />
  );
}
