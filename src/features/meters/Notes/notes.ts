import { timeAfter } from '~/core/api';
import { inTurns } from '~/core/async';
import { createCachedSelector } from '~/core/cachedSelector';
import { distinct } from '~/core/helpers/lists';
import { orReport } from '~/core/report';
import { type RootState, store } from '~/core/store';
import { selectAsset } from '~/models/assets/assets';
import { selectChangedAsset } from '~/models/assets/pendingChanges';
import { selectOrder } from '~/models/orders/orders';
import { UtilsManager } from '~/platform';
import type { RecordOf } from '~/schema';

type Hint = NonNullable<NonNullable<RecordOf<'Asset'>['Metering']>['Hints']>[number];

/** A note about a device. It stays with its device. */
export interface DeviceNote extends Hint {
  assetId: string;
}

const getHints = (state: RootState, assetId: string): Hint[] =>
  selectChangedAsset(state, assetId).Metering?.Hints ?? [];

export const selectDevices = createCachedSelector(
  state => [selectOrder(state).AssetList],
  (list = []) => distinct(list.map(({ AssetId }) => AssetId)),
);

/** The notes about all devices in the order's list, as the technician has left them. */
export const selectDeviceNotes = createCachedSelector(
  state => [selectDevices(state), ...selectDevices(state).map(id => getHints(state, id))],
  (assetIds, ...hints): DeviceNote[] =>
    assetIds.flatMap((assetId, place) => (hints[place] ?? []).map(hint => ({ ...hint, assetId }))),
);

/** Changes the notes about one device. Answers whether there was anything to change. */
const changeNotes = (assetId: string, change: (held: Hint[]) => Hint[]): Promise<boolean> =>
  inTurn(async () => {
    // A download may have brought notes that the store doesn't have yet. They would be taken for removed ones.
    await Promise.all([
      store.dispatch.assets.getAssetById(assetId),
      store.dispatch.assetUpdate.getAssetUpdate(),
    ]);
    const held = getHints(store.getState(), assetId);
    const Hints = change(held);
    if (Hints === held) return false;
    await store.dispatch.assetUpdate.updateAsset({
      assetId,
      isAssetBrowser: false,
      UpdatedFields: [{ Key: 'Metering', Value: { Hints } }],
    });
    return true;
  });

/** Each change starts from the notes that the last one has stored. */
const inTurn = inTurns();

/**
 * A new note belongs to the first device of the list that the office has given to this user. All notes about a device are
 * stored as one value, so the note would replace those about another one.
 */
export async function addNote(note: Omit<Hint, 'HintId'>): Promise<void> {
  const devices = selectDevices(store.getState());
  await store.dispatch.assets.getAssets(devices);
  const assetId = await orReport(devices.find(id => selectAsset(store.getState(), id)));
  const HintId = await orReport(UtilsManager.generateUUID());
  await changeNotes(assetId, held => [{ ...note, HintId }, ...held]);
}

export const editNote = ({ assetId, ...note }: DeviceNote) =>
  changeNotes(assetId, held =>
    held.some(({ HintId }) => HintId === note.HintId)
      ? held.map(hint =>
          hint.HintId === note.HintId ? { ...note, TimeStamp: timeAfter(hint.TimeStamp) } : hint,
        )
      : held,
  );

export const removeNote = ({ assetId, HintId }: DeviceNote) =>
  changeNotes(assetId, held =>
    held.some(hint => hint.HintId === HintId) ? held.filter(hint => hint.HintId !== HintId) : held,
  );
