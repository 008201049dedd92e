import { groupBy } from '~/core/helpers/lists';
import type { IconName } from '~/headless/Glyph';
import { getGlobalT } from '~/i18n';
import { EditProductFormMode, EProductType, type RecordOf } from '~/schema';
import { findById } from './ids';
import { getTotalQuantity, type Line, type StagedEntry, toNumber } from './ledger';

/** A product at one storage location. */
export interface ProductRow {
  Product: RecordOf<'Product'>;
  ProductStock: RecordOf<'ProductStock'>;
  ProductText: RecordOf<'ProductText'>;
  StorageLocation?: RecordOf<'StorageLocation'>;
}

export type PlannedProduct = NonNullable<RecordOf<'WorkOrder'>['PlannedProducts']>[number];

/** A row with what the open order plans and has taken of it. */
export interface OrderRow extends ProductRow {
  Planned?: PlannedProduct;
  /** The device has no stock record for it. Most of these were bought from the external catalogue. */
  IsExternal?: boolean;
  lines: Line[];
}

/** Identifies a row on the open order. */
export const getRowKey = ({ Product, ProductStock, ...row }: ProductRow | OrderRow) => {
  const title = 'lines' in row && row.IsExternal ? row.lines[0]?.title : '';
  return [Product.ProductId, ProductStock.StorageLocation, title].join('~');
};

/** An entry for `products.addStaged`. Without a `cloudId` it creates a new line. */
export function toEntry(
  row: ProductRow | OrderRow,
  entry: Omit<StagedEntry, 'cloudId' | 'productId' | 'storageLocation'> & { cloudId?: string },
): StagedEntry {
  const { Product, ProductStock } = row;
  const [bought] = 'lines' in row && row.IsExternal ? row.lines : [];
  return {
    cloudId: '',
    productId: Product.ProductId ?? '',
    storageLocation: ProductStock.StorageLocation ?? '',
    organizationId: ProductStock.OrganizationId,
    unit: ProductStock.Unit || Product.Unit,
    title: bought?.title,
    price: bought?.staged?.price ?? bought?.held?.Price,
    currency: bought?.staged?.currency ?? bought?.held?.Currency,
    ...entry,
  };
}

/** Rows by storage location and product. */
export type ProductRows = Record<string, Record<string, ProductRow>>;

/** Adds rows, or replaces those of the same product and storage location. */
export function addRows(rows: ProductRows, added: ProductRow[]): ProductRows {
  const located = groupBy(added, ({ ProductStock }) => ProductStock.StorageLocation ?? '');
  const merged = Array.from(located, ([location, own]) => {
    const byId = Object.fromEntries(own.map(row => [row.Product.ProductId, row]));
    return [location, { ...rows[location], ...byId }];
  });
  return { ...rows, ...Object.fromEntries(merged) };
}

export const findRow = (rows: ProductRows, productId?: string, storageLocation = '') =>
  findById(Object.values(rows[storageLocation] ?? {}), productId, ({ Product }) => Product.ProductId);

/**
 * Stands for the missing stock record of a planned product, so that its planned quantity can still be taken. It has no
 * id and is never stored.
 */
export const generateTempProductStock = (
  ProductId: string,
  StorageLocation: string,
  OrganizationId: string,
): RecordOf<'ProductStock'> => ({
  Batches: [],
  OrganizationId,
  ProductId,
  StorageLocation,
  ProductStockId: '',
  Stock: Number.POSITIVE_INFINITY,
  Unit: '',
});

export const isBatchRow = ({ ProductStock }: ProductRow) => Boolean(ProductStock.Batches?.length);

/** Whether each unit has a serial number of its own. */
export const isSerialRow = ({ ProductStock }: ProductRow) => Boolean(ProductStock.SerialIds?.length);

/** Products that are planned twice at the same storage location are shown as one, with the sum of both amounts. */
export const mergePlanned = (planned: PlannedProduct[] = []): PlannedProduct[] =>
  Array.from(
    groupBy(
      planned.filter(({ ProductId }) => ProductId),
      ({ ProductId, StorageLocation = '' }) => `${ProductId}~${StorageLocation}`,
    ).values(),
    same => ({ ...same[0], Amount: same.reduce((sum, { Amount }) => sum + toNumber(Amount), 0) }),
  );

interface OrderParts {
  rows: ProductRows;
  planned: PlannedProduct[];
  lines: Line[];
}

/** All rows with the order's lines. Lines without a row get one of their own, so that every line is shown. */
export function toOrderRows({ rows, planned, lines: all }: OrderParts): OrderRow[] {
  const ownRow = ({ productId, storageLocation, title }: Line) =>
    title ? undefined : findRow(rows, productId, storageLocation);
  const lines = groupBy(all, ownRow);
  const plans = groupBy(planned, ({ ProductId, StorageLocation }) =>
    findRow(rows, ProductId, StorageLocation),
  );
  const external = groupBy(lines.get(undefined) ?? [], line =>
    [line.productId, line.storageLocation, line.title].join('~'),
  );
  return [
    ...Object.values(rows)
      .flatMap(located => Object.values(located))
      .map(row => ({ ...row, Planned: plans.get(row)?.[0], lines: lines.get(row) ?? [] })),
    ...Array.from(external.values(), toExternalRow),
  ];
}

function toExternalRow(lines: Line[]): OrderRow {
  const { productId, storageLocation, unit, title } = lines[0] as Line;
  return {
    Product: { ProductId: productId, Unit: unit },
    ProductStock: { StorageLocation: storageLocation, Unit: unit },
    ProductText: { Text: title || productId },
    IsExternal: true,
    lines,
  };
}

const { PLANNED, UNPLANNED, BATCH, EXTERNAL_CATALOG } = EProductType;

/**
 * Whether a row is listed under this kind. With component exchange, products with serial numbers are listed unit by unit
 * instead.
 */
export function isOfKind(row: OrderRow, kind: EProductType, hasComponents: boolean): boolean {
  const { IsExternal, Planned, lines } = row;
  const total = getTotalQuantity(lines);
  if (IsExternal) return kind === EXTERNAL_CATALOG && lines.some(({ quantity }) => quantity);
  if (hasComponents && isSerialRow(row)) return false;
  const hasReturn = lines.some(({ isReturn }) => isReturn);
  if (kind === BATCH) return isBatchRow(row) && (Boolean(Planned) || total > 0 || hasReturn);
  if (isBatchRow(row)) return false;
  if (kind === PLANNED) return Boolean(Planned);
  return kind === UNPLANNED && (total ? !Planned : hasReturn);
}

export function getEditProductFormMode({ Planned, ProductStock }: Partial<OrderRow>): EditProductFormMode {
  if (Planned) return EditProductFormMode.PLANNED;
  return ProductStock?.SerialIds ? EditProductFormMode.COMPONENT : EditProductFormMode.UNPLANNED;
}

export function getProductHeaderLabel(row: Partial<OrderRow>): string {
  const t = getGlobalT('screens');
  switch (getEditProductFormMode(row)) {
    case EditProductFormMode.PLANNED:
      return t('Products.titles.plannedProducts');
    case EditProductFormMode.COMPONENT:
      return t('ComponentExchange.navHeader');
    default:
      return t('Products.titles.unplannedProducts');
  }
}

export const getProductIcon = (row: Partial<OrderRow>): IconName =>
  getEditProductFormMode(row) === EditProductFormMode.COMPONENT ? 'compare-arrows' : 'cart';
