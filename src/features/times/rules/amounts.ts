import type { RecordOf } from '~/schema';

type Time = RecordOf<'TimeConfirmation'>;

const minutesOf: Record<string, number> = { MIN: 1, H: 60 };

/** Whether the unit measures time. Kilometres and nights don't. */
export const isTimeUnit = (unit: string) => unit in minutesOf;

/**
 * Converts an amount between minutes and the unit of an entry. Use this wherever a duration is stored, edited or shown:
 *
 *     convertTime(90, 'MIN', 'H'); // 1.5
 *
 * Whole minutes can be converted back without a loss. Amounts that are no time or no number are not changed.
 */
export function convertTime<Amount>(amount: Amount, from: string, to: string): Amount | number {
  const [given = 0, wanted = 0] = [minutesOf[from], minutesOf[to]];
  const isNumber = amount !== '' && amount !== null && Number.isFinite(Number(amount));
  if (!given || !wanted || !isNumber) return amount;
  const converted = (Number(amount) * given) / wanted;
  return to === 'MIN' ? Math.round(converted) : Number(converted.toFixed(4));
}

/**
 * The minutes that lists and reports show for an entry. Undefined for kilometres, nights and the hours of a tool: their
 * `Duration` is shown unchanged.
 */
export function getMinutes({ Duration, Unit = 'MIN', ToolId }: Time): number | undefined {
  if (!isTimeUnit(Unit) || (ToolId && Unit !== 'MIN')) return undefined;
  return Number(convertTime(Duration, Unit, 'MIN')) || 0;
}
