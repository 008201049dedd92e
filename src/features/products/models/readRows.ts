import { Api, type ApiQuery, whereIn } from '~/core/api';
import { distinct, groupBy } from '~/core/helpers/lists';
import { getLanguage } from '~/i18n';
import type { RecordOf } from '~/schema';
import { withoutZeros } from '../rules/ids';
import { findOwn, type Place, type ProductRow, placeOf } from '../rules/rows';

const column = Api.getTableName;

/** The texts that the row of a product in stock shows. */
export const getShownColumns = () => [
  column('ProductText', 'Text'),
  column('Product', 'ProductId'),
  column('Product', 'ManufacturerPartNumber'),
  column('ProductStock', 'StorageBinId'),
  column('StorageLocation', 'Title'),
];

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

type Found = Omit<ProductRow, 'StorageLocation'>;

const keyOf = ({ productId, storageLocation }: Place) => `${productId}~${storageLocation}`;
const keyOfStock = ({ ProductStock }: Pick<ProductRow, 'ProductStock'>) => keyOf(placeOf(ProductStock));

/**
 * Finds the products at these storage locations. If a product isn't in stock there, `ProductStock` is empty. Undefined if
 * reading failed.
 */
export async function readRows(places: Place[]): Promise<Map<Place, ProductRow> | undefined> {
  const locations = distinct(places.map(({ storageLocation }) => storageLocation));
  const [stocked, titles] = await Promise.all([
    readStocked(places, locations),
    Api.get('StorageLocation', whereIn('StorageLocationId', locations)),
  ]);
  if (!stocked || !titles) return undefined;
  const found = new Map(
    places.map(place => [place, findOwn(stocked.get(keyOf(place)) ?? [], place.organizationId)]),
  );
  const missing = places.filter(place => !found.get(place));
  const others = missing.length ? await readOthers(missing, locations) : new Map<Place, Found>();
  if (!others) return undefined;

  const storageLocations = [...titles.values()];
  const rows = new Map<Place, ProductRow>();
  for (const place of places) {
    const row = found.get(place) ?? others.get(place);
    if (!row) continue;
    const { OrganizationId: owner = place.organizationId } = row.ProductStock;
    const StorageLocation = storageLocations.find(
      ({ StorageLocationId, OrganizationId }) =>
        StorageLocationId === place.storageLocation && (!owner || OrganizationId === owner),
    );
    rows.set(place, { ...row, StorageLocation });
  }
  return rows;
}

/** The products that are in stock there under exactly these ids, and have a text. Most do, and one query finds them. */
async function readStocked(places: Place[], locations: string[]): Promise<Map<string, Found[]> | undefined> {
  const ids = distinct(places.map(({ productId }) => productId));
  const found = await queryProducts(
    both(
      whereIn(column('ProductStock', 'ProductId'), ids),
      whereIn(column('ProductStock', 'StorageLocation'), locations),
    ),
  );
  return found && groupBy([...found.values()], keyOfStock);
}

/** The products that aren't in stock there, have no text, or have an id with other leading zeros. */
async function readOthers(places: Place[], locations: string[]): Promise<Map<Place, Found> | undefined> {
  const products = await readProducts(distinct(places.map(({ productId }) => productId)));
  if (!products) return undefined;
  const inProducts = whereIn('ProductId', distinct(Array.from(products.values(), it => it.ProductId)));
  const [stocks, texts] = await Promise.all([
    Api.get('ProductStock', both(inProducts, whereIn('StorageLocation', locations))),
    Api.get('ProductText', both(inProducts, { selection: 'Language = ?', selectionArgs: [getLanguage()] })),
  ]);
  if (!stocks || !texts) return undefined;
  const textOf = new Map(Array.from(texts.values(), text => [text.ProductId, text]));
  const stocked = groupBy(
    Array.from(stocks.values(), ProductStock => ({ ProductStock })),
    keyOfStock,
  );
  return new Map(
    places.flatMap(place => {
      const Product = products.get(place.productId ?? '');
      if (!Product) return [];
      const { ProductId: productId = '' } = Product;
      const there = stocked.get(keyOf({ ...place, productId })) ?? [];
      const { ProductStock = {} } = findOwn(there, place.organizationId) ?? {};
      return [[place, { Product, ProductStock, ProductText: textOf.get(productId) ?? {} }] as const];
    }),
  );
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
