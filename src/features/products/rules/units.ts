import { isEntryDisabled } from '~/core/helpers/records';
import { EDataSource, EStagedProductMode, type RecordOf } from '~/schema';
import { isSameProduct } from './ids';
import type { Confirmation, StagedEntry } from './ledger';
import {
  allRows,
  findRow,
  type PlannedProduct,
  type ProductRow,
  type ProductRows,
  placeOf,
  toPlannedRow,
} from './rows';

const { ADD, REMOVE } = EStagedProductMode;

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

/** Whether somebody has chosen the unit. It then counts as taken, also before it is stored. */
export const isTaken = ({ exchangeData, serialId }: ExchangeComponent) => Boolean(exchangeData || serialId);

interface Sources {
  rows: ProductRows;
  exchanges: Exchange[];
  /** The stored lines. */
  lines: Confirmation[];
  staged: StagedEntry[];
}

/** The units that the order has, stored ones first. Those that the user has removed are missing. */
export function getUnits({ rows, exchanges, lines, staged }: Sources): ExchangeComponent[] {
  const entryOf = (id?: string) => staged.find(({ component }) => component?.componentId === id);
  const stored = exchanges.map(exchange => {
    const { ComponentExchangeId: componentId = '', NewSerialId = '' } = exchange;
    const entry = entryOf(componentId);
    const serialId = entry?.component?.serialId ?? NewSerialId;
    return {
      ...findSource(rows, exchange, lines),
      componentId,
      serialId,
      exchangeData: exchange,
      staged: entry,
    };
  });
  const isStored = (id: string) => stored.some(({ componentId }) => componentId === id);
  const added = staged.flatMap(entry => {
    const { component, mode } = entry;
    const row = findRow(rows, entry);
    if (!component || !row || mode !== ADD || isStored(component.componentId)) return [];
    const { componentId, serialId } = component;
    return { ...row, componentId, serialId, staged: entry };
  });
  return [...stored.filter(({ staged }) => staged?.mode !== REMOVE), ...added];
}

/** The place that a stored unit was taken from. The device may no longer have a stock record for it. */
function findSource(rows: ProductRows, exchange: Exchange, lines: Confirmation[]): ProductRow {
  const { NewProductId: ProductId, ProductConfirmationId: lineId, StorageLocation } = exchange;
  const line = lines.find(({ ProductConfirmationId }) => ProductConfirmationId === lineId);
  const place = { ProductId, StorageLocation, OrganizationId: line?.OrganizationId };
  const known = allRows(rows).find(({ Product }) => isSameProduct(Product.ProductId, ProductId));
  const { ProductStock, ...product } = toPlannedRow(place);
  return findRow(rows, placeOf(place)) ?? { ...product, ...known, ProductStock, StorageLocation: undefined };
}
