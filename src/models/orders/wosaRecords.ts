import { Api, whereIn } from '~/core/api';
import { normalizeWosaData } from '~/core/helpers/assignments';
import type { fieldLists, KindName, RecordOf } from '~/schema';

type Columns<Kind extends KindName> = keyof (typeof fieldLists)[`${Kind}IndexedFieldsEnum`];

/** Kinds of records that can be found by their assignment, since their table has a column for it. */
type WosaKind = {
  [Kind in KindName]: 'WorkOrderSchedulingAssignmentId' extends Columns<Kind> ? Kind : never;
}[KindName];

/** Records by assignment and by their own keys. */
export type WosaRecords<Kind extends WosaKind> = Record<string, Record<string, RecordOf<Kind>>>;

/** The records of these assignments. Undefined without assignments, or if reading failed. */
export async function readWosaRecords<Kind extends WosaKind>(
  pool: Kind,
  assignmentIds: string[],
): Promise<WosaRecords<Kind> | undefined> {
  if (!assignmentIds.length) return undefined;
  const found = await Api.get(pool, whereIn('WorkOrderSchedulingAssignmentId', assignmentIds));
  return (
    found && (normalizeWosaData<object>({}, Object.fromEntries(found), assignmentIds) as WosaRecords<Kind>)
  );
}
