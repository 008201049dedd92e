import { DevSettingsScreen } from './DevSettingsScreen';

/** The screen of this feature, by its route. */
export const devSettingsScreens = { DEV_SETTINGS: DevSettingsScreen };
