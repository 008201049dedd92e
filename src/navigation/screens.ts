/*
 * Merges the screens of the features into one object that leads from a route's name to its
 * component. If two features used the same name, the later spread would win without an error. The
 * import paths matter as text too: a test searches this source for the quoted path of each
 * feature's `routes` file, so a feature that is missing here makes it fail.
 */
import type { ComponentType } from 'react';
import { assetScreens } from '~/features/assets/routes';
import { backlogScreens } from '~/features/backlog/routes';
import { calendarScreens } from '~/features/calendar/routes';
import { cameraScreens } from '~/features/camera/routes';
import { checklistScreens } from '~/features/checklists/routes';
import { devSettingsScreens } from '~/features/devSettings/routes';
import { documentScreens } from '~/features/documents/routes';
import { FiltersModal } from '~/features/filters/FiltersModal';
import { historyScreens } from '~/features/histories/routes';
import { inventoryScreens } from '~/features/inventory/routes';
import { linkScreens } from '~/features/links/routes';
import { mapScreens } from '~/features/map/routes';
import { measurementScreens } from '~/features/measurements/routes';
import { messageScreens } from '~/features/messages/routes';
import { meterScreens } from '~/features/meters/routes';
import { noteScreens } from '~/features/notes/routes';
import { orderScreens } from '~/features/orders/routes';
import { partnerScreens } from '~/features/partners/routes';
import { pictureScreens } from '~/features/pictures/routes';
import { productScreens } from '~/features/products/routes';
import { reportScreens } from '~/features/report/routes';
import { smartFormScreens } from '~/features/smartForms/routes';
import { ticketScreens } from '~/features/tickets/routes';
import { timeScreens } from '~/features/times/routes';
import { toolScreens } from '~/features/tools/routes';
import type { ERoute } from '~/schema';

/** The screen of each route, in all stacks. The tables in `routes` define everything else. */
export const screens = {
  FILTERS: FiltersModal,
  ...assetScreens,
  ...backlogScreens,
  ...calendarScreens,
  ...cameraScreens,
  ...checklistScreens,
  ...devSettingsScreens,
  ...documentScreens,
  ...historyScreens,
  ...inventoryScreens,
  ...linkScreens,
  ...mapScreens,
  ...measurementScreens,
  ...messageScreens,
  ...meterScreens,
  ...noteScreens,
  ...orderScreens,
  ...partnerScreens,
  ...pictureScreens,
  ...productScreens,
  ...smartFormScreens,
  ...reportScreens,
  ...ticketScreens,
  ...timeScreens,
  ...toolScreens,
} satisfies { [Name in ERoute]?: ComponentType };

/**
 * Holds only the names that have a screen, because `satisfies` checks the object without widening
 * its type; with an annotation it would be every `ERoute`. `titles` is checked against this type,
 * so a new screen doesn't compile until it has a title there or is listed as untitled.
 */
export type ScreenName = keyof typeof screens;
