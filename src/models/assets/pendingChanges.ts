import { createCachedSelector, emptyRecord } from '~/core/cachedSelector';
import { getWosaGroupIds } from '~/core/helpers/assignments';
import { distinct, groupBy } from '~/core/helpers/lists';
import type { RootState } from '~/core/store';
import {
  collectValues,
  layOverValue,
  oldestFirst,
  type RecordOf,
  splitValues,
  toDescribedForm,
} from '~/schema';
import { selectAssetById } from './assets';

type Asset = RecordOf<'Asset'>;
type AssetUpdate = RecordOf<'AssetUpdate'>;
export type UpdatedFields = NonNullable<AssetUpdate['UpdatedFields']>;

/** What a change belongs to: the asset itself, or one of the groups of attributes that classify it. */
export interface ChangedObject {
  AssetId: string;
  ObjectId: string;
  ObjectType: 'Asset' | 'AssetAttributeGroup';
}

export const toAsset = (AssetId: string): ChangedObject => ({
  AssetId,
  ObjectId: AssetId,
  ObjectType: 'Asset',
});

export const toAttributeGroup = (AssetId: string, ObjectId: string): ChangedObject => ({
  AssetId,
  ObjectId,
  ObjectType: 'AssetAttributeGroup',
});

/**
 * A change gives way to the asset's own values once the office has applied it or it has expired. The record stays, and
 * tells that somebody has worked on the asset.
 */
export const isPending = ({ ChangeControl }: AssetUpdate) =>
  !ChangeControl?.IsProcessed && !ChangeControl?.IsExpired;

/**
 * The assignments whose changes the user sees and extends: the selected one, then those of colleagues who work on the
 * same order. Changes in the asset browser belong to none, which is an empty id.
 */
export const selectChangeOwners = createCachedSelector(
  ({ workOrderSchedulingAssignment: { byId, selectedId } }, isAssetBrowser: boolean) => [
    byId,
    isAssetBrowser ? '' : selectedId,
  ],
  (assignments, own) => (own ? distinct([own, ...getWosaGroupIds(assignments, own)]) : ['']),
);

/** Classifications in the asset browser also continue those of orders. */
const seesAll = ([first]: string[], type = '') => !first && type === 'AssetAttributeGroup';

const isOwned = (update: AssetUpdate, owners: string[]) =>
  seesAll(owners, update.ObjectType) || owners.includes(update.WorkOrderSchedulingAssignmentId ?? '');

const ofObject = (updates: AssetUpdate[], object: ChangedObject) =>
  updates.filter(
    update =>
      update.AssetId === object.AssetId &&
      update.ObjectId === object.ObjectId &&
      update.ObjectType === object.ObjectType &&
      isPending(update),
  );

/** The change that further edits extend. The user's own goes first. */
export function findPending(updates: AssetUpdate[], object: ChangedObject, owners: string[]) {
  const found = ofObject(updates, object).filter(update => isOwned(update, owners));
  return found.find(update => (update.WorkOrderSchedulingAssignmentId ?? '') === owners[0]) ?? found[0];
}

const selectByAsset = createCachedSelector(
  state => [state.assetUpdate],
  updates => groupBy(Object.values(updates), ({ AssetId }) => AssetId),
);

/**
 * All pending changes of an object as one, whichever order they belong to. So the form of one order doesn't undo what was
 * changed on another.
 */
const selectPending = createCachedSelector(
  (state, { AssetId, ObjectId, ObjectType }: ChangedObject) => [
    selectByAsset(state).get(AssetId),
    AssetId,
    ObjectId,
    ObjectType,
  ],
  (updates, AssetId, ObjectId, ObjectType) => joinPending(updates, { AssetId, ObjectId, ObjectType }),
);

export function joinPending(updates: AssetUpdate[] = [], object: ChangedObject): AssetUpdate {
  const found = ofObject(updates, object);
  if (!found.length) return emptyRecord;
  return { UpdatedFields: collectValues(oldestFirst(found.flatMap(datedFields))) };
}

/** The changed fields one by one, with their times. One without a time has that of its record. */
export const datedFields = ({ UpdatedFields, ChangeControl }: AssetUpdate) =>
  splitValues(UpdatedFields, ChangeControl?.TimeStamp);

/** The pending changes of an asset's fields. */
export const selectAssetUpdateById = (state: RootState, assetId = '') =>
  selectPending(state, toAsset(assetId));

/** The pending changes of a group of attributes. */
export const selectClassificationById = (state: RootState, groupId: string, assetId: string) =>
  selectPending(state, toAttributeGroup(assetId, groupId));

/** Whether somebody has classified the asset for this order. It also counts once the office has applied it. */
export const selectIsClassified = (state: RootState, assetId = '', isAssetBrowser = false): boolean =>
  (selectByAsset(state).get(assetId) ?? []).some(
    update =>
      update.ObjectType === 'AssetAttributeGroup' &&
      isOwned(update, selectChangeOwners(state, isAssetBrowser)),
  );

/** Lays a change over an asset. */
export function withChanges<Changed extends Asset>(asset: Changed, { UpdatedFields }: AssetUpdate): Changed {
  if (!UpdatedFields?.length) return asset;
  const held = asset as Record<string, unknown>;
  const changes = UpdatedFields.map(({ Key = '', Value }) => [Key, layOverValue(held[Key], Value)]);
  // The value of a change can be anything.
  return toDescribedForm('Asset', { ...asset, ...Object.fromEntries(changes) });
}

/** An asset with its texts, and with what the technician has changed about it. */
export const selectChangedAsset = createCachedSelector(
  (state, assetId: string = '') => [selectAssetById(state, assetId), selectAssetUpdateById(state, assetId)],
  withChanges,
);

/** The notes on the meters in an order's list, as the technician has left them. */
export const selectAssetHints = (state: RootState, list: RecordOf<'WorkOrder'>['AssetList'] = []) =>
  list.flatMap(({ AssetId }) => selectChangedAsset(state, AssetId).Metering?.Hints ?? []);
