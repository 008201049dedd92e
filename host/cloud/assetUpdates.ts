import {
  collectValues,
  ExtensionFieldIdEnum,
  isSameField,
  joinChange,
  layOverValue,
  type NewValue,
  Pool,
  type RecordOf,
  splitValues,
} from '~/schema';
import type { RecordStore, StoredRecord } from './records';
import { isSame } from './rules';

/** The fields of an asset that technicians can edit. */
const editable: string[] = [
  'AssetStatusId',
  'Description',
  'Location',
  'LocationAddition',
  'ManufacturerDetails',
  'Metering',
  ...Object.values(ExtensionFieldIdEnum),
];

type AssetUpdate = RecordOf<'AssetUpdate'>;

/** What the device has seen before the change: the shared record of changes, and the asset. */
interface Known {
  update?: AssetUpdate;
  asset?: StoredRecord | null;
}

/**
 * Has the back end apply a technician's change to the asset or to its classification. Colleagues share its record, so it
 * only applies what the device has sent, and not again what it already sent with the version before.
 */
export function applyAssetUpdate(records: RecordStore, id: string, sent: AssetUpdate, known: Known) {
  const update = records.get(Pool.AssetUpdate, id);
  if (!update || update.ChangeControl?.Deleted) return;
  const { AssetId = '', ObjectId, ObjectType } = update;
  const held = records.byKey(Pool.Asset).get(AssetId);
  const before = known.update?.ChangeControl?.IsProcessed ? [] : splitValues(known.update?.UpdatedFields);
  // What the user has sent since the last download was also on the screen.
  const seen = known.asset && layOver(known.asset, before);
  const ofObject = records
    .list(Pool.AssetUpdate)
    .filter(other => other.AssetId === AssetId && other.ObjectId === ObjectId)
    .flatMap(datedValues);
  const isUnchanged = (change: NewValue) =>
    ObjectType === 'Asset' && seen && held && isSame(valueIn(seen, change), valueIn(held, change));
  /** Somebody else can have changed the same field later without being seen, also on another order. */
  const isOvertaken = (change: NewValue) =>
    !isNote(change) &&
    !isUnchanged(change) &&
    ofObject.some(other => isSameField(other, change) && timeOf(other) > timeOf(change, sent));
  const changes = splitValues(sent.UpdatedFields)
    .filter(change => !before.some(other => isSame(other, change)))
    .filter(change => !isOvertaken(change));

  if (ObjectType === 'Asset') {
    const allowed = changes.filter(({ Key = '' }) => editable.includes(Key));
    // Notes are joined with what the user has seen of them. All else replaces the present value.
    const base = { ...held, Metering: seen?.Metering };
    const given = layOver(base, allowed);
    const joined = joinChange<StoredRecord>(Pool.Asset, { seen: base, given, held });
    if (held) records.put(Pool.Asset, { ...joined, ChangeControl: undefined });
  } else {
    const values = Object.fromEntries(changes.map(({ Key = '', Value }) => [Key, Value]));
    const isMeant = (data: RecordOf<'AssetModelData'>) =>
      data.AssetId === AssetId &&
      data.AssetAttributeGroups?.some(group => group.AssetAttributeGroupId === ObjectId);
    const data = records.list(Pool.AssetModelData).find(isMeant);
    const AssetAttributeGroups = data?.AssetAttributeGroups?.map(group =>
      group.AssetAttributeGroupId === ObjectId ? classify(group, values) : group,
    );
    if (data) records.put(Pool.AssetModelData, { ...data, AssetAttributeGroups, ChangeControl: undefined });
  }
  records.put(Pool.AssetUpdate, { ...update, ChangeControl: { ...update.ChangeControl, IsProcessed: true } });
}

/** The notes about a meter are one field of the change, and are joined one by one. */
const isNote = ({ Key }: NewValue) => Key === 'Metering';

const timeOf = ({ TimeStamp }: NewValue, record?: AssetUpdate) =>
  TimeStamp ?? record?.ChangeControl?.TimeStamp ?? 0;

const datedValues = ({ UpdatedFields, ChangeControl }: AssetUpdate) =>
  splitValues(UpdatedFields, ChangeControl?.TimeStamp);

/** What the asset has where the change belongs. */
const valueIn = (asset: StoredRecord, change: NewValue) =>
  splitValues([{ Key: change.Key, Value: asset[change.Key ?? ''] }]).find(value => isSameField(value, change))
    ?.Value;

const layOver = (asset: StoredRecord, changes: NewValue[]): StoredRecord => ({
  ...asset,
  ...Object.fromEntries(
    collectValues(changes).map(({ Key = '', Value }) => [Key, layOverValue(asset[Key], Value)]),
  ),
});

type Group = NonNullable<RecordOf<'AssetModelData'>['AssetAttributeGroups']>[number];

/** Replaces the values of the changed attributes. An attribute without values may not be in the group yet. */
function classify(group: Group, changes: Record<string, unknown>): Group {
  const others = (group.AssetAttributes ?? []).filter(
    ({ AssetAttributeId = '' }) => !Object.hasOwn(changes, AssetAttributeId),
  );
  const changed = Object.entries(changes).map(([AssetAttributeId, Values]) => ({
    AssetAttributeId,
    Values: Values as string[],
  }));
  return { ...group, AssetAttributes: [...others, ...changed] };
}
