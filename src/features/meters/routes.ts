/*
 * Connects the device screens and cards with the rest of the app. Importing the module is enough
 * to register the cards for the order details, each with a condition that is read from the state;
 * the screens are exported by route name for others to use.
 */
import { selectOrder } from '~/models/orders/orders';
import { isOn } from '~/models/settings/workOrderSettings';
import { EMobileWorkOrderUtilitiesManagementProcessTypes } from '~/schema';
import { detailsCards } from '../orders/rules/places';
import { DeviceInstallationCard, DeviceNotesCard, DeviceRemovalCard } from './cards';
import { DeviceInstallationScreen, DeviceRemovalScreen } from './Form/screens';
import { AdditionalDevicesScreen, DeviceListScreen } from './List/screens';
import { DeviceNotesScreen } from './Notes/DeviceNotesScreen';
import { selectSteps } from './rules/steps';

/**
 * Merges into the RouteParams interface of the routing module. It only adds types and leaves
 * nothing at runtime.
 */
declare module '~/routing/RouteParams' {
  interface RouteParams {
    /** The device that is installed. */
    DEVICE_INSTALLATION: { assetId: string };
    /** The device beside which the others are installed. */
    ADDITIONAL_DEVICES: { assetId: string };
  }
}

/** The screens of this feature, by their routes. */
export const meterScreens = {
  ADDITIONAL_DEVICES: AdditionalDevicesScreen,
  DEVICE_INSTALLATION: DeviceInstallationScreen,
  DEVICE_LIST: DeviceListScreen,
  DEVICE_NOTES: DeviceNotesScreen,
  DEVICE_REMOVAL: DeviceRemovalScreen,
};

const { INSTALLATION, REMOVAL } = EMobileWorkOrderUtilitiesManagementProcessTypes;

detailsCards.register({
  DeviceNotesCard: {
    // An absent list and an empty one both hide the card, even if the setting is on.
    isShown: state => isOn(state, 'UtilitiesManagement.IsVisible') && !!selectOrder(state).AssetList?.length,
    Card: DeviceNotesCard,
  },
  DeviceRemovalCard: { isShown: state => selectSteps(state).includes(REMOVAL), Card: DeviceRemovalCard },
  DeviceInstallationCard: {
    // Removal and installation are decided separately, so an order with only one of the steps
    // shows only that card.
    isShown: state => selectSteps(state).includes(INSTALLATION),
    Card: DeviceInstallationCard,
  },
});
