/*
 * Puts two screens around the same DeviceList: one opens the installation form for the pressed
 * device, the other adds devices to that installation or takes them out. Both leave out devices
 * that are taken. The additional ones are kept in the store, where the installation form reads
 * them.
 */
import { useSelector } from 'react-redux';
import { type RootState, store } from '~/core/store';
import type { AssetRow } from '~/models/assets/assetRows';
import { useNavigation } from '~/routing/useNavigation';
import { useOpenParams, useRouteParams } from '~/routing/useRouteParams';
import { ERoute } from '~/schema';
import {
  selectAdditionalDevices,
  selectReplacedDevice,
  selectTakenDevices,
} from '../models/deviceReplacement';
import { DeviceList } from './DeviceList';

/** Here the technician chooses the device to install. */
export function DeviceListScreen() {
  const { openBeside } = useNavigation();
  const taken = useSelector(selectTakenDevices);
  const openId = useOpenParams(ERoute.DEVICE_INSTALLATION)?.assetId;

  function open({ Asset, AssetTexts }: AssetRow) {
    // Goes first, because the form gets only the id and looks the device up in the store.
    store.dispatch.assets.insertAsset({ Asset, AssetTexts });
    openBeside(ERoute.DEVICE_INSTALLATION, { assetId: Asset.AssetId ?? '', move: ERoute.DEVICE_LIST });
  }
  return <DeviceList taken={taken} openId={openId} onPress={open} />;
}

/** The devices that are installed together with another one. */
export function AdditionalDevicesScreen() {
  const { assetId } = useRouteParams(ERoute.ADDITIONAL_DEVICES);
  const taken = useSelector(selectTakenDevices);
  const chosen = useSelector(selectAdditionalDevices).map(({ Asset }) => Asset.AssetId ?? '');
  // Those that the assignment has already stored can be taken out again.
  const own = useSelector((state: RootState) => selectReplacedDevice(state, 'Installation'));
  const ownIds = own?.AdditionalDevices?.map(({ AssetId }) => AssetId) ?? [];
  const { addAdditionalDevice, removeAdditionalDevice } = store.dispatch.deviceReplacement;
  // With A, B and C taken, B stored as an additional device and D being installed, the list leaves
  // out A, C and D. B stays visible, as it could not be taken out otherwise.
  return (
    <DeviceList
      taken={[...taken.filter(id => !ownIds.includes(id)), assetId]}
      chosen={chosen}
      onPress={row => {
        const id = row.Asset.AssetId ?? '';
        if (chosen.includes(id)) removeAdditionalDevice(id);
        else addAdditionalDevice(row);
      }}
    />
  );
}
