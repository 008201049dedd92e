import type { Routes } from './route';

/** The spare parts in stock. */
export const inventoryRoutes: Routes = {
  INVENTORY: { title: 'Inventory.navHeader' },
  PRODUCT_DETAILS: { title: 'ProductDetails.navHeader' },
};
