import { Api, type Change, changeOf, orThrow, save, timeAfter, whereIn } from '~/core/api';
import { inTurns } from '~/core/async';
import { orReport, report } from '~/core/report';
import { createModel, store } from '~/core/store';
import { UtilsManager } from '~/platform';
import { collectValues, isSameField, type RecordOf, splitValues } from '~/schema';
import {
  type ChangedObject,
  datedFields,
  findPending,
  isPending,
  joinPending,
  selectChangeOwners,
  toAsset,
  toAttributeGroup,
  type UpdatedFields,
  withChanges,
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
      const owners = selectChangeOwners(state, isAssetBrowser);
      await write(() => [toAssetChange(toAsset(assetId), owners, UpdatedFields)]);
    },

    async createClassification(
      { assetId, isAssetBrowser, groups }: AssetChange & { groups: ClassificationUpdate[] },
      state,
    ): Promise<void> {
      const owners = selectChangeOwners(state, isAssetBrowser);
      await write(() =>
        groups.map(({ groupId, UpdatedFields }) =>
          toAssetChange(toAttributeGroup(assetId, groupId), owners, UpdatedFields),
        ),
      );
      report('info', 'notifications:asset.classification.changed');
    },
  }),
});

/** Stores changes of an asset as one save. If that fails, it tells the user and throws. */
const write = (toChanges: () => Promise<Change>[]) =>
  orReport(
    inTurn(async () => save(await Promise.all(toChanges()))),
    'screens:AssetDetails.error',
  );

/** Without this, two first changes of an asset in the asset browser could create a record each. */
const inTurn = inTurns();

/** Adds the values to the pending change of the object, or begins a new one. */
export async function toAssetChange(
  object: ChangedObject,
  owners: string[],
  fields: UpdatedFields,
): Promise<Change> {
  const { ObjectId, ObjectType } = object;
  const AssetId = await orThrow(object.AssetId);
  const found = await Api.getOrThrow('AssetUpdate', whereIn('AssetId', [AssetId]));
  const updates = [...found.values()];
  const asset = withChanges((await Api.getOrThrow('Asset', AssetId)) ?? {}, joinPending(updates, object));
  const [owner = ''] = owners;
  // Changes of the same field can be in records of several orders.
  const isSameObject = (update: AssetUpdate) =>
    update.ObjectId === ObjectId && update.ObjectType === ObjectType;
  const held = updates.filter(isSameObject).flatMap(datedFields);
  const changes = splitValues(fields).map(change => {
    const known = held.filter(other => isSameField(other, change));
    const last = Math.max(0, ...known.map(({ TimeStamp = 0 }) => TimeStamp));
    // What a colleague has entered without being seen isn't cleared.
    const isCleared = ObjectType === 'Asset' && isEmpty(change.Value);
    return { ...change, TimeStamp: isCleared ? last + 1 : timeAfter(last) };
  });
  const name = ObjectType === 'Asset' ? AssetId : `${AssetId}~${ObjectId}`;
  const id =
    findPending(updates, object, owners)?.AssetUpdateId ||
    `${owner || (await UtilsManager.generateUUID())}~${name}`;
  return changeOf(
    'AssetUpdate',
    id,
    held => ({ UpdatedFields: merge(held, changes, asset) }),
    { ...object, AssetUpdateId: id, WorkOrderSchedulingAssignmentId: owner },
    store.dispatch.assetUpdate.addAssetUpdate,
  );
}

/** What the office has already processed isn't sent again. */
function merge(held: AssetUpdate, changes: UpdatedFields, asset: RecordOf<'Asset'>): UpdatedFields {
  const changed = [...(isPending(held) ? datedFields(held) : []), ...changes];
  const hasManufacturer = changed.some(({ Key }) => Key === 'ManufacturerDetails');
  return collectValues([...(hasManufacturer ? toUnchanged(asset) : []), ...changed]);
}

/**
 * All that is known about the manufacturer. Some back ends replace the whole block, and would lose what isn't sent. For a month
 * or a year 0 means that it isn't known.
 */
const toUnchanged = ({ ManufacturerDetails = {} }: RecordOf<'Asset'>): UpdatedFields =>
  Object.entries(ManufacturerDetails)
    .filter(([, value]) => value)
    .map(([name, value]) => ({
      Key: 'ManufacturerDetails',
      Value: { [name]: typeof value === 'number' ? String(value) : value },
      TimeStamp: 0,
    }));

const isEmpty = (value: unknown): boolean =>
  typeof value === 'object' ? Object.values(value ?? {}).every(isEmpty) : (value ?? '') === '';
