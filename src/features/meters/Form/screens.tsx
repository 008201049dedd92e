/*
 * Holds the two screens of a device replacement, which share DeviceFields and useDeviceForm and
 * differ in the step they store. The removal takes its device from the order, the installation
 * from the route. The installation also has a list of additional devices, kept in the store while
 * its form is mounted, because another screen adds to it. Saving writes that list together with
 * the form.
 */
import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import { Button, Card } from '~/components';
import { isSame } from '~/core/helpers/isSame';
import { type RootState, store } from '~/core/store';
import { useTranslation } from '~/i18n';
import { selectOrder } from '~/models/orders/orders';
import { selectCurrentStatus } from '~/models/orders/status';
import { useCloseAbove } from '~/routing/useCloseAbove';
import { useNavigation } from '~/routing/useNavigation';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute, MobileStatuses } from '~/schema';
import { DeviceRow } from '../List/DeviceRow';
import { selectReplacedDevice } from '../models/deviceReplacement';
import { DeviceFields } from './DeviceFields';
import { useDeviceForm } from './useDeviceForm';

/**
 * A finished order locks both forms, whatever the route says.
 */
const useIsFinished = () => useSelector(selectCurrentStatus).status === MobileStatuses.FINISHED;

/** The device that the order names is taken out. */
export function DeviceRemovalScreen() {
  const { t } = useTranslation('screens:DeviceReplacement');
  const { isLocked = false } = useRouteParams(ERoute.DEVICE_REMOVAL);
  const isFinished = useIsFinished();
  const assetId = useSelector((state: RootState) => selectOrder(state).AssetId ?? '');
  const form = useDeviceForm('Removal', assetId);
  return (
    <DeviceFields
      form={form}
      isLocked={isLocked || isFinished}
      isRemoval
      submitLabel={t('removal.remove')}
      onSubmit={() => form.save()}
    />
  );
}

/** A device is put in, perhaps with others beside it. */
export function DeviceInstallationScreen() {
  const { assetId, isLocked = false } = useRouteParams(ERoute.DEVICE_INSTALLATION);
  // On a tablet the user can choose another device in the list beside the form.
  return <InstallationForm key={assetId} assetId={assetId} isReadOnly={isLocked} />;
}

/**
 * Mounted anew for each asset id, through the key given above. The unsaved changes in
 * useDeviceForm are component state, so without a new mount the input for one device would show up
 * under the next.
 */
function InstallationForm({ assetId, isReadOnly }: { assetId: string; isReadOnly: boolean }) {
  const { t } = useTranslation('screens:DeviceReplacement');
  const { jumpOnStack, navigate } = useNavigation();
  const isFinished = useIsFinished();
  const isLocked = isReadOnly || isFinished;
  const additional = useAdditionalDevices();
  // The form can't see the list in its own fields, so it has to be told when the list alone has
  // changed. Otherwise that would not count as unsaved input.
  const form = useDeviceForm('Installation', assetId, additional.isEdited);
  const closeAbove = useCloseAbove();

  function save() {
    // On a tablet the list of additional devices may be open beside the form.
    closeAbove();
    // `additional` belongs to this render, so closing the list first doesn't alter what is written
    // here.
    form.save({ leave: () => jumpOnStack(ERoute.ORDER_DETAILS), more: additional.toStore() });
  }
  return (
    <DeviceFields form={form} isLocked={isLocked} submitLabel={t('installation.install')} onSubmit={save}>
      <Card
        dir="column"
        title={t('additionalDevices')}
        disableChildrenPadding
        Right={
          !isLocked && (
            <Button
              type="text"
              label={t('commons:add')}
              onPress={() => navigate(ERoute.ADDITIONAL_DEVICES, { assetId })}
            />
          )
        }
      >
        {additional.rows.map(row => (
          <DeviceRow
            key={row.Asset.AssetId}
            row={row}
            action={isLocked ? undefined : 'remove'}
            disabled={isLocked}
            onPress={() => store.dispatch.deviceReplacement.removeAdditionalDevice(row.Asset.AssetId ?? '')}
          />
        ))}
      </Card>
    </DeviceFields>
  );
}

/** The additional devices in the form. They begin with the stored ones, and are forgotten at the end. */
function useAdditionalDevices() {
  // Undefined means not loaded yet. An empty list is something else: the form has no additional
  // devices, perhaps because the user took them all out.
  const loaded = useSelector(({ deviceReplacement }: RootState) => deviceReplacement.additionalDevices);
  const stored = useSelector((state: RootState) => selectReplacedDevice(state, 'Installation'));
  // Runs once for each mount and reads the store directly, so a later change of the stored
  // replacement doesn't overwrite what the user has picked. The cleanup resets the list to
  // undefined, which keeps it out of the form for another device.
  useEffect(() => {
    const { addAdditionalDevicesFromState, setAdditionalDevice } = store.dispatch.deviceReplacement;
    const { AdditionalDevices = [] } = selectReplacedDevice(store.getState(), 'Installation') ?? {};
    addAdditionalDevicesFromState(AdditionalDevices);
    return () => void setAdditionalDevice(undefined);
  }, []);

  // Sorted, so that only the choice counts and not its order: [B, A] and [A, B] compare as equal.
  // `map` makes a new array first, so the sort leaves the store's own list alone.
  const ids = (devices: { AssetId?: string }[] = []) => devices.map(({ AssetId }) => AssetId).sort();
  // While `loaded` is undefined, `toStore` gives undefined as well. `save` then falls back to an
  // empty object, and AdditionalDevices is left out of the data instead of being written as empty.
  return {
    rows: loaded ?? [],
    isEdited: !!loaded && !isSame(ids(loaded.map(({ Asset }) => Asset)), ids(stored?.AdditionalDevices)),
    /** Before they are loaded, the stored ones stay. */
    toStore: () =>
      loaded && {
        AdditionalDevices: loaded.map(({ Asset: { AssetId, ProductId, SerialNumber } }) => ({
          AssetId,
          ProductId,
          SerialNumber,
        })),
      },
  };
}
