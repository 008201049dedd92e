import { numberOf } from '~/core/helpers/numbers';
import { getGlobalT, writeNumber } from '~/i18n';
import type { MeasuringDefinition } from './measuringDefinitions';

type PriorMeasurements = NonNullable<MeasuringDefinition['PriorMeasurements']>;

/** The earlier readings, newest first. */
export const sortPrioMeasurements = (prior: PriorMeasurements = []): PriorMeasurements =>
  prior.toSorted((one, other) => (other.Date ?? 0) - (one.Date ?? 0));

/** A counter only goes up, so its last reading is its limit. Undefined for everything else, and if that is no number. */
function getLastCount({ IsCounter, PriorMeasurements }: MeasuringDefinition): number | undefined {
  const [last] = sortPrioMeasurements(PriorMeasurements);
  const count = IsCounter && last ? numberOf(last.CapturedValue || 0) : Number.NaN;
  return Number.isNaN(count) ? undefined : count;
}

/** The least and the greatest reading at a point, if it has such limits. */
export function getLimits(point: MeasuringDefinition) {
  const count = getLastCount(point);
  if (count !== undefined) return [count];
  return [point.HasLowerLimit && point.LowerLimit, point.HasUpperLimit && point.UpperLimit];
}

/** What a point accepts, such as "5 ≤ x < 10". */
export function thresholdLabel(point: MeasuringDefinition): string {
  const count = getLastCount(point);
  if (count !== undefined) return `${writeNumber(count)} < x`;
  const { HasLowerLimit, HasUpperLimit, IsLowerLimitIncluded, IsUpperLimitIncluded } = point;
  const sign = (isIncluded?: boolean) => (isIncluded ? '≤' : '<');
  const lower = HasLowerLimit ? `${writeNumber(point.LowerLimit ?? 0)} ${sign(IsLowerLimitIncluded)} ` : '';
  const upper = HasUpperLimit ? ` ${sign(IsUpperLimitIncluded)} ${writeNumber(point.UpperLimit ?? 0)}` : '';
  return lower || upper ? `${lower}x${upper}` : '';
}

/**
 * Why a point doesn't accept this value. Undefined if it does. The value is meant to be stored all the same: a meter shows
 * what it shows, and the office decides.
 */
export function validateNumber(point: MeasuringDefinition, value: string): string | undefined {
  if (!value) return undefined;
  const t = getGlobalT('validation:number');
  const path = point.Description;
  const number = numberOf(value);
  if (Number.isNaN(number)) return t('integer', { path });
  const count = getLastCount(point);
  if (count !== undefined) return number > count ? undefined : t('moreThan', { path, more: count });

  const { HasLowerLimit, LowerLimit: min, IsLowerLimitIncluded } = point;
  const { HasUpperLimit, UpperLimit: max, IsUpperLimitIncluded } = point;
  if (HasLowerLimit && min !== undefined) {
    if (number < min && IsLowerLimitIncluded) return t('min', { path, min });
    if (number <= min && !IsLowerLimitIncluded) return t('moreThan', { path, more: min });
  }
  if (HasUpperLimit && max !== undefined) {
    if (number > max && IsUpperLimitIncluded) return t('max', { path, max });
    if (number >= max && !IsUpperLimitIncluded) return t('lessThan', { path, less: max });
  }
  return undefined;
}
