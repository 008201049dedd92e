import { Api, editRecord } from '~/core/api';
import { inTurns, latestOnly } from '~/core/async';
import { orReport } from '~/core/report';
import { createModel, type RootState } from '~/core/store';
import { UtilsManager } from '~/platform';
import type { RecordOf } from '~/schema';

type Update = RecordOf<'WorkOrderUpdate'>;
type Updates = Record<string, Update>;
type UpdatedFields = NonNullable<Update['UpdatedFields']>;

const initialState: Updates = {};

/**
 * The technician's changes to an order that are stored in a record of their own, such as which assets of its list are
 * confirmed. The store has those of the selected assignment.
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
      { key, value, identifier }: { key: string; value: unknown; identifier?: string },
      { orders, workOrderSchedulingAssignment },
    ): Promise<void> {
      const ObjectId = await orReport(orders.selectedId);
      const assignmentId = workOrderSchedulingAssignment.selectedId;
      await inTurn(async () => {
        const updates = await orReport(readUpdates(assignmentId));
        const held = [...updates.values()].find(update => update.ObjectId === ObjectId);
        const WorkOrderUpdateId = held?.WorkOrderUpdateId ?? (await UtilsManager.generateUUID());
        const started: Update = {
          WorkOrderUpdateId,
          WorkOrderSchedulingAssignmentId: assignmentId,
          ObjectId,
          ObjectType: 'WorkOrder',
        };
        const merge = ({ UpdatedFields }: Update) => ({
          UpdatedFields: mergeField(UpdatedFields, key, value, identifier),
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
function mergeField(fields: UpdatedFields = [], key: string, value: unknown, identifier = ''): UpdatedFields {
  const held = listOf(fields.find(({ Key }) => Key === key)?.Value);
  const merged = Array.isArray(value)
    ? value.reduce((list, element) => mergeElement(list, element, identifier), held)
    : value;
  return [...fields.filter(({ Key }) => Key !== key), { Key: key, Value: merged }];
}

function mergeElement(list: unknown[], element: unknown, identifier: string): unknown[] {
  const id = valueAt(element, identifier);
  const place = list.findIndex(held => identifier && valueAt(held, identifier) === id);
  return place < 0 ? [...list, element] : list.with(place, element);
}

const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);

const valueAt = (value: unknown, path: string): unknown =>
  path.split('.').reduce((inner, name) => (inner as Record<string, unknown> | undefined)?.[name], value);

/**
 * The record that holds changes to a field of the selected order. With an identifier the changes must include that
 * element of the field's list.
 */
export function selectWorkOrderUpdateByObjectId(
  { workOrderUpdate, orders, workOrderSchedulingAssignment }: RootState,
  key: string,
  identifierValue?: string,
  identifierPath = '',
): Update | undefined {
  const isMeant = ({ Key, Value }: UpdatedFields[number]) =>
    Key === key &&
    (!identifierPath || listOf(Value).some(element => valueAt(element, identifierPath) === identifierValue));
  return Object.values(workOrderUpdate).find(
    update =>
      update.ObjectId === orders.selectedId &&
      update.WorkOrderSchedulingAssignmentId === workOrderSchedulingAssignment.selectedId &&
      update.UpdatedFields?.some(isMeant),
  );
}
