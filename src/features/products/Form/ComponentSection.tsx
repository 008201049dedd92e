/*
 * Lists the order's units in a card and opens the exchange form of the one that is pressed beside
 * the list. The section's lock goes along in the route, so the form opens locked too.
 */
import { useSelector } from 'react-redux';
import { ProductItem } from '~/components/cards/ProductItem';
import { useTranslation } from '~/i18n';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute } from '~/schema';
import { ProductSectionCard } from '../components/ProductSectionCard';
import { selectComponents, selectHasComponents } from '../models/orderParts';
import { isTaken } from '../rules/units';
import { useOpenPart } from './useOpenPart';

/** Units with a serial number of their own, one by one. */
export function ComponentSection({ isLocked }: { isLocked: boolean }) {
  const { t } = useTranslation('screens');
  const { openBeside } = useNavigation();
  // Compared with each unit's id below to highlight the one that is open.
  const openId = useOpenPart(({ componentId }) => componentId);
  const isShown = useSelector(selectHasComponents);
  const components = useSelector(selectComponents);
  // Comes after the hooks, which have to run in the same order on each render.
  if (!isShown || !components.length) return null;

  return (
    <ProductSectionCard
      title={t('ComponentExchange.navHeader')}
      icon="compare-horizontal"
      disableChildrenPadding
    >
      {components.map(component => {
        // The sublabel counts the unit: a planned one reads "0 / 1" until it is taken and "1 / 1"
        // afterwards, a taken one without a plan just "1".
        const { componentId, serialId, Planned } = component;
        return (
          <ProductItem
            key={componentId}
            row={component}
            allowBatchTag
            serialId={serialId}
            sublabel={`${isTaken(component) ? 1 : 0}${Planned ? ' / 1' : ''}`}
            focused={componentId === openId}
            onPress={() =>
              openBeside(ERoute.COMPONENT_EXCHANGE, { componentId, move: ERoute.PRODUCTS_FORM, isLocked })
            }
          />
        );
      })}
    </ProductSectionCard>
  );
}
