import { Api } from '~/core/api';
import { inTurns, latestOnly } from '~/core/async';
import { edited } from '~/core/helpers/records';
import { orReport } from '~/core/report';
import { createModel, type RootState } from '~/core/store';
import { UtilsManager } from '~/platform';
import type { RecordOf } from '~/schema';

type Update = RecordOf<'WorkOrderUpdate'>;
type Updates = Record<string, Update>;
type UpdatedFields = NonNullable<Update['UpdatedFields']>;

const initialState: Updates = {};

/**
 * What the technician changes in an order that the order itself doesn't take, such as which assets of its list are
 * confirmed; held for the assignment that is open.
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
     * Notes the new value of a field. Of a list only the changed elements are given; each takes the place of the one
     * with the same value at `identifier`.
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
        const UpdatedFields = mergeField(held?.UpdatedFields, key, value, identifier);
        const update = edited(held ?? started, { UpdatedFields }, WorkOrderUpdateId);
        await orReport(Api.patch('WorkOrderUpdate', update, WorkOrderUpdateId));
      });
      await dispatch.workOrderUpdate.getWorkOrderUpdate();
    },
  }),
});

const startLoad = latestOnly();

/** One follows the other, so that two confirmations in a row both end up in the record. */
const inTurn = inTurns();

const readUpdates = (assignmentId: string) =>
  Api.get('WorkOrderUpdate', {
    selection: 'WorkOrderSchedulingAssignmentId = ?',
    selectionArgs: [assignmentId],
  });

/** The field that was updated last stands last. */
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
 * What was noted about a field of the selected order in the selected assignment; with an identifier, only if it is
 * about that element of the field's list.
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
