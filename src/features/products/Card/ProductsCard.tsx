/*
 * Shows the number of parts of the open order on a card that also carries the result of the
 * product check. Pressing it opens the product list, and the card is highlighted while that list
 * is the current route.
 */
import { useSelector } from 'react-redux';
import { CheckedCard } from '~/components/checks/CheckedCard';
import { CardSkeleton } from '~/components/Skeleton';
import type { RootState } from '~/core/store';
import { useTranslation } from '~/i18n';
import { useCurrentRoute } from '~/routing/useCurrentRoute';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute } from '~/schema';
import { selectProductCount } from '../models/orderParts';
import { productCheck } from './productCheck';

/** How many parts the order plans and uses. A press lists them. */
export function ProductsCard() {
  const { t } = useTranslation('cards');
  const { jumpOnStack } = useNavigation();
  const isOpen = useCurrentRoute(ERoute.PRODUCTS_FORM);
  // The placeholder appears only while confirmations load and the selected assignment has none in
  // the store. A later reload keeps the known count on screen instead of flickering.
  const isLoading = useSelector(
    ({ loading, productConfirmations, workOrderSchedulingAssignment }: RootState) =>
      loading.effects.productConfirmations.getProductConfirmations &&
      !productConfirmations.data[workOrderSchedulingAssignment.selectedId],
  );
  const value = useSelector(selectProductCount);
  // Must stay below the hooks, which have to run on every render.
  if (isLoading) return <CardSkeleton />;
  return (
    <CheckedCard
      check={productCheck}
      error={t('validation.error.product')}
      title={t('products.title')}
      subtitle={t(value === 1 ? 'products.singular' : 'products.plural', { value })}
      icon="cart"
      focused={isOpen}
      onPress={() => jumpOnStack(ERoute.PRODUCTS_FORM)}
    />
  );
}
