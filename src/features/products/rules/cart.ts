import { addUp } from '~/core/helpers/numbers';
import { EStagedProductMode, ExternalCatalogFields as Field } from '~/schema';
import { isSameProduct } from './ids';
import { isCounted, type Line, type StagedEntry, toNumber } from './ledger';
import { findRow, getUnit, isBatchRow, type Place, type ProductRow, type ProductRows, toEntry } from './rows';

/** A line of the cart that was submitted in the external catalogue. */
export interface CartItem {
  productId: string;
  quantity: number;
  title: string;
  price: string;
  unit: string;
  currency: string;
}

/** Reads the catalogue's answer, which may contain anything. A quantity that can't be booked is 0. */
export function readCart(answer: unknown): CartItem[] {
  if (!Array.isArray(answer)) return [];
  return answer.map(line => {
    const textOf = (field: Field) => String(line?.[field] ?? '').trim();
    const quantity = Number(textOf(Field.Quantity) || 1);
    return {
      productId: textOf(Field.ProductId),
      quantity: Number.isFinite(quantity) && quantity > 0 ? quantity : 0,
      title: textOf(Field.Title),
      price: textOf(Field.Price),
      unit: textOf(Field.Unit),
      currency: textOf(Field.Currency),
    };
  });
}

interface Booking {
  entries: StagedEntry[];
  /** Whether something of the cart isn't among the entries. */
  isIncomplete: boolean;
  /** The first product whose quantity was spread over its batches. */
  batchRow?: ProductRow;
}

/**
 * Books a cart at a storage location. Products with batches are taken from there, from one batch after the other. All
 * others were bought, so the stock neither limits them nor changes.
 */
export function bookCart(cart: CartItem[], rows: ProductRows, location: Place, lines: Line[]): Booking {
  const booking: Booking = { entries: [], isIncomplete: false };
  for (const { productId, quantity, ...bought } of cart) {
    const row = findRow(rows, { ...location, productId });
    const unit = bought.unit || (row ? getUnit(row) : '');
    if (!row || !quantity || (isCounted(unit) && !Number.isInteger(quantity))) {
      booking.isIncomplete = true;
      continue;
    }
    const { Product, ProductStock, ProductText } = row;
    if (!isBatchRow(row) || !ProductStock.Batches?.some(({ Stock }) => toNumber(Stock) > 0)) {
      const title = bought.title || ProductText.Text || Product.ProductId;
      booking.entries.push(toEntry(row, { mode: EStagedProductMode.ADD, quantity, ...bought, title }));
      continue;
    }
    booking.batchRow ??= row;
    let rest = quantity;
    for (const { BatchId: batchId = '', Stock } of ProductStock.Batches) {
      const taken = Math.min(rest, addUp([Stock, -getStaged(row, batchId, lines, booking.entries)]));
      if (taken <= 0) continue;
      booking.entries.push(toEntry(row, { mode: EStagedProductMode.ADD, quantity: taken, batchId }));
      rest = addUp([rest, -taken]);
    }
    if (rest > 0) booking.isIncomplete = true;
  }
  return booking;
}

/** How much of a batch is staged, so that the stock still contains it. */
function getStaged(
  { Product, ProductStock }: ProductRow,
  batchId: string,
  lines: Line[],
  added: StagedEntry[],
) {
  const isOwn = (one: Place) =>
    isSameProduct(one.productId, Product.ProductId) &&
    one.storageLocation === ProductStock.StorageLocation &&
    (one.organizationId ?? '') === (ProductStock.OrganizationId ?? '');
  const ofLines = lines.filter(isOwn).map(({ staged, held, isReturn, ...line }) => {
    if (!staged) return 0;
    const stored = held?.BatchId === batchId ? toNumber(held.Quantity) : 0;
    return isReturn ? 0 : addUp([line.batchId === batchId && line.quantity, -stored]);
  });
  const ofCart = added.filter(entry => isOwn(entry) && entry.batchId === batchId).map(it => it.quantity);
  return addUp([...ofLines, ...ofCart]);
}
