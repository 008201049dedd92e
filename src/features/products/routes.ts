/*
 * Connects the parts feature to the app: it types the parameters of its routes, maps routes to
 * screens, and registers a card for the order details and an entry among the additions. Both
 * registrations run when this module is loaded, so without an import of it neither would appear.
 * The same setting decides about both.
 */
import { isOn } from '~/models/settings/workOrderSettings';
import { ERoute } from '~/schema';
import { additions, detailsCards } from '../orders/rules/places';
import { BatchListScreen } from './Batches/BatchListScreen';
import { ProductsCard } from './Card/ProductsCard';
import { ExternalCatalogScreen } from './Catalog/ExternalCatalogScreen';
import { EditProductScreen } from './Edit/EditProductScreen';
import { ComponentExchangeScreen } from './Exchange/ComponentExchangeScreen';
import { ProductsFormScreen } from './Form/ProductsFormScreen';
import { ProductsListScreen } from './List/ProductsListScreen';

/**
 * Merged into the interface of the routing module, so each key here must be a route that doesn't
 * have other parameters there.
 */
declare module '~/routing/RouteParams' {
  interface RouteParams {
    /** The key of the part's row. `isCreate` is set if the part was found in the list of all parts. */
    EDIT_PRODUCT_FORM: { rowKey: string; isCreate?: boolean };
    PRODUCTS_BATCH_LIST: { rowKey: string; isCreate?: boolean };
    COMPONENT_EXCHANGE: { componentId: string };
  }
}

/** The screens of this feature, by their routes. */
export const productScreens = {
  PRODUCTS_FORM: ProductsFormScreen,
  EDIT_PRODUCT_FORM: EditProductScreen,
  EXTERNAL_CATALOG: ExternalCatalogScreen,
  PRODUCTS_BATCH_LIST: BatchListScreen,
  COMPONENT_EXCHANGE: ComponentExchangeScreen,
  PRODUCTS_LIST: ProductsListScreen,
};

detailsCards.register({
  ProductsCard: { isShown: state => isOn(state, 'Product.IsVisible'), Card: ProductsCard },
});

additions.register({
  Products: {
    icon: 'inventory',
    label: 'screens:ProductsList.navHeader',
    isOffered: state => isOn(state, 'Product.IsVisible'),
    open: ({ jumpOnStack }) => jumpOnStack(ERoute.PRODUCTS_FORM),
  },
});
