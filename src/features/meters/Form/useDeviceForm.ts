import { useEffect, useMemo, useState } from 'react';
import { useSelector } from 'react-redux';
import { useSaving } from '~/components/form';
import { isSame } from '~/core/helpers/isSame';
import { type RootState, store } from '~/core/store';
import { revealInvalid } from '~/device/focus/fields';
import type { UploadFile } from '~/kit/media/uploadFiles';
import { selectChangedAsset } from '~/models/assets/pendingChanges';
import { selectAssetAttachments } from '~/models/attachments/attachments';
import { selectSettings } from '~/models/settings/workOrderSettings';
import { selectReadingNotes } from '~/models/types/readingNotes';
import { EMobileWorkOrderUtilitiesManagementFields } from '~/schema';
import { toUploadFile } from '../models/devicePictures';
import { type ReplacementStep, selectReplacedDevice } from '../models/deviceReplacement';
import {
  type DeviceErrors,
  type DeviceInput,
  findErrors,
  forEachOf,
  isWithinLimits,
  type Register,
  readStored,
  toMeterReadings,
} from '../rules/deviceForm';

const noRegisters: Register[] = [];

/**
 * The form for a device that is taken out or put in. What the user has changed lies over what is stored, so neither a
 * reload nor a sync can take it away.
 */
export function useDeviceForm(type: ReplacementStep, assetId: string, isMoreEdited = false) {
  const asset = useSelector((state: RootState) => selectChangedAsset(state, assetId));
  const stored = useSelector((state: RootState) => selectReplacedDevice(state, type));
  const pictures = useSelector((state: RootState) => selectAssetAttachments(state, assetId));
  const needsImage = useSelector((state: RootState) =>
    Boolean(
      selectSettings(state, 'UtilitiesManagement')?.Fields?.some(
        ({ Key, IsVisible }) => Key === EMobileWorkOrderUtilitiesManagementFields.IMAGE_CAPTURE && IsVisible,
      ),
    ),
  );
  const hasReasons = useSelector((state: RootState) => selectReadingNotes(state).length > 0);
  const [changes, setChanges] = useState<Partial<DeviceInput>>({});
  const [removed, setRemoved] = useState<UploadFile[]>([]);
  const [errors, setErrors] = useState<DeviceErrors>();
  const [isSaving, setSaving] = useState(false);
  const [isSought, setSought] = useState(false);
  useEffect(() => {
    store.dispatch.assets.getAssetById(assetId).finally(() => setSought(true));
  }, [assetId]);
  // Without its registers a device could be stored without readings.
  const isFound = useSelector(({ assets }: RootState) => assetId in assets.byId);
  // The office may not have given the device to this user. Then its registers are those that were read before.
  const isUnknown = isSought && !isFound;

  const registers = (isUnknown ? stored?.MeterReadings : asset.Registers) ?? noRegisters;
  const shown = useMemo((): DeviceInput => {
    const held = stored?.AssetId === assetId ? stored : {};
    const readings = readStored(registers, held);
    const isImpossible = held.IsReadingPossible === false || (isUnknown && !held.AssetId);
    return {
      readings,
      // A stored reading outside the limits was confirmed.
      confirmed: forEachOf(registers, (register, name) => {
        const value = readings[name] ?? '';
        return isImpossible || isWithinLimits(value, register) ? '' : value;
      }),
      isImpossible,
      reason: held.ReadingNoteId ?? '',
      comment: held.Remark ?? '',
      location: asset.Location ?? '',
      locationAddition: asset.LocationAddition ?? '',
      images: pictures.map(toUploadFile),
    };
  }, [stored, assetId, registers, asset, pictures, isUnknown]);
  const input = { ...shown, ...changes };
  const saveAndLeave = useSaving(isMoreEdited || !isSame(input, shown));

  function change(changed: Partial<DeviceInput>) {
    const { images } = changed;
    if (images) setRemoved([...removed, ...input.images.filter(file => !images.includes(file))]);
    setChanges({ ...changes, ...changed });
    // Once messages are shown, they follow the input.
    if (errors) setErrors(findErrors({ ...input, ...changed }, registers, { needsImage, hasReasons }));
  }

  const write = (more: object) =>
    store.dispatch.deviceReplacement.createUpdateDeviceReplacement({
      type,
      data: {
        AssetId: assetId,
        ...(isFound && {
          ProductId: asset.ProductId,
          SerialNumber: asset.SerialNumber,
          StorageLocationId: asset.StorageLocationId,
        }),
        ActionDate: Date.now(),
        MeterReadings: toMeterReadings(registers, input.readings),
        IsReadingPossible: !input.isImpossible,
        ReadingNoteId: input.reason,
        Remark: input.comment,
        ...more,
      },
      details: [
        { Key: 'Location', Value: input.location, before: shown.location },
        { Key: 'LocationAddition', Value: input.locationAddition, before: shown.locationAddition },
      ].flatMap(({ before, ...field }) => (field.Value === before ? [] : field)),
      images: changes.images,
      removed,
    });

  /** Stores the device with further fields, and then leaves. If that fails, the form stays open. */
  async function save({ leave, more = {} }: { leave?: () => void; more?: object } = {}) {
    const found = findErrors(input, registers, { needsImage, hasReasons });
    setErrors(found);
    if (found) revealInvalid();
    if (found || isSaving) return;
    setSaving(true);
    const stored = write(more).then(() => {
      // The form can stay open behind another screen. What it has stored is no longer new then.
      setChanges({});
      setRemoved([]);
    });
    const step = type === 'Installation' ? 'installation' : 'removal';
    await saveAndLeave(stored, `notifications:deviceReplacement.${step}`, leave);
    setSaving(false);
  }
  return { asset, registers, input, change, errors, isSaving, isLoaded: isFound || isUnknown, save };
}

export type DeviceForm = ReturnType<typeof useDeviceForm>;
