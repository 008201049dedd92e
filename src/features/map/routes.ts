import { MapScreen } from './MapScreen';

/** The screens of this feature, by their routes. */
export const mapScreens = { MAP: MapScreen };
