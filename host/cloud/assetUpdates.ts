import { ExtensionFieldIdEnum, joinChange, Pool, type RecordOf } from '~/schema';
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
type UpdatedField = NonNullable<AssetUpdate['UpdatedFields']>[number];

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
  const before = known.update?.UpdatedFields ?? [];
  const applied = known.update?.ChangeControl?.IsProcessed ? [] : before;
  const others = records
    .list(Pool.AssetUpdate)
    .filter(other => other.AssetUpdateId !== id && other.AssetId === AssetId && other.ObjectId === ObjectId);
  // The same field can have been changed on another order since.
  const isOvertaken = ({ Key, Value, TimeStamp }: UpdatedField) =>
    TimeStamp &&
    !isBlock(Value) &&
    others.some(({ UpdatedFields = [] }) =>
      UpdatedFields.some(other => other.Key === Key && (other.TimeStamp ?? 0) > TimeStamp),
    );
  const isNew = (field: UpdatedField) => !applied.some(other => isSame(other, field)) && !isOvertaken(field);
  const fields = sent.UpdatedFields?.filter(isNew) ?? [];
  const changes = Object.fromEntries(fields.map(({ Key = '', Value }) => [Key, Value]));

  if (ObjectType === 'Asset') {
    const held = records.byKey(Pool.Asset).get(AssetId);
    // What the user has sent since the last download was also on the screen.
    const seen = layOver(known.asset ?? {}, applied);
    const given = layOver(
      seen,
      fields.filter(({ Key = '' }) => editable.includes(Key)),
    );
    if (held)
      records.put(Pool.Asset, { ...joinChange(Pool.Asset, { seen, given, held }), ChangeControl: undefined });
  } else {
    const isMeant = (data: RecordOf<'AssetModelData'>) =>
      data.AssetId === AssetId &&
      data.AssetAttributeGroups?.some(group => group.AssetAttributeGroupId === ObjectId);
    const data = records.list(Pool.AssetModelData).find(isMeant);
    const AssetAttributeGroups = data?.AssetAttributeGroups?.map(group =>
      group.AssetAttributeGroupId === ObjectId ? classify(group, changes) : group,
    );
    if (data) records.put(Pool.AssetModelData, { ...data, AssetAttributeGroups, ChangeControl: undefined });
  }
  records.put(Pool.AssetUpdate, { ...update, ChangeControl: { ...update.ChangeControl, IsProcessed: true } });
}

/** Of a block, such as the manufacturer's details, a change has only some members. */
const layOver = (asset: StoredRecord, fields: UpdatedField[]): StoredRecord => ({
  ...asset,
  ...Object.fromEntries(
    fields.map(({ Key = '', Value }) => [
      Key,
      isBlock(Value) ? { ...(asset[Key] as object), ...Value } : Value,
    ]),
  ),
});

const isBlock = (value: unknown): value is object =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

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
