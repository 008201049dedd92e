import { testIds } from '~/components/testIds';
import type { IconName } from '~/headless/Glyph';
import type { Translate } from '~/i18n';
import { BundleName, EPERMISSIONS_MOBILE, ERoute } from '~/schema';

/** An entry of the menu. It opens a destination or another app of the host. */
export interface Entry {
  title: Parameters<Translate<'components:Drawer'>>[0];
  icon: IconName;
  testID: string;
  route?: ERoute;
  /** The entry is only shown to users with read access. */
  permission?: EPERMISSIONS_MOBILE;
  /** The entry is only shown to users who may open this app. */
  bundle?: BundleName;
}

const ids = testIds.drawer;

export const entries = [
  { title: 'orders', icon: 'format-list-bulleted', testID: ids.orders, route: ERoute.HOME_STACK },
  { title: 'ticketList', icon: 'ticket', testID: ids.ticketList, route: ERoute.TICKET_LIST },
  {
    title: 'teamBacklog',
    icon: 'clipboard-list',
    testID: ids.teamBacklog,
    route: ERoute.TEAM_BACKLOG_STACK,
    permission: EPERMISSIONS_MOBILE.TEAM_BACKLOG,
  },
  {
    title: 'inventory',
    icon: 'truck',
    testID: ids.inventory,
    route: ERoute.INVENTORY,
    permission: EPERMISSIONS_MOBILE.INVENTORY,
  },
  {
    title: 'assetBrowser',
    icon: 'account-tree',
    testID: ids.assets,
    route: ERoute.ASSET_BROWSER_STACK,
    permission: EPERMISSIONS_MOBILE.ASSET_BROWSER,
  },
  {
    title: 'times',
    icon: 'clipboard-clock-outline',
    testID: ids.times,
    route: ERoute.TIMES,
    permission: EPERMISSIONS_MOBILE.TIMES,
  },
  {
    title: 'notificationMessages',
    icon: 'email',
    testID: ids.messages,
    route: ERoute.NOTIFICATION_MESSAGES_LIST,
    permission: EPERMISSIONS_MOBILE.MESSAGES,
  },
  { title: 'meterReading', icon: 'arrow-right', testID: ids.meterReading, bundle: BundleName.Veskel },
  {
    title: 'productManagement',
    icon: 'arrow-right',
    testID: ids.productManagement,
    bundle: BundleName.Orindo,
  },
] satisfies Entry[];

/** The routes that the menu opens. `AppNavigator` has a stack for each of them. */
export type MenuRoute = NonNullable<(typeof entries)[number]['route']>;
