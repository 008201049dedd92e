import { Api, type ApiQuery, whereIn } from '~/core/api';
import { distinct } from '~/core/helpers/lists';
import { getLanguage } from '~/i18n';
import type { RecordOf } from '~/schema';
import { withoutZeros } from '../rules/ids';
import type { ProductRow } from '../rules/rows';

/** Where a product is looked for. */
export interface Place {
  productId?: string;
  storageLocation?: string;
}

const column = Api.getTableName;

/**
 * Completes a query for stock records, so that it answers them with their product, its text in the app's language and
 * their storage location. Those without a product or a text aren't found. Name the columns of the selection with
 * `Api.getTableName`.
 */
export const withProducts = ({ joins = [], selectionArgs = [], ...query }: ApiQuery = {}) => ({
  ...query,
  joins: [
    `INNER JOIN ${column('Product')} ON ${column('Product', 'ProductId')} = ${column('ProductStock', 'ProductId')}`,
    `INNER JOIN ${column('ProductText')} ON ${column('ProductText', 'ProductId')} = ${column('Product', 'ProductId')} ` +
      `AND ${column('ProductText', 'Language')} = ?`,
    `LEFT JOIN ${column('StorageLocation')} ` +
      `ON ${column('StorageLocation', 'StorageLocationId')} = ${column('ProductStock', 'StorageLocation')} ` +
      `AND ${column('StorageLocation', 'OrganizationId')} IS ${column('ProductStock', 'OrganizationId')}`,
    ...joins,
  ],
  relevantPoolJoins: ['ProductStock', 'Product', 'ProductText', 'StorageLocation'] as const,
  selectionArgs: [getLanguage(), ...selectionArgs],
});

export const queryProducts = (query?: ApiQuery) => Api.get('ProductStock', withProducts(query));

/**
 * Finds the products at these storage locations, with one query for each pool. If a product isn't in stock there,
 * `ProductStock` is empty. Undefined if reading failed.
 */
export async function readRows(places: Place[]): Promise<Map<Place, ProductRow> | undefined> {
  const products = await readProducts(distinct(places.map(({ productId }) => productId)));
  if (!products) return undefined;
  const locations = distinct(places.map(({ storageLocation }) => storageLocation));
  const inProducts = whereIn('ProductId', distinct(Array.from(products.values(), it => it.ProductId)));
  const inLocations = whereIn('StorageLocation', locations);
  const [stocks, texts, titles] = await Promise.all([
    Api.get('ProductStock', both(inProducts, inLocations)),
    Api.get('ProductText', both(inProducts, { selection: 'Language = ?', selectionArgs: [getLanguage()] })),
    Api.get('StorageLocation', whereIn('StorageLocationId', locations)),
  ]);
  if (!stocks || !texts || !titles) return undefined;

  const textOf = new Map(Array.from(texts.values(), text => [text.ProductId, text]));
  const stockAt = new Map(
    Array.from(stocks.values(), stock => [`${stock.ProductId}~${stock.StorageLocation}`, stock]),
  );
  const storageLocations = [...titles.values()];
  const rows = new Map<Place, ProductRow>();
  for (const place of places) {
    const Product = products.get(place.productId ?? '');
    if (!Product) continue;
    const ProductStock = stockAt.get(`${Product.ProductId}~${place.storageLocation}`) ?? {};
    const StorageLocation = storageLocations.find(
      ({ StorageLocationId, OrganizationId }) =>
        StorageLocationId === place.storageLocation &&
        (!ProductStock.OrganizationId || OrganizationId === ProductStock.OrganizationId),
    );
    const ProductText = textOf.get(Product.ProductId) ?? {};
    rows.set(place, { Product, ProductStock, ProductText, StorageLocation });
  }
  return rows;
}

type Condition = ReturnType<typeof whereIn>;

const both = (one: Condition, other: Condition): Condition => ({
  selection: `${one.selection} AND ${other.selection}`,
  selectionArgs: [...one.selectionArgs, ...other.selectionArgs],
});

/** The products by the wanted ids. Only if one isn't found as it is, all are compared without leading zeros. */
async function readProducts(ids: string[]): Promise<Map<string, RecordOf<'Product'>> | undefined> {
  const found = await Api.get('Product', whereIn('ProductId', ids));
  const missing = ids.filter(id => !found?.has(id));
  if (!found || !missing.length) return found;
  const others = await Api.get('Product', whereIn("ltrim(ProductId, '0')", missing.map(withoutZeros)));
  if (!others) return undefined;
  const padded = new Map(Array.from(others.values(), product => [withoutZeros(product.ProductId), product]));
  const renamed = missing.flatMap(id => {
    const product = padded.get(withoutZeros(id));
    return product ? [[id, product] as const] : [];
  });
  return new Map([...found, ...renamed]);
}
