import { isEntryDisabled, newestFirst } from '~/core/helpers/records';
import { EDataSource, EStagedProductMode, type RecordOf } from '~/schema';
import { isSameProduct } from './ids';
import { type StagedEntry, toNumber } from './ledger';
import {
  findOwn,
  findRow,
  isSerialRow,
  type PlannedProduct,
  type ProductRow,
  type ProductRows,
  placeOf,
} from './rows';

export type Exchange = RecordOf<'ComponentExchange'>;

/** One unit with a serial number of its own: planned, built in, or added by the user. */
export interface ExchangeComponent extends ProductRow {
  /** The id of its record, also before that exists. */
  componentId: string;
  /** Empty until the user has chosen one. */
  serialId: string;
  Planned?: PlannedProduct;
  /** The stored record. */
  exchangeData?: Exchange;
  /** What the user has entered since. */
  staged?: StagedEntry;
}

/** Whether the back end has processed the exchange, or made it itself. */
export const isExchangeLocked = (exchange?: Exchange) =>
  isEntryDisabled(exchange) || exchange?.ChangeControl?.Source === EDataSource.CLOUD;

/** The serial numbers of the units that are built in somewhere. What happened last to a unit decides. */
export function findBuiltIn(exchanges: Exchange[]): Set<string> {
  const builtIn = new Set<string>();
  for (const { NewSerialId = '', PreviousSerialId = '' } of newestFirst(exchanges).toReversed()) {
    builtIn.delete(PreviousSerialId);
    builtIn.add(NewSerialId);
  }
  return builtIn;
}

/** A planned product's units can also be in stock elsewhere, if there are none at the planned storage location. */
export function findUnitRow(rows: ProductRows, plan: PlannedProduct) {
  const planned = findRow(rows, placeOf(plan));
  if (planned && isSerialRow(planned)) return planned;
  if (planned?.ProductStock.ProductStockId) return undefined;
  const units = Object.values(rows)
    .flatMap(located => Object.values(located))
    .filter(row => isSerialRow(row) && isSameProduct(row.Product.ProductId, plan.ProductId));
  return findOwn(units, plan.OrganizationId);
}

/** Whether a planned product's units are listed one by one although there are none at the planned place. */
export function isFromElsewhere(rows: ProductRows, plan: PlannedProduct) {
  const row = findUnitRow(rows, plan);
  return Boolean(row) && row !== findRow(rows, placeOf(plan));
}

/** How many units of a planned product are listed one by one. */
export const countUnits = (rows: ProductRows, planned: PlannedProduct) =>
  findUnitRow(rows, planned) ? Math.ceil(toNumber(planned.Amount)) : 0;

interface Units {
  rows: ProductRows;
  planned: PlannedProduct[];
  exchanges: Exchange[];
  staged: StagedEntry[];
  /** The ids drawn for the units of a planned product. */
  idsOf: (planned: PlannedProduct) => string[];
}

/** The planned units, then the other stored ones, then those that the user has added. */
export function getComponents({ rows, planned, exchanges, staged, idsOf }: Units): ExchangeComponent[] {
  const stagedFor = (id: string) => staged.find(({ component }) => component?.componentId === id);
  const left = new Set(exchanges);

  function toComponent(
    row: ProductRow,
    componentId: string,
    exchangeData?: Exchange,
    Planned?: PlannedProduct,
  ) {
    const entry = stagedFor(componentId);
    const serialId = entry?.component?.serialId ?? exchangeData?.NewSerialId ?? '';
    return { ...row, componentId, serialId, Planned, exchangeData, staged: entry };
  }

  /** The product's exchanges, first those from the planned storage location. */
  function takeExchanges({ ProductId, StorageLocation }: PlannedProduct, amount: number) {
    const own = [...left].filter(({ NewProductId }) => isSameProduct(NewProductId, ProductId));
    const isNear = (exchange: Exchange) => exchange.StorageLocation === StorageLocation;
    const taken = [...own.filter(isNear), ...own.filter(exchange => !isNear(exchange))].slice(0, amount);
    for (const exchange of taken) left.delete(exchange);
    return taken;
  }

  const storedIds = exchanges.map(({ ComponentExchangeId }) => ComponentExchangeId);
  const plannedUnits = planned.flatMap(plan => {
    const row = findUnitRow(rows, plan);
    if (!row) return [];
    const amount = countUnits(rows, plan);
    const stored = takeExchanges(plan, amount);
    const open = idsOf(plan).filter(id => !storedIds.includes(id));
    // If a colleague has built in some of the units, those that the user has staged stay in the list.
    const free = [...open.filter(stagedFor), ...open.filter(id => !stagedFor(id))];
    return [
      ...stored.map(exchange => toComponent(row, exchange.ComponentExchangeId ?? '', exchange, plan)),
      ...free.slice(0, Math.max(0, amount - stored.length)).map(id => toComponent(row, id, undefined, plan)),
    ];
  });
  const otherUnits = [...left].flatMap(exchange => {
    const { NewProductId: productId, StorageLocation: storageLocation } = exchange;
    const row = findRow(rows, { productId, storageLocation });
    return row ? toComponent(row, exchange.ComponentExchangeId ?? '', exchange) : [];
  });
  const listed = [...plannedUnits, ...otherUnits];
  const added = staged.flatMap(entry => {
    const { component, mode } = entry;
    const id = component?.componentId;
    const row = findRow(rows, entry);
    const isListed = listed.some(({ componentId }) => componentId === id);
    return id && row && !isListed && mode === EStagedProductMode.ADD ? toComponent(row, id) : [];
  });
  return [...listed, ...added];
}
