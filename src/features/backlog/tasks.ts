/*
 * Sorts tasks by their counters and adds up their planned time in minutes, hours counting as 60.
 */
import { numberOf } from '~/core/helpers/numbers';
import { type RecordOf, UnitsOfWork } from '~/schema';

/**
 * Digits compare as numbers, so '9' comes before '10'. The given array keeps its order.
 */
export const byNumber = (tasks: RecordOf<'WorkOrderTask'>[]) =>
  tasks.toSorted((one, other) =>
    (one.TaskCounter ?? '').localeCompare(other.TaskCounter ?? '', undefined, { numeric: true }),
  );

/** How many minutes the tasks should take. */
export const sumTaskDurations = (tasks: RecordOf<'WorkOrderTask'>[]): number =>
  tasks.reduce(
    (sum, { Duration, DurationUnit }) =>
      sum + (numberOf(Duration) || 0) * (DurationUnit === UnitsOfWork.H ? 60 : 1),
    0,
  );
