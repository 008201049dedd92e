import { Api, type Change, changeOf, removalOf, save } from '~/core/api';
import { inTurns } from '~/core/async';
import { mapValues } from '~/core/helpers/lists';
import { logFailure } from '~/core/log';
import { store } from '~/core/store';
import { serializeExtensionFields } from '~/models/assets/extensionFieldValues';
import { selectCurrentWosa } from '~/models/orders/workOrderSchedulingAssignment';
import { EStagedProductMode, type RecordOf } from '~/schema';
import { findById } from '../rules/ids';
import {
  type Confirmation,
  changeStock,
  isComplete,
  isLineLocked,
  type StagedComponent,
  type StagedEntry,
} from '../rules/ledger';
import { findRow } from '../rules/rows';
import { isExchangeLocked } from '../rules/units';
import { selectPlanned, selectStaged } from './orderParts';
import { tellAbout } from './processedLines';

const { REMOVE, RETURN, REMOVE_RETURN } = EStagedProductMode;

/** A second save waits for the first, and then finds nothing left to store. */
const inTurn = inTurns();

/** Stores what is staged for the selected assignment, and answers the number of lines. What can't be stored stays staged. */
export const storeStaged = (): Promise<number> =>
  inTurn(async () => {
    // The back end may have processed some of the lines since they were read.
    await store.dispatch.productConfirmations.getProductConfirmations();
    const assignment = selectCurrentWosa(store.getState());
    const { WorkOrderSchedulingAssignmentId: assignmentId = '' } = assignment;
    const entries = selectStaged(store.getState()).filter(isComplete);
    const stored = new Set<StagedEntry>();
    for (const entry of entries) {
      try {
        await save(await toPartChanges(entry, assignment));
        stored.add(entry);
      } catch (failure) {
        logFailure(`Cannot store the spare part ${entry.productId}: `, failure);
      }
    }
    // The lines are read first, so that no quantity disappears from the screen in between.
    await store.dispatch.productConfirmations.getProductConfirmations();
    const left = (store.getState().products.staged[assignmentId] ?? []).filter(entry => !stored.has(entry));
    store.dispatch.products.setStaged({ assignmentId, entries: left });
    if (stored.size < entries.length) {
      const failed = entries.filter(entry => !stored.has(entry));
      tellAbout([['screens:Error.description', failed]], 'commons:error');
      throw new Error('Some spare parts are not stored.');
    }
    return stored.size;
  });

/** One part with the exchange of its unit and with its stock. */
async function toPartChanges(
  entry: StagedEntry,
  assignment: RecordOf<'WorkOrderSchedulingAssignment'>,
): Promise<Change[]> {
  const { component, mode, cloudId, newLineId } = entry;
  const id = mode === REMOVE_RETURN && newLineId ? newLineId : cloudId;
  const held = await Api.getOrThrow('ProductConfirmation', id);
  if (isLineLocked(held)) throw new Error('The back end has already processed this line.');
  const line =
    mode === REMOVE
      ? removalOf('ProductConfirmation', id)
      : changeOf('ProductConfirmation', id, toEnteredFields(entry), toNewLine(id, entry, assignment));
  return [
    line,
    ...(component ? [await toExchangeChange(component, entry, assignment)] : []),
    ...(await toStockChanges(entry, held, line.apply(held) as Confirmation | undefined)),
  ];
}

/** Only what the user has entered. The stored line keeps its other fields, and its assignment. */
const toEnteredFields = ({ quantity, batchId, component, extensions }: StagedEntry): Confirmation => ({
  Quantity: String(quantity),
  ...(batchId !== undefined && { BatchId: batchId }),
  ...(component && { SerialId: component.serialId }),
  Status: 'PENDING',
  // Otherwise an emptied field would keep its old value.
  ...mapValues(extensions ?? {}, () => null),
  ...serializeExtensionFields(extensions),
});

function toNewLine(
  id: string,
  { productId, storageLocation, ...entry }: StagedEntry,
  { OrderId = '', WorkOrderSchedulingAssignmentId }: RecordOf<'WorkOrderSchedulingAssignment'>,
): Confirmation {
  const planned = selectPlanned(store.getState()).filter(
    ({ StorageLocation = '' }) => StorageLocation === storageLocation,
  );
  const { TaskId = '', ReservationNumber = '' } =
    findById(planned, productId, ({ ProductId }) => ProductId) ?? {};
  return {
    ProductConfirmationId: id,
    ProductId: productId,
    StorageLocation: storageLocation,
    BatchId: '',
    SerialId: '',
    Type: entry.mode === RETURN ? 'RETURN' : '',
    ObjectId: OrderId,
    ObjectType: 'WorkOrder',
    OrderId,
    OrganizationId: entry.organizationId ?? '',
    WorkOrderSchedulingAssignmentId,
    TaskId,
    // What was bought is not taken from the reserved stock.
    ReservationNumber: entry.title ? '' : ReservationNumber,
    Unit: entry.unit ?? '',
    Title: entry.title ?? '',
    Price: entry.price ?? '',
    Currency: entry.currency ?? '',
  };
}

async function toExchangeChange(
  { componentId, serialId, replacement }: StagedComponent,
  { cloudId, mode, productId, storageLocation }: StagedEntry,
  { OrderId = '', WorkOrderSchedulingAssignmentId }: RecordOf<'WorkOrderSchedulingAssignment'>,
): Promise<Change> {
  const held = await Api.getOrThrow('ComponentExchange', componentId);
  if (isExchangeLocked(held)) throw new Error('The back end has already processed this exchange.');
  if (mode === REMOVE) return removalOf('ComponentExchange', componentId);
  return changeOf(
    'ComponentExchange',
    componentId,
    {
      NewProductId: productId,
      NewSerialId: serialId,
      PreviousAssetId: replacement?.AssetId ?? '',
      PreviousProductId: replacement?.ProductId ?? '',
      PreviousSerialId: replacement?.SerialNumber ?? '',
      ProductConfirmationId: cloudId,
    },
    {
      ComponentExchangeId: componentId,
      ObjectId: OrderId,
      ObjectType: 'WorkOrder',
      StorageLocation: storageLocation,
      WorkOrderSchedulingAssignmentId,
    },
  );
}

/** Corrects the stock on the device until the next download. The cloud never gets it. */
async function toStockChanges(
  entry: StagedEntry,
  before?: Confirmation,
  after?: Confirmation,
): Promise<Change[]> {
  const organizationId = before?.OrganizationId || entry.organizationId;
  const row = findRow(store.getState().products.data, { ...entry, organizationId });
  const id = row?.ProductStock.ProductStockId;
  const held = id && (await Api.getOrThrow('ProductStock', id));
  return held ? [changeOf('ProductStock', id, stock => changeStock(stock, before, after), held)] : [];
}
