import { createCachedSelector } from '~/core/cachedSelector';
import { getWosaData } from '~/core/helpers/assignments';
import type { RootState } from '~/core/store';
import { selectProductForms } from '~/models/checklists/productForms';
import { selectOrder } from '~/models/orders/orders';
import { selectCurrentWosa, selectWosaGroupIds } from '~/models/orders/workOrderSchedulingAssignment';
import { isOn } from '~/models/settings/workOrderSettings';
import { EProductType } from '~/schema';
import { getComponents, isFromElsewhere } from '../rules/components';
import { findById } from '../rules/ids';
import { type Confirmation, getLines, type StagedEntry } from '../rules/ledger';
import {
  getRowKey,
  isOfKind,
  isSerialRow,
  mergePlanned,
  type OrderRow,
  type PlannedProduct,
  toOrderRows,
} from '../rules/rows';
import { type Exchange, type ExchangeComponent, getUnits, isTaken } from '../rules/units';

/*
 * The parts of the open order, as all screens show them: what is stored, with the changes that are staged.
 */

const none: StagedEntry[] = [];

/** What the user has entered for the selected assignment but not saved. */
export const selectStaged = ({ products, workOrderSchedulingAssignment }: RootState): StagedEntry[] =>
  products.staged[workOrderSchedulingAssignment.selectedId] ?? none;

export const selectIsStaged = (state: RootState): boolean => {
  const { selectedId } = state.workOrderSchedulingAssignment;
  return selectStaged(state).length > 0 || Boolean(state.products.stagedForms[selectedId]?.length);
};

/** The organisation whose stock the open order's planned parts are taken from. */
const selectOwner = (state: RootState) =>
  selectOrder(state).OrganizationId || selectCurrentWosa(state).OrganizationId;

/** The planned parts of the open order. Screens, counts and checks all go by these. */
export const selectPlanned = createCachedSelector(
  state => [selectOrder(state).PlannedProducts, selectOwner(state)],
  (planned, owner) => mergePlanned(planned, owner),
);

/** Whether products with serial numbers are listed unit by unit. */
export const selectHasComponents = (state: RootState) => isOn(state, 'Product.ComponentExchange.IsVisible');

export const getUnitsKey = (orderId: string | undefined, { ProductId, StorageLocation }: PlannedProduct) =>
  [orderId, ProductId, StorageLocation].join('~');

/** The stored exchanges of the selected assignment, and of the other parts if the order is split. */
export const selectExchanges = createCachedSelector(
  state => [state.componentExchange.data, ...selectWosaGroupIds(state)],
  (data, ...ids) => getWosaData<Exchange>(data, ids),
);

/** The stored lines of the selected assignment, and of the other parts if the order is split. */
export const selectConfirmations = createCachedSelector(
  state => [state.productConfirmations.data, ...selectWosaGroupIds(state)],
  (data, ...ids) => getWosaData<Confirmation>(data, ids),
);

/** The units with a serial number of their own that the open order has. */
export const selectUnits = createCachedSelector(
  state => [state.products.data, selectExchanges(state), selectConfirmations(state), selectStaged(state)],
  (rows, exchanges, lines, staged) => getUnits({ rows, exchanges, lines, staged }),
);

/** The same with the planned ones that nobody has taken yet. */
export const selectComponents = createCachedSelector(
  state => [
    state.products.data,
    selectPlanned(state),
    selectUnits(state),
    state.componentExchange.unitIds,
    state.orders.selectedId,
  ],
  (rows, planned, units, unitIds, orderId) =>
    getComponents({ rows, planned, units, idsOf: plan => unitIds[getUnitsKey(orderId, plan)] ?? [] }),
);

export const selectComponent = (state: RootState, id: string): ExchangeComponent | undefined =>
  selectComponents(state).find(({ componentId }) => componentId === id);

/** The lines of the open order with what is staged for them. Units that are listed one by one have lines, too. */
export const selectLines = createCachedSelector(
  state => [selectConfirmations(state), selectStaged(state), state.integrationSettings],
  (stored, staged, _settings) => getLines(stored, staged),
);

/** All rows of the open order, and others that the store still has. */
const selectOrderRows = createCachedSelector(
  state => [
    state.products.data,
    selectPlanned(state),
    selectLines(state),
    selectExchanges(state),
    selectHasComponents(state) ? selectUnits(state) : undefined,
  ],
  (rows, planned, lines, exchanges, units) => {
    const ofUnits = units && exchanges.map(({ ProductConfirmationId }) => ProductConfirmationId);
    const isOfUnit = (id: string) => ofUnits?.includes(id);
    return toOrderRows({
      rows,
      planned: units ? planned.filter(plan => !isFromElsewhere(rows, plan, units)) : planned,
      lines: lines.filter(({ cloudId, staged }) => !staged?.component && !isOfUnit(cloudId)),
    });
  },
);

/** The rows of these kinds, one kind after the other. */
export const selectProductsByTypes = createCachedSelector(
  (state, ...kinds: EProductType[]) => [selectOrderRows(state), selectHasComponents(state), ...kinds],
  (rows, hasComponents, ...kinds) =>
    kinds.flatMap(kind => rows.filter(row => isOfKind(row, kind, hasComponents))),
);

/** The row with this key, as it stands on the order now. */
export const selectRow = (state: RootState, key: string): OrderRow | undefined =>
  selectOrderRows(state).find(row => getRowKey(row) === key);

/**
 * The keys of the rows that the order plans or has lines of. Of a product that is listed unit by unit more can be added as soon
 * as all planned units are taken, wherever these came from.
 */
export const selectKeysOnOrder = createCachedSelector(
  state => [selectOrderRows(state), selectHasComponents(state) ? selectComponents(state) : undefined],
  (rows, components) => {
    const open = components?.filter(unit => unit.Planned && !isTaken(unit)).map(getRowKey);
    const isPlanned = (row: OrderRow) =>
      row.Planned && (!open || !isSerialRow(row) || open.includes(getRowKey(row)));
    return new Set(rows.filter(row => isPlanned(row) || row.lines.length).map(getRowKey));
  },
);

/** The number of spare parts on the card of the order. */
export const selectProductCount = (state: RootState) =>
  selectProductsByTypes(
    state,
    EProductType.PLANNED,
    EProductType.BATCH,
    EProductType.EXTERNAL_CATALOG,
    EProductType.UNPLANNED,
  ).length +
  selectProductForms(state).length +
  selectExchanges(state).length;

/** Whether the first planned line of a product says that it is available. */
export const selectAvailability = (state: RootState, productId?: string): string =>
  findById(selectOrder(state).PlannedProducts ?? [], productId, ({ ProductId }) => ProductId)
    ?.ProductAvailabilityStatus ?? '';
