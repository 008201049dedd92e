import { addUp } from '~/core/helpers/numbers';
import { EStagedProductMode } from '~/schema';
import { type Confirmation, isUnchanged, type StagedEntry, toNumber } from './ledger';

const { ADD, RETURN, REMOVE, REMOVE_RETURN } = EStagedProductMode;

/**
 * What can still be done about a change to a line that the back end has processed meanwhile. That line stays, and the
 * difference becomes a line of its own: more of the part, or a return. Empty if nothing can be done.
 */
export function getDifference(entry: StagedEntry, held: Confirmation): StagedEntry[] {
  if (entry.component) return [];
  const before = toNumber(held.Quantity);
  const after = entry.mode === REMOVE || entry.mode === REMOVE_RETURN ? 0 : entry.quantity;
  const [more, less] = held.Type === 'RETURN' ? [RETURN, ADD] : [ADD, RETURN];
  const change = (quantity: number, batchId = held.BatchId): StagedEntry[] =>
    quantity
      ? [
          {
            ...entry,
            mode: quantity > 0 ? more : less,
            cloudId: '',
            besides: entry.cloudId,
            organizationId: held.OrganizationId || entry.organizationId,
            quantity: Math.abs(quantity),
            batchId,
          },
        ]
      : [];
  const isSameBatch = entry.batchId === undefined || entry.batchId === (held.BatchId ?? '');
  if (isSameBatch || !after) return change(addUp([after, -before]));
  return [...change(-before), ...change(after, entry.batchId)];
}

/** Whether the user loses something that they have entered for a processed line, such as a serial number. */
export const isRefused = (entry: StagedEntry, held: Confirmation) =>
  !getDifference(entry, held).length && (Boolean(entry.component) || !isUnchanged(held, entry));
