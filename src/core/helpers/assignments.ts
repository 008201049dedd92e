import type { RecordOf } from '~/schema';
import { deepClone } from './lists';

type Assignment = RecordOf<'WorkOrderSchedulingAssignment'>;
type ById<T> = Record<string, T>;
type OfAssignment = { WorkOrderSchedulingAssignmentId?: string };

/** The ids of all assignments of a split order, or only this id if the assignment isn't split. */
export function getWosaGroupIds(assignments: ById<Assignment>, id: string): string[] {
  const { GroupId, IsSplit } = assignments[id] ?? {};
  if (!GroupId || !IsSplit) return id ? [id] : [];
  return Object.values(assignments)
    .filter(assignment => assignment.GroupId === GroupId)
    .flatMap(assignment => assignment.WorkOrderSchedulingAssignmentId ?? []);
}

/** Copies of the records that belong to the assignments. `data` holds them by assignment or by their own keys. */
export function getWosaData<T extends OfAssignment>(data: ById<ById<T>> | ById<T>, ids: string[]): T[] {
  const held = Object.keys(data).filter(id => ids.includes(id));
  const records = held.length
    ? held.flatMap(id => Object.values((data as ById<ById<T>>)[id] ?? {}))
    : Object.values(data as ById<T>).filter(record =>
        ids.includes(record.WorkOrderSchedulingAssignmentId ?? ''),
      );
  return deepClone(records);
}

/** Adds new records to those held for the listed assignments. */
export function normalizeWosaData<T extends OfAssignment>(
  data: ById<ById<T>>,
  records: ById<T>,
  ids: string[],
): ById<ById<T>> {
  const entries = ids.map(id => {
    const own = Object.entries(records).filter(([, record]) => record.WorkOrderSchedulingAssignmentId === id);
    return [id, { ...data[id], ...Object.fromEntries(own) }];
  });
  return { ...data, ...Object.fromEntries(entries) };
}
