import type { Routes } from './route';

/** The inventory of spare parts. */
export const inventoryRoutes: Routes = {
  INVENTORY: {},
  PRODUCT_DETAILS: {},
};
