import { store } from '~/core/store';
import { EStagedProductMode } from '~/schema';
import { isSameProduct, withoutZeros } from '../rules/ids';
import {
  type Confirmation,
  getLines,
  isComplete,
  isUnchanged,
  type Line,
  type StagedEntry,
  stageEntries,
} from '../rules/ledger';
import { type Exchange, isTaken } from '../rules/units';
import { selectComponents, selectConfirmations, selectExchanges } from './orderParts';
import type { StagedForm } from './products';

const { REMOVE, RETURN, REMOVE_RETURN } = EStagedProductMode;

/** What is staged for an assignment. The form for parts keeps it in case the phone ends the app. */
export interface PartsDraft {
  entries: StagedEntry[];
  forms: StagedForm[];
  /** The quantities of the lines that were stored by then, by id. */
  stored: Record<string, number>;
}

/** The name of the draft of an assignment. */
export const nameOfDraft = (assignmentId: string) => `parts ${assignmentId}`;

/** The stored lines of the assignment itself, without those of colleagues on a split order. */
const getOwnLines = (assignmentId: string): Line[] =>
  getLines(Object.values(store.getState().productConfirmations.data[assignmentId] ?? {}), []);

/** Undefined if nothing is staged. */
export function readPartsDraft(assignmentId: string): PartsDraft | undefined {
  const { staged, stagedForms } = store.getState().products;
  const { [assignmentId]: entries = [] } = staged;
  const { [assignmentId]: forms = [] } = stagedForms;
  if (!entries.length && !forms.length) return undefined;
  const lines = getOwnLines(assignmentId).map(({ cloudId, quantity }) => [cloudId, quantity] as const);
  return { entries, forms, stored: Object.fromEntries(lines) };
}

/**
 * Stages a draft of the open order again, below what the user has entered since. The stored lines must be loaded, since the draft
 * may be older than some of them.
 */
export async function restageDraft(
  assignmentId: string,
  { entries: drafted, forms, stored }: PartsDraft,
): Promise<void> {
  const { productConfirmations, products } = store.dispatch;
  const changed = getOwnLines(assignmentId).filter(({ cloudId, quantity }) => stored[cloudId] !== quantity);
  const entries = drafted.filter(entry => !isBookedSince(entry, changed));
  const { forms: entered = [] } = readPartsDraft(assignmentId) ?? {};
  const isEntered = ({ productId }: StagedForm) => entered.some(form => form.productId === productId);
  products.setStagedForms({ assignmentId, forms: [...forms.filter(form => !isEntered(form)), ...entered] });
  // Staged before anything is read, so that a user who leaves at once is asked whether to discard it.
  stageBelow(assignmentId, entries.filter(isComplete));
  // Reads the products of the lines, and changes those that the back end has processed.
  await productConfirmations.getProductConfirmations();

  const state = store.getState();
  if (state.workOrderSchedulingAssignment.selectedId !== assignmentId) return;
  // The row of a planned unit already asks for its serial number. It needs no second one.
  const planned = selectComponents(state).filter(unit => unit.Planned && !isTaken(unit));
  const isPlanned = ({ productId }: StagedEntry) =>
    planned.some(({ Product }) => isSameProduct(Product.ProductId, productId));
  stageBelow(
    assignmentId,
    entries.filter(entry => !isComplete(entry) && !isPlanned(entry)),
  );
}

function stageBelow(assignmentId: string, entries: StagedEntry[]) {
  const state = store.getState();
  const [lines, exchanges] = [selectConfirmations(state), selectExchanges(state)];
  const { entries: entered = [] } = readPartsDraft(assignmentId) ?? {};
  const left = entries.filter(
    entry => !isStored(entry, lines, exchanges) && !entered.some(newer => isReplaced(entry, newer, lines)),
  );
  store.dispatch.products.setStaged({
    assignmentId,
    entries: stageEntries([], [...left, ...entered], lines),
  });
}

/** Whether a unit with a serial number is stored as it was entered. Of all other entries `stageEntries` finds that out. */
function isStored({ component, ...entry }: StagedEntry, lines: Confirmation[], exchanges: Exchange[]) {
  if (!component) return false;
  const exchange = exchanges.find(({ ComponentExchangeId }) => ComponentExchangeId === component.componentId);
  if (entry.mode === REMOVE) return !exchange;
  const line = findLine(lines, entry);
  return (
    exchange?.NewSerialId === component.serialId &&
    (exchange.PreviousAssetId ?? '') === (component.replacement?.AssetId ?? '') &&
    line !== undefined &&
    isUnchanged(line, entry)
  );
}

/**
 * Whether the user has entered the same part again, in another line. Several lines of a part are only right if all are stored, or
 * if they were bought.
 */
function isReplaced(entry: StagedEntry, newer: StagedEntry, lines: Confirmation[]) {
  const both = [entry, newer];
  if (both.some(({ component, title }) => component || title)) return false;
  return partOf(entry) === partOf(newer) && both.some(one => !findLine(lines, one));
}

/**
 * Whether the same part was booked after the draft, as on another device while this one was out of order. What was bought doesn't
 * replace what was taken from the stock.
 */
const isBookedSince = (entry: StagedEntry, changed: Line[]) =>
  !entry.component && !entry.title && changed.some(line => !line.title && toPart(line) === partOf(entry));

const findLine = (lines: Confirmation[], { cloudId }: Pick<StagedEntry, 'cloudId'>) =>
  lines.find(({ ProductConfirmationId }) => ProductConfirmationId === cloudId);

const partOf = ({ mode, ...entry }: StagedEntry) =>
  toPart({ ...entry, isReturn: mode === RETURN || mode === REMOVE_RETURN });

/** What tells the lines of an order apart. */
const toPart = ({
  productId,
  storageLocation,
  organizationId,
  batchId,
  isReturn,
}: Pick<Line, 'productId' | 'storageLocation' | 'organizationId' | 'isReturn'> & { batchId?: string }) =>
  [withoutZeros(productId), storageLocation, organizationId, batchId, isReturn].join('~');
