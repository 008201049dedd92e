import type { CatalogItem } from '../cloud';

/** What the wholesaler offers. */
export const catalog: CatalogItem[] = [
  { productId: 'SEAL-32', title: 'Shaft seal 32 mm', unit: 'pc', price: '48.50' },
  { productId: 'GASKET-SET', title: 'Gasket set', unit: 'pc', price: '12.90' },
  { productId: 'GLYCOL', title: 'Antifreeze', unit: 'l', price: '4.20' },
  { productId: 'PUMP-32', title: 'Circulation pump CP 32', unit: 'pc', price: '312.00' },
];
