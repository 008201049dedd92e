import { store } from '~/core/store';
import { getChosen } from '~/models/orders/list/filters';
import { InventorySections } from '~/schema';
import { registerListFilters } from '../filters/rules/listFilters';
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

const { organizations, storageLocations } = InventorySections;

registerListFilters({
  inventory: {
    // Storage locations belong to an organisation. If the user chooses another one, the list is loaded again and the
    // choice is cleared.
    onChoose(choice, former) {
      const chosen = getChosen(choice, organizations);
      if (chosen[0] === getChosen(former, organizations)[0]) return choice;
      store.dispatch.filters.updateInventoryFilters(chosen);
      return { ...choice, [storageLocations]: [] };
    },
  },
});
