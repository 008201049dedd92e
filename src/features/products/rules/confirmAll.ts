import { addUp } from '~/core/helpers/numbers';
import { EStagedProductMode } from '~/schema';
import { getMissing, type StagedEntry, toNumber } from './ledger';
import { type OrderRow, toEntry } from './rows';

/**
 * Takes what is still missing of the planned parts. It is added to the line that can still be changed, or becomes the
 * first line. Parts that the back end has already processed stay as they are, and so do those without stock.
 */
export const confirmAll = (rows: OrderRow[]): StagedEntry[] =>
  rows.flatMap(row => {
    const { Planned, ProductStock, lines } = row;
    const taken = lines.filter(({ isReturn }) => !isReturn);
    const line = taken.find(({ isLocked }) => !isLocked);
    const missing = getMissing(Planned?.Amount, lines);
    if (!missing || (taken.length && !line) || toNumber(ProductStock.Stock) <= 0) return [];
    const { cloudId, extensions } = line ?? {};
    const quantity = addUp([line?.quantity, missing]);
    return toEntry(row, { mode: EStagedProductMode.ADD, cloudId, quantity, extensions });
  });
