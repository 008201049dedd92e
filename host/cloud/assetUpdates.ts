import { ExtensionFieldIdEnum, Pool, type RecordOf } from '~/schema';
import type { RecordStore } from './records';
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
type Metering = NonNullable<RecordOf<'Asset'>['Metering']>;

/** What the device has seen before the change: the shared record of changes, and the asset. */
interface Known {
  update?: AssetUpdate;
  asset?: RecordOf<'Asset'> | null;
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
  const isNew = (field: UpdatedField) => !applied.some(other => isSame(other, field));
  const fields = sent.UpdatedFields?.filter(isNew) ?? [];
  const changes = Object.fromEntries(fields.map(({ Key = '', Value }) => [Key, Value]));

  if (ObjectType === 'Asset') {
    const asset = records.get(Pool.Asset, AssetId);
    const held = asset as Record<string, unknown> | undefined;
    if (changes.Metering)
      changes.Metering = addUnseenNotes(changes.Metering as Metering, asset?.Metering, known);
    const merged = Object.entries(changes)
      .filter(([key]) => editable.includes(key))
      .map(([key, value]) => [key, layOver(held?.[key], value)]);
    if (asset) records.put(Pool.Asset, { ...asset, ...Object.fromEntries(merged), ChangeControl: undefined });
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

/** A device sends all notes about a meter. Those that colleagues have added in the meantime stay. */
function addUnseenNotes(sent: Metering, held: Metering | undefined, { update, asset }: Known): Metering {
  const { Hints } = sent;
  if (!Hints) return sent;
  const before = update?.UpdatedFields?.find(({ Key }) => Key === 'Metering')?.Value as Metering | undefined;
  const seen = [Hints, asset?.Metering?.Hints, before?.Hints].flatMap(notes => notes ?? []);
  const unseen = held?.Hints?.filter(note => !seen.some(({ HintId }) => HintId === note.HintId));
  return { ...sent, Hints: [...Hints, ...(unseen ?? [])] };
}

/** Of a block, such as the manufacturer's details, a change has only some members. */
const layOver = (held: unknown, value: unknown) =>
  value && typeof value === 'object' && !Array.isArray(value) ? { ...(held as object), ...value } : value;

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
