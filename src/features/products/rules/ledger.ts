import { dateTime } from '~/core/dateTime';
import { groupBy } from '~/core/helpers/lists';
import { addUp, numberOf } from '~/core/helpers/numbers';
import { isEntryDisabled } from '~/core/helpers/records';
import { deserializeExtensionFields, serializeExtensionFields } from '~/models/assets/extensionFieldValues';
import { EStagedProductMode, type RecordOf } from '~/schema';
import { withoutZeros } from './ids';

/*
 * The ledger of an order's parts. Each line says how much of a product was taken from a storage location, or returned
 * to it. What the user enters is staged first: the lines are stored when the form is saved or the order's status
 * changes. All screens read and change the lines with these functions.
 */

export type Confirmation = RecordOf<'ProductConfirmation'>;

const { REMOVE, RETURN, REMOVE_RETURN } = EStagedProductMode;

/** A change that isn't stored yet, to a line that exists or to a new one. */
export interface StagedEntry {
  /**
   * `ADD` and `RETURN` give the line its new quantity, `REMOVE` deletes it. `REMOVE_RETURN` keeps a stored return and
   * takes the same quantity again, in a new line.
   */
  mode: EStagedProductMode;
  /** The id of the line's record. It is empty until a new line is staged. */
  cloudId: string;
  /** The id of the new line of a `REMOVE_RETURN`. */
  newLineId?: string;
  /** The id of a processed line, if this entry stands in place of a change to that. */
  besides?: string;
  productId: string;
  storageLocation: string;
  organizationId?: string;
  batchId?: string;
  quantity: number;
  unit?: string;
  /** The customer's own fields. Without them the stored values stay. */
  extensions?: Record<string, unknown>;
  /** Only items from the external catalogue have a title. They are bought, so they don't change the stock. */
  title?: string;
  price?: string;
  currency?: string;
  /** The unit that is built in, if each unit has a serial number of its own. */
  component?: StagedComponent;
}

export interface StagedComponent {
  componentId: string;
  /** Empty until the user has chosen one. The unit isn't stored before. */
  serialId: string;
  /** The asset that the unit replaces. */
  replacement?: RecordOf<'Asset'>;
}

/** A line as it will be after the staged changes. A removed one has the quantity 0. */
export interface Line {
  cloudId: string;
  productId: string;
  storageLocation: string;
  organizationId?: string;
  batchId: string;
  isReturn: boolean;
  quantity: number;
  unit: string;
  extensions: Record<string, unknown>;
  title: string;
  /** The back end has processed the line, so it can't be changed any more. */
  isLocked: boolean;
  held?: Confirmation;
  staged?: StagedEntry;
}

/** Whether the unit counts pieces, of which nobody can take a part. */
export const isCounted = (unit: string) => /^(ea|pce|pcs?|stk?)\.?$/i.test(unit);

/** Reads quantities, which records and forms hold as texts. */
export const toNumber = (value: unknown) => numberOf(value) || 0;

export const isLineLocked = (held?: Confirmation) => isEntryDisabled(held, 'ProductConfirmation');

/** What is shown: the stored lines with the staged changes, and then the new lines. */
export function getLines(stored: Confirmation[], staged: StagedEntry[]): Line[] {
  const ids = stored.map(({ ProductConfirmationId }) => ProductConfirmationId);
  return [
    ...stored.map(held =>
      toLine(
        held,
        staged.find(({ cloudId }) => cloudId === held.ProductConfirmationId),
      ),
    ),
    ...staged.filter(({ cloudId, mode }) => !ids.includes(cloudId) && !isRemoval(mode)).map(toNewLine),
  ];
}

const isRemoval = (mode: EStagedProductMode) => mode === REMOVE || mode === REMOVE_RETURN;

function toLine(held: Confirmation, entry?: StagedEntry): Line {
  const isLocked = isLineLocked(held);
  const staged = isLocked ? undefined : entry;
  return {
    cloudId: held.ProductConfirmationId ?? '',
    productId: held.ProductId ?? '',
    storageLocation: held.StorageLocation ?? '',
    organizationId: held.OrganizationId,
    batchId: staged?.batchId ?? held.BatchId ?? '',
    isReturn: held.Type === 'RETURN',
    // Older records can contain a sum that is slightly off.
    quantity: staged ? quantityOf(staged) : addUp([held.Quantity]),
    unit: held.Unit ?? '',
    extensions: staged?.extensions ?? deserializeExtensionFields(held),
    title: held.Title ?? '',
    isLocked,
    held,
    staged,
  };
}

const toNewLine = (staged: StagedEntry): Line => ({
  cloudId: staged.cloudId,
  productId: staged.productId,
  storageLocation: staged.storageLocation,
  organizationId: staged.organizationId,
  batchId: staged.batchId ?? '',
  isReturn: staged.mode === RETURN,
  quantity: staged.quantity,
  unit: staged.unit ?? '',
  extensions: staged.extensions ?? {},
  title: staged.title ?? '',
  isLocked: false,
  staged,
});

const quantityOf = ({ mode, quantity }: StagedEntry) => (isRemoval(mode) ? 0 : quantity);

/** The quantity that stays on the order: what was taken, without what was returned. */
export const getTotalQuantity = (lines: Line[]) =>
  addUp(lines.map(({ isReturn, quantity }) => (isReturn ? -quantity : quantity)));

const sum = (lines: Line[]) => addUp(lines.map(({ quantity }) => quantity));

const taken = (lines: Line[]) => lines.filter(({ isReturn }) => !isReturn);
const returned = (lines: Line[]) => lines.filter(({ isReturn }) => isReturn);
const locked = (lines: Line[]) => lines.filter(({ isLocked }) => isLocked);

/**
 * How much a line may take from the stock, or from one of its batches: what is there now, and what the stored line has
 * already taken.
 */
export function getAvailable(
  { Stock, Batches }: RecordOf<'ProductStock'>,
  held: Confirmation = {},
  batchId = '',
): number {
  const stock = batchId ? Batches?.find(({ BatchId }) => BatchId === batchId)?.Stock : Stock;
  const isSameBatch = !batchId || held.BatchId === batchId;
  return addUp([stock, isSameBatch ? getTaken(held) : 0]);
}

/** How much of a planned part may still be entered beside the lines that can't be changed any more. */
export const getPlannedRest = (amount: unknown, lines: Line[]) => addUp([amount, -sum(locked(taken(lines)))]);

/**
 * How much may be returned: what was taken, without the returns that can't be changed any more. From a batch only that
 * may be returned which the back end knows as taken.
 */
export function getReturnable(lines: Line[], batchId?: string): number {
  const isMeant = (line: Line) => batchId === undefined || (line.isLocked && line.batchId === batchId);
  const meant = lines.filter(isMeant);
  return addUp([sum(taken(meant)), -sum(locked(returned(meant)))]);
}

/** Whether returns are shown: there are some, or the back end knows of a quantity that can be returned. */
export const hasReturns = (lines: Line[]) =>
  returned(lines).some(({ held, quantity }) => held || quantity) ||
  sum(locked(taken(lines))) > sum(locked(returned(lines)));

/** How much of a planned part is missing. Returned parts were too much, so they don't count as missing. */
export const getMissing = (amount: unknown, lines: Line[]) =>
  Math.max(0, addUp([amount, -sum(taken(lines))]));

/**
 * The staged entries after the user has given lines a new quantity. A later entry for a line takes the place of the earlier
 * one, so that no row of the list moves. An entry that changes nothing is dropped, such as a new line with the quantity 0.
 */
export function stageEntries(
  staged: StagedEntry[],
  entries: StagedEntry[],
  stored: Confirmation[],
): StagedEntry[] {
  const left = new Map<string, StagedEntry | undefined>(staged.map(entry => [keyOf(entry), entry]));
  for (const entry of entries) left.set(keyOf(entry), toChange(entry, stored));
  return [...left.values()].filter(entry => entry !== undefined);
}

function toChange(entry: StagedEntry, stored: Confirmation[]): StagedEntry | undefined {
  if (entry.component) return entry.quantity || entry.mode === REMOVE ? entry : undefined;
  const findLine = (id?: string) => stored.find(({ ProductConfirmationId }) => ProductConfirmationId === id);
  const held = findLine(entry.cloudId);
  if (isRemoval(entry.mode)) return findLine(entry.newLineId) ? undefined : held && entry;
  if (!entry.quantity) return held && { ...entry, mode: REMOVE };
  return held && isUnchanged(held, entry) ? undefined : entry;
}

/** A unit is only stored once it has a serial number. */
export const isComplete = ({ component, mode }: StagedEntry) =>
  !component || Boolean(component.serialId) || mode === REMOVE;

/** A unit with a serial number is known by its own id, any other entry by the id of its line. */
const keyOf = ({ cloudId, component }: StagedEntry) => component?.componentId ?? cloudId;

export const isUnchanged = (held: Confirmation, { quantity, batchId, extensions }: StagedEntry) =>
  toNumber(held.Quantity) === quantity &&
  (held.BatchId ?? '') === (batchId ?? held.BatchId ?? '') &&
  (!extensions || isSameFields(extensions, deserializeExtensionFields(held)));

/** Compares the customer's own fields as they are stored. */
function isSameFields(one: Record<string, unknown>, other: Record<string, unknown>) {
  const [left, right] = [one, other].map(fields => Object.entries(serializeExtensionFields(fields)).sort());
  return JSON.stringify(left) === JSON.stringify(right);
}

/** What a stored line has taken from the stock. It is negative for a return. A deleted line has taken nothing. */
function getTaken({ ChangeControl, Quantity, Title, Type }: Confirmation = {}) {
  if (Title || ChangeControl?.Deleted) return 0;
  return Type === 'RETURN' ? -toNumber(Quantity) : toNumber(Quantity);
}

/** The fields of a stock record that change with a line. */
export function changeStock(
  { Stock, Batches = [] }: RecordOf<'ProductStock'>,
  before?: Confirmation,
  after?: Confirmation,
): Pick<RecordOf<'ProductStock'>, 'Stock' | 'Batches'> {
  const takenFrom = (batchId: string | undefined, line?: Confirmation) =>
    line && batchId && line.BatchId === batchId ? getTaken(line) : 0;
  return {
    Stock: addUp([Stock, getTaken(before), -getTaken(after)]),
    Batches: Batches.map(batch => ({
      ...batch,
      Stock: addUp([batch.Stock, takenFrom(batch.BatchId, before), -takenFrom(batch.BatchId, after)]),
    })),
  };
}

/**
 * The sums of stored lines by product, for reports: of all days, or only of the lines from one day. Products whose ids are
 * numbers come first, in rising order.
 */
export function sumByProduct(stored: Confirmation[], day?: number) {
  const lines = stored.filter(
    ({ ChangeControl }) => !day || dateTime(ChangeControl?.TimeStamp).isSame(dateTime(day), 'day'),
  );
  const sums = Array.from(groupBy(lines, ({ ProductId }) => withoutZeros(ProductId)).values(), own => {
    return {
      productId: own[0]?.ProductId ?? '',
      quantity: getTotalQuantity(getLines(own, [])),
      unit: own.find(({ Unit }) => Unit)?.Unit ?? '',
      title: own[0]?.Title ?? '',
    };
  });
  // An object lists its keys in this order.
  return Object.values(Object.fromEntries(sums.map(sum => [sum.productId, sum])));
}
