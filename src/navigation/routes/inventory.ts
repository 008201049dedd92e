import type { Routes } from './route';

/** The inventory of spare parts. */
export const inventoryRoutes: Routes = {
  INVENTORY: { title: 'Inventory.navHeader' },
  PRODUCT_DETAILS: { title: 'ProductDetails.navHeader' },
};
