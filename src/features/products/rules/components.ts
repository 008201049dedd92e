import { isSameProduct } from './ids';
import { toNumber } from './ledger';
import {
  allRows,
  findOwn,
  findRow,
  isSerialRow,
  type PlannedProduct,
  type ProductRows,
  placeOf,
  toPlannedRow,
} from './rows';
import { type ExchangeComponent, isTaken } from './units';

const isTakenOf =
  ({ ProductId }: PlannedProduct) =>
  (unit: ExchangeComponent) =>
    isTaken(unit) && isSameProduct(unit.Product.ProductId, ProductId);

/**
 * The row with the serial numbers for a planned product. Undefined if the product isn't listed unit by unit. If there are no
 * units at the planned storage location, they can be in stock elsewhere. Once the back end has booked the last unit, no stock
 * has serial numbers, but the taken units still tell.
 */
function findUnitRow(rows: ProductRows, plan: PlannedProduct, units: ExchangeComponent[]) {
  const planned = findRow(rows, placeOf(plan));
  if (planned && isSerialRow(planned)) return planned;
  const taken = units.find(isTakenOf(plan));
  if (planned?.ProductStock.ProductStockId && !taken) return undefined;
  const others = allRows(rows).filter(
    row => isSerialRow(row) && isSameProduct(row.Product.ProductId, plan.ProductId),
  );
  return findOwn(others, plan.OrganizationId) ?? (taken && (planned ?? toPlannedRow(plan)));
}

/** Whether a planned product is listed unit by unit although the planned place has no serial numbers. */
export function isFromElsewhere(rows: ProductRows, plan: PlannedProduct, units: ExchangeComponent[]) {
  const row = findUnitRow(rows, plan, units);
  const planned = findRow(rows, placeOf(plan));
  return Boolean(row) && !(planned && isSerialRow(planned));
}

/** How many units of a planned product are listed one by one. */
export const countUnits = (rows: ProductRows, planned: PlannedProduct, units: ExchangeComponent[]) =>
  findUnitRow(rows, planned, units) ? Math.ceil(toNumber(planned.Amount)) : 0;

interface Units {
  rows: ProductRows;
  planned: PlannedProduct[];
  units: ExchangeComponent[];
  /** The ids drawn for the units of a planned product. */
  idsOf: (planned: PlannedProduct) => string[];
}

/** The planned units, taken or still open, and then the others that the order has. */
export function getComponents({ rows, planned, units, idsOf }: Units): ExchangeComponent[] {
  const left = new Set(units);
  const plans = planned.flatMap(plan => {
    const row = findUnitRow(rows, plan, units);
    const amount = countUnits(rows, plan, units);
    return row ? { plan, row, amount, own: new Set<ExchangeComponent>() } : [];
  });

  function assign(isMeant: (unit: ExchangeComponent, plan: PlannedProduct) => boolean) {
    for (const { plan, amount, own } of plans)
      for (const unit of [...left].filter(isTakenOf(plan)))
        if (own.size < amount && isMeant(unit, plan)) {
          left.delete(unit);
          own.add(unit);
        }
  }
  assign(({ componentId }, plan) => idsOf(plan).includes(componentId));
  assign(({ ProductStock }, { StorageLocation }) => ProductStock.StorageLocation === StorageLocation);
  // A unit from elsewhere stands in for a planned one. Otherwise that would be offered again.
  assign(() => true);

  const plannedUnits = plans.flatMap(({ plan: Planned, row, amount, own }) => {
    const free = idsOf(Planned).filter(id => !units.some(({ componentId }) => componentId === id));
    return [
      ...units.filter(unit => own.has(unit)).map(unit => ({ ...unit, Planned })),
      ...free
        .slice(0, amount - own.size)
        .map(componentId => ({ ...row, componentId, serialId: '', Planned })),
    ];
  });
  return [...plannedUnits, ...left];
}
