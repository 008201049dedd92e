import { Api, whereIn } from '~/core/api';
import { inTurns } from '~/core/async';
import { editRecord, underOneId } from '~/core/helpers/records';
import { orReport, report } from '~/core/report';
import { createModel } from '~/core/store';
import type { RecordOf } from '~/schema';
import {
  type ChangedObject,
  findPending,
  isPending,
  layOver,
  selectChangeOwners,
  type UpdatedFields,
} from './pendingChanges';

type AssetUpdate = RecordOf<'AssetUpdate'>;
type AssetUpdates = Record<string, AssetUpdate>;

interface AssetChange {
  assetId: string;
  /** Set in the asset browser, where changes belong to no order. */
  isAssetBrowser: boolean;
}

/** New values for the attributes of a group. */
export interface ClassificationUpdate {
  groupId: string;
  UpdatedFields: UpdatedFields;
}

const initialState: AssetUpdates = {};

/**
 * The technicians' changes to assets. The app never changes an asset's own record: the office does that, and until then
 * the screens lay the changes over the asset. `pendingChanges.ts` answers them.
 */
export const assetUpdate = createModel({
  state: initialState,

  reducers: {
    setAssetUpdate: (_, updates: AssetUpdates) => updates,
    addAssetUpdate: (state, update: AssetUpdate) => ({ ...state, [update.AssetUpdateId ?? '']: update }),
  },

  effects: dispatch => ({
    async getAssetUpdate(): Promise<void> {
      const found = await Api.get('AssetUpdate');
      if (found) dispatch.assetUpdate.setAssetUpdate(Object.fromEntries(found));
    },

    async updateAsset(
      { assetId, isAssetBrowser, UpdatedFields }: AssetChange & { UpdatedFields: UpdatedFields },
      state,
    ): Promise<void> {
      const object = { AssetId: assetId, ObjectId: assetId, ObjectType: 'Asset' } as const;
      const owners = selectChangeOwners(state, isAssetBrowser);
      dispatch.assetUpdate.addAssetUpdate(await storeChange(object, owners, UpdatedFields));
    },

    async createClassification(
      { assetId, isAssetBrowser, groups }: AssetChange & { groups: ClassificationUpdate[] },
      state,
    ): Promise<void> {
      const owners = selectChangeOwners(state, isAssetBrowser);
      for (const { groupId, UpdatedFields } of groups) {
        const object = { AssetId: assetId, ObjectId: groupId, ObjectType: 'AssetAttributeGroup' } as const;
        dispatch.assetUpdate.addAssetUpdate(await storeChange(object, owners, UpdatedFields));
      }
      report('info', 'notifications:asset.classification.changed');
    },
  }),
});

/** Adds the values to the pending change of the object, or begins a new one. If that fails, it tells the user and throws. */
async function storeChange(object: ChangedObject, owners: string[], fields: UpdatedFields) {
  const text = 'screens:AssetDetails.error';
  const AssetId = await orReport(object.AssetId, text);
  return orReport(
    inTurn(async () => {
      const updates = await Api.getOrThrow('AssetUpdate', whereIn('AssetId', [AssetId]));
      const [owner = ''] = owners;
      const write = (id: string) =>
        editRecord('AssetUpdate', id, held => ({ UpdatedFields: merge(held, fields) }), {
          ...object,
          AssetUpdateId: id,
          WorkOrderSchedulingAssignmentId: owner,
        });
      const pending = findPending([...updates.values()], object, owners);
      if (pending?.AssetUpdateId) return write(pending.AssetUpdateId);
      const name = object.ObjectType === 'Asset' ? AssetId : `${AssetId}~${object.ObjectId}`;
      if (owner) return write(`${owner}~${name}`);
      return underOneId(`change of ${name}`, id => write(`${id}~${name}`));
    }),
    text,
  );
}

/** Without this, two first changes of an asset could create a record each. */
const inTurn = inTurns();

/** The values that were changed last come last. What the office has already processed isn't sent again. */
function merge(held: AssetUpdate, fields: UpdatedFields): UpdatedFields {
  const before = isPending(held) ? (held.UpdatedFields ?? []) : [];
  const heldValue = (key?: string) => before.find(({ Key }) => Key === key)?.Value;
  return [
    ...before.filter(({ Key }) => !fields.some(field => field.Key === Key)),
    ...fields.map(({ Key, Value }) => ({ Key, Value: layOver(heldValue(Key), Value) })),
  ];
}
