/*
 * Links the inventory routes to their screens and declares the parameter of the details route, so
 * that its callers and its reader share one type.
 */
import { ProductDetailsScreen } from './Details/ProductDetailsScreen';
import { InventoryScreen } from './List/InventoryScreen';
import type { StockRow } from './List/useQueryStock';

declare module '~/routing/RouteParams' {
  interface RouteParams {
    PRODUCT_DETAILS: { product?: Partial<StockRow> };
  }
}

/** The screens of this feature, by their routes. */
export const inventoryScreens = {
  INVENTORY: InventoryScreen,
  PRODUCT_DETAILS: ProductDetailsScreen,
};
