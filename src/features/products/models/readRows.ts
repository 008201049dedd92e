import { Api, type ApiQuery, whereIn } from '~/core/api';
import { distinct } from '~/core/helpers/lists';
import { getLanguage } from '~/i18n';
import { findById, withoutZeros } from '../rules/ids';
import type { ProductRow } from '../rules/rows';

/** Where a product is looked for. */
export interface Place {
  productId?: string;
  storageLocation?: string;
}

const column = Api.getTableName;

/**
 * Stock records with their product, its text in the app's language and their storage location. Those without a product
 * or a text aren't found. Name the columns of the selection with `Api.getTableName`.
 */
export const queryProducts = (query: Omit<ApiQuery, 'joins' | 'relevantPoolJoins'> = {}) =>
  Api.get('ProductStock', {
    ...query,
    joins: [
      `INNER JOIN ${column('Product')} ON ${column('Product', 'ProductId')} = ${column('ProductStock', 'ProductId')}`,
      `INNER JOIN ${column('ProductText')} ON ${column('ProductText', 'ProductId')} = ${column('Product', 'ProductId')} ` +
        `AND ${column('ProductText', 'Language')} = ?`,
      `LEFT JOIN ${column('StorageLocation')} ` +
        `ON ${column('StorageLocation', 'StorageLocationId')} = ${column('ProductStock', 'StorageLocation')} ` +
        `AND ${column('StorageLocation', 'OrganizationId')} IS ${column('ProductStock', 'OrganizationId')}`,
    ],
    relevantPoolJoins: ['ProductStock', 'Product', 'ProductText', 'StorageLocation'],
    selectionArgs: [getLanguage(), ...(query.selectionArgs ?? [])],
  });

/**
 * Finds the products at these storage locations, each pool with one query. If a product isn't in stock there,
 * `ProductStock` is empty. Undefined if reading failed.
 */
export async function readRows(places: Place[]): Promise<Map<Place, ProductRow> | undefined> {
  const products = await readProducts(distinct(places.map(({ productId }) => productId)));
  if (!products) return undefined;
  const ids = distinct(products.map(({ Product }) => Product.ProductId));
  const locations = distinct(places.map(({ storageLocation }) => storageLocation));
  const inProducts = whereIn('ProductId', ids);
  const inLocations = whereIn('StorageLocation', locations);
  const [stocks, titles] = await Promise.all([
    Api.get('ProductStock', {
      selection: `${inProducts.selection} AND ${inLocations.selection}`,
      selectionArgs: [...inProducts.selectionArgs, ...inLocations.selectionArgs],
    }),
    Api.get('StorageLocation', whereIn('StorageLocationId', locations)),
  ]);
  if (!stocks) return undefined;

  const stockAt = new Map(
    Array.from(stocks.values(), stock => [`${stock.ProductId}~${stock.StorageLocation}`, stock]),
  );
  const rows = new Map<Place, ProductRow>();
  for (const place of places) {
    const product = findById(products, place.productId, ({ Product }) => Product.ProductId);
    if (!product) continue;
    const ProductStock = stockAt.get(`${product.Product.ProductId}~${place.storageLocation}`) ?? {};
    const StorageLocation = [...(titles?.values() ?? [])].find(
      ({ StorageLocationId, OrganizationId }) =>
        StorageLocationId === place.storageLocation &&
        (!ProductStock.OrganizationId || OrganizationId === ProductStock.OrganizationId),
    );
    rows.set(place, { ...product, ProductStock, StorageLocation });
  }
  return rows;
}

/** Only if an id isn't found as it is, all products are compared without leading zeros. */
async function readProducts(ids: string[]) {
  const id = column('Product', 'ProductId');
  const found = await read(whereIn(id, ids));
  const missing = ids.filter(wanted => !found?.some(({ Product }) => Product.ProductId === wanted));
  if (!found || !missing.length) return found;
  const others = await read(whereIn(`ltrim(${id}, '0')`, missing.map(withoutZeros)));
  return others && [...found, ...others];
}

async function read({ selection, selectionArgs }: ReturnType<typeof whereIn>) {
  const found = await Api.get('Product', {
    selection,
    selectionArgs: [getLanguage(), ...selectionArgs],
    joins: [
      `LEFT JOIN ${column('ProductText')} ON ${column('ProductText', 'ProductId')} = ${column('Product', 'ProductId')} ` +
        `AND ${column('ProductText', 'Language')} = ?`,
    ],
    relevantPoolJoins: ['Product', 'ProductText'],
  });
  return found && [...found.values()];
}
