import { groupBy } from '~/core/helpers/lists';
import { addUp } from '~/core/helpers/numbers';
import { generateKey } from '~/core/labels';
import type { IconName } from '~/headless/Glyph';
import { getGlobalT, writeNumber } from '~/i18n';
import { EditProductFormMode, EProductType, type RecordOf } from '~/schema';
import { isSameProduct, withoutZeros } from './ids';
import { getTotalQuantity, isCounted, type Line, type StagedEntry, toNumber } from './ledger';

/** A product at one storage location. */
export interface ProductRow {
  Product: RecordOf<'Product'>;
  ProductStock: RecordOf<'ProductStock'>;
  ProductText: RecordOf<'ProductText'>;
  StorageLocation?: RecordOf<'StorageLocation'>;
}

export interface PlannedProduct extends PlannedRecord {
  /** The order's. */
  OrganizationId?: string;
}
type PlannedRecord = NonNullable<RecordOf<'WorkOrder'>['PlannedProducts']>[number];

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
  return [Product.ProductId, ProductStock.OrganizationId, ProductStock.StorageLocation, title].join('~');
};

/** Where a product is looked for. Several organisations can have a storage location of the same id. */
type Located = { ProductId?: string; StorageLocation?: string; OrganizationId?: string };

export interface Place {
  productId?: string;
  storageLocation?: string;
  organizationId?: string;
}

/** The place that a record names. */
export const placeOf = ({ ProductId, StorageLocation, OrganizationId }: Located): Place => ({
  productId: ProductId,
  storageLocation: StorageLocation,
  organizationId: OrganizationId,
});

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
    unit: getUnit(row),
    title: bought?.title,
    price: bought?.staged?.price ?? bought?.held?.Price,
    currency: bought?.staged?.currency ?? bought?.held?.Currency,
    ...entry,
  };
}

/** Rows by storage location, and then by product and organisation. */
export type ProductRows = Record<string, Record<string, ProductRow>>;

/** Adds rows, or replaces those of the same product and place. */
export function addRows(rows: ProductRows, added: ProductRow[]): ProductRows {
  const located = groupBy(added, ({ ProductStock }) => ProductStock.StorageLocation ?? '');
  const merged = Array.from(located, ([location, own]) => {
    const added = own.map(row => [`${row.Product.ProductId}~${row.ProductStock.OrganizationId ?? ''}`, row]);
    return [location, { ...rows[location], ...Object.fromEntries(added) }];
  });
  return { ...rows, ...Object.fromEntries(merged) };
}

export const allRows = (rows: ProductRows) => Object.values(rows).flatMap(located => Object.values(located));

export function findRow(rows: ProductRows, { productId, storageLocation = '', organizationId }: Place) {
  if (!productId) return undefined;
  const located = Object.values(rows[storageLocation] ?? {});
  const exact = located.filter(({ Product }) => Product.ProductId === productId);
  const findSame = () => located.filter(({ Product }) => isSameProduct(Product.ProductId, productId));
  return findOwn(exact, organizationId) ?? findOwn(findSame(), organizationId);
}

/** The row of this organisation. Old records don't name theirs. */
export const findOwn = <Row extends Pick<ProductRow, 'ProductStock'>>(rows: Row[], organizationId?: string) =>
  rows.find(({ ProductStock }) => ProductStock.OrganizationId === organizationId) ??
  rows.find(({ ProductStock }) => !organizationId || !ProductStock.OrganizationId);

/**
 * Stands for the missing stock record of a planned product, so that its planned quantity can still be taken. It has no
 * id and is never stored.
 */
export const generateTempProductStock = (
  ProductId = '',
  StorageLocation = '',
  OrganizationId = '',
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

export const getUnit = ({ Product, ProductStock }: ProductRow) => ProductStock.Unit || Product.Unit || '';

/** An amount of a part on the order. Only what is measured needs a unit: "0.4 l", but "3" pieces. */
export function withUnit(row: ProductRow, amount: number | string): string {
  const unit = getUnit(row);
  return unit && !isCounted(unit) ? `${writeNumber(amount)} ${unit}` : writeNumber(amount);
}

/**
 * Whether somebody can take so much of a product: part of a litre, but no part of a piece. If the unit isn't known, the
 * planned amount tells which of them it is.
 */
export function isTakeable(row: OrderRow, quantity: number): boolean {
  if (Number.isInteger(quantity)) return true;
  const unit = getUnit(row);
  const isMeasured = unit ? !isCounted(unit) : !Number.isInteger(toNumber(row.Planned?.Amount));
  return Number.isFinite(quantity) && isMeasured && !isSerialRow(row);
}

/** Products that are planned twice at the same storage location are shown as one, with the sum of both amounts. */
export const mergePlanned = (planned: PlannedProduct[] = [], OrganizationId?: string): PlannedProduct[] =>
  Array.from(
    groupBy(
      planned.filter(({ ProductId }) => ProductId),
      ({ ProductId, StorageLocation = '' }) => `${withoutZeros(ProductId)}~${StorageLocation}`,
    ).values(),
    same => ({ ...same[0], Amount: addUp(same.map(({ Amount }) => Amount)), OrganizationId }),
  );

interface OrderParts {
  rows: ProductRows;
  planned: PlannedProduct[];
  lines: Line[];
}

/** All rows with the order's lines. Plans and lines without a row get one of their own, so that all of them are shown. */
export function toOrderRows({ rows: known, planned, lines: all }: OrderParts): OrderRow[] {
  const unknown = planned.filter(plan => !findRow(known, placeOf(plan)));
  const rows = addRows(known, unknown.map(toPlannedRow));
  const lines = groupBy(all, line => (line.title ? undefined : findRow(rows, line)));
  const plans = groupBy(planned, plan => findRow(rows, placeOf(plan)));
  const external = groupBy(lines.get(undefined) ?? [], line =>
    [line.productId, line.organizationId, line.storageLocation, line.title].join('~'),
  );
  return [
    ...allRows(rows).map(row => ({ ...row, Planned: plans.get(row)?.[0], lines: lines.get(row) ?? [] })),
    ...Array.from(external.values(), toExternalRow),
  ];
}

/** A part whose product the device doesn't have. */
export const toPlannedRow = ({ ProductId, StorageLocation, OrganizationId }: Located): ProductRow => ({
  Product: { ProductId },
  ProductStock: generateTempProductStock(ProductId, StorageLocation, OrganizationId),
  ProductText: { Text: generateKey(ProductId) },
});

function toExternalRow(lines: Line[]): OrderRow {
  const { productId, storageLocation, organizationId, unit, title } = lines[0] as Line;
  return {
    Product: { ProductId: productId, Unit: unit },
    ProductStock: { StorageLocation: storageLocation, OrganizationId: organizationId, Unit: unit },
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
