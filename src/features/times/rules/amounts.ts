import type { RecordOf } from '~/schema';

type Time = RecordOf<'TimeConfirmation'>;

const minutesOf: Record<string, number> = { MIN: 1, H: 60 };

/** Whether amounts in the unit are time, and so can be measured: kilometres or a night are not. */
export const isTimeUnit = (unit: string) => unit in minutesOf;

/**
 * Converts an amount between minutes and the unit of an entry. Whoever stores, edits or shows a duration uses this one:
 *
 *     convertTime(90, 'MIN', 'H'); // 1.5
 *
 * Whole minutes come back as they were. What is no time, or no number, stays as it is.
 */
export function convertTime<Amount>(amount: Amount, from: string, to: string): Amount | number {
  const [given = 0, wanted = 0] = [minutesOf[from], minutesOf[to]];
  const isNumber = amount !== '' && amount !== null && Number.isFinite(Number(amount));
  if (!given || !wanted || !isNumber) return amount;
  const converted = (Number(amount) * given) / wanted;
  return to === 'MIN' ? Math.round(converted) : Number(converted.toFixed(4));
}

/**
 * How many minutes lists and reports show for an entry. Nothing where its `Duration` is shown as it stands: kilometres,
 * nights, the hours of a tool.
 */
export function getMinutes({ Duration, Unit = 'MIN', ToolId }: Time): number | undefined {
  if (!isTimeUnit(Unit) || (ToolId && Unit !== 'MIN')) return undefined;
  return Number(convertTime(Duration, Unit, 'MIN')) || 0;
}
