import { Api, editRecord, isOwn, timeAfter } from '~/core/api';
import { inTurns, latestOnly } from '~/core/async';
import { createCachedSelector } from '~/core/cachedSelector';
import { orReport } from '~/core/report';
import { createModel, type RootState } from '~/core/store';
import { UtilsManager } from '~/platform';
import { joinRecords, type RecordOf } from '~/schema';

type Update = RecordOf<'WorkOrderUpdate'>;
type Updates = Record<string, Update>;
type UpdatedFields = NonNullable<Update['UpdatedFields']>;
type Element = Record<string, unknown> & { TimeStamp?: number };

const initialState: Updates = {};

/**
 * The technicians' changes to an order that are stored in records of their own, such as which assets of its list are
 * confirmed. Each technician has one, and the selectors read them as one. The store has those of the selected assignment.
 */
export const workOrderUpdate = createModel({
  state: initialState,

  reducers: {
    setWorkOrderUpdate: (_, updates: Updates) => updates,
  },

  effects: dispatch => ({
    async getWorkOrderUpdate(_: undefined, { workOrderSchedulingAssignment }): Promise<void> {
      const isLatest = startLoad();
      const found = await readUpdates(workOrderSchedulingAssignment.selectedId);
      if (found && isLatest()) dispatch.workOrderUpdate.setWorkOrderUpdate(Object.fromEntries(found));
    },

    /**
     * Stores the new value of a field. For a list pass only the changed elements: each replaces the one with the same
     * value at `identifier`.
     */
    async insertWorkOrderUpdate(
      { key, value, identifier = '' }: { key: string; value: unknown; identifier?: string },
      { orders, workOrderSchedulingAssignment },
    ): Promise<void> {
      const ObjectId = await orReport(orders.selectedId);
      const assignmentId = workOrderSchedulingAssignment.selectedId;
      await inTurn(async () => {
        const found = await orReport(readUpdates(assignmentId));
        const updates = [...found.values()].filter(update => update.ObjectId === ObjectId);
        const held = listOf(joinRecords('WorkOrderUpdate', updates), key);
        const dated = (element: Element): Element => {
          const TimeStamp = timeAfter(held.find(isSameAs(element, identifier))?.TimeStamp);
          return { ...element, TimeStamp };
        };
        const changed = Array.isArray(value) ? value.map(dated) : value;
        const WorkOrderUpdateId =
          updates.find(isOwn)?.WorkOrderUpdateId ?? (await UtilsManager.generateUUID());
        const started: Update = {
          WorkOrderUpdateId,
          WorkOrderSchedulingAssignmentId: assignmentId,
          ObjectId,
          ObjectType: 'WorkOrder',
        };
        const merge = ({ UpdatedFields }: Update) => ({
          UpdatedFields: mergeField(UpdatedFields, key, changed, identifier),
        });
        await orReport(editRecord('WorkOrderUpdate', WorkOrderUpdateId, merge, started));
      });
      await dispatch.workOrderUpdate.getWorkOrderUpdate();
    },
  }),
});

const startLoad = latestOnly();

/** Changes run one after the other, so that none of them is lost. */
const inTurn = inTurns();

const readUpdates = (assignmentId: string) =>
  Api.get('WorkOrderUpdate', {
    selection: 'WorkOrderSchedulingAssignmentId = ?',
    selectionArgs: [assignmentId],
  });

/** The field that was changed last comes last. */
function mergeField(fields: UpdatedFields = [], key: string, value: unknown, identifier: string) {
  const held = listOf({ UpdatedFields: fields }, key);
  const merge = (list: Element[], element: Element) => {
    const place = list.findIndex(isSameAs(element, identifier));
    return place < 0 ? list.concat(element) : list.with(place, element);
  };
  const Value = Array.isArray(value) ? value.reduce(merge, held) : value;
  return [...fields.filter(({ Key }) => Key !== key), { Key: key, Value }];
}

/** The changed elements of a field that is a list. */
function listOf({ UpdatedFields }: Update = {}, key: string): Element[] {
  const value = UpdatedFields?.find(({ Key }) => Key === key)?.Value;
  return Array.isArray(value) ? value : [];
}

const isSameAs = (element: Element, identifier: string) => (other: Element) =>
  Boolean(identifier) && valueAt(other, identifier) === valueAt(element, identifier);

const valueAt = (value: unknown, path: string): unknown =>
  path.split('.').reduce((inner, name) => (inner as Record<string, unknown> | undefined)?.[name], value);

const selectJoined = createCachedSelector(
  ({ workOrderUpdate, orders, workOrderSchedulingAssignment }) => [
    workOrderUpdate,
    orders.selectedId,
    workOrderSchedulingAssignment.selectedId,
  ],
  (updates, orderId, assignmentId) =>
    joinRecords(
      'WorkOrderUpdate',
      Object.values(updates).filter(
        update => update.ObjectId === orderId && update.WorkOrderSchedulingAssignmentId === assignmentId,
      ),
    ),
);

/**
 * What all technicians have changed about the selected order, if that includes this field. With an identifier it must
 * include that element of the field's list.
 */
export function selectWorkOrderUpdateByObjectId(
  state: RootState,
  key: string,
  identifierValue?: string,
  identifierPath = '',
): Update | undefined {
  const update = selectJoined(state);
  const isFound = identifierPath
    ? listOf(update, key).some(element => valueAt(element, identifierPath) === identifierValue)
    : update?.UpdatedFields?.some(({ Key }) => Key === key);
  return isFound ? update : undefined;
}
