import { useSelector } from 'react-redux';
import { ProductItem } from '~/components/cards/ProductItem';
import { type RootState, store } from '~/core/store';
import { useTranslation } from '~/i18n';
import { useCurrentRoute } from '~/routing/useCurrentRoute';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute } from '~/schema';
import { ProductSectionCard } from '../components/ProductSectionCard';
import { selectComponents, selectHasComponents } from '../models/orderParts';
import { useOpenPart } from './useOpenPart';

/** Units with a serial number of their own, one by one. */
export function ComponentSection({ isLocked }: { isLocked: boolean }) {
  const { t } = useTranslation('screens');
  const { navigate } = useNavigation();
  const openPart = useOpenPart();
  const isOpen = useCurrentRoute(ERoute.COMPONENT_EXCHANGE);
  const selectedId = useSelector(({ componentExchange }: RootState) => componentExchange.selectedId);
  const isShown = useSelector(selectHasComponents);
  const components = useSelector(selectComponents);
  if (!isShown || !components.length) return null;

  const open = (id: string) => {
    store.dispatch.componentExchange.setSelectedId(id);
    navigate(ERoute.COMPONENT_EXCHANGE, { move: ERoute.PRODUCTS_FORM, isLocked });
  };
  return (
    <ProductSectionCard title={t('ComponentExchange.navHeader')} icon="compare-horizontal">
      {components.map(component => {
        const { componentId, exchangeData, serialId, Planned } = component;
        return (
          <ProductItem
            key={componentId}
            row={component}
            allowBatchTag
            serialId={serialId}
            sublabel={`${exchangeData || serialId ? 1 : 0}${Planned ? ' / 1' : ''}`}
            focused={isOpen && componentId === selectedId}
            onPress={() => openPart(() => open(componentId))}
          />
        );
      })}
    </ProductSectionCard>
  );
}
