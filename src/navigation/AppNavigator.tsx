/*
 * Draws a drawer with one screen for each entry of a table, which names the routes, the
 * placeholder and, for the home destination, a left pane of its own. Each screen shows a split
 * stack. Where settings are needed, an error under a header with menu and sync can replace it,
 * depending on the store and on the focus.
 */
import { useIsFocused } from '@react-navigation/native';
import { useSelector } from 'react-redux';
import { store } from '~/core/store';
import { useTranslation } from '~/i18n';
import { AppErrorScreen } from './AppErrorScreen';
import { createDrawerNavigator } from './drawer/createDrawerNavigator';
import type { MenuRoute } from './drawer/entries';
import { EmptyType } from './EmptyState';
import { HomeTabs } from './HomeTabs';
import { NavigationHeader } from './header/NavigationHeader';
import { assetBrowserRoutes } from './routes/assetBrowser';
import { homeRoutes } from './routes/home';
import { inventoryRoutes } from './routes/inventory';
import { messageRoutes } from './routes/messages';
import { listRoutes, menuAndSync } from './routes/route';
import { teamBacklogRoutes } from './routes/teamBacklog';
import { ticketListRoutes } from './routes/ticketList';
import { timesRoutes } from './routes/times';
import { SplitStack, type SplitStackProps } from './SplitStack';

interface Destination extends SplitStackProps {
  /** Shows an error instead of its screens while settings are missing. */
  needsSettings?: boolean;
}

/**
 * The mapped type demands an entry for each route of the menu, so a new one there doesn't compile
 * until it is added here.
 */
const destinations: { [Name in MenuRoute]: Destination } = {
  HOME_STACK: { Master: HomeTabs, routes: homeRoutes, empty: EmptyType.ORDER, needsSettings: true },
  TICKET_LIST: { routes: ticketListRoutes, empty: EmptyType.ITEM },
  TEAM_BACKLOG_STACK: { routes: teamBacklogRoutes, empty: EmptyType.ORDER, needsSettings: true },
  INVENTORY: { routes: inventoryRoutes, empty: EmptyType.ACTION },
  ASSET_BROWSER_STACK: { routes: assetBrowserRoutes, empty: EmptyType.ITEM },
  TIMES: { routes: timesRoutes, empty: EmptyType.ITEM },
  NOTIFICATION_MESSAGES_LIST: { routes: messageRoutes, empty: EmptyType.MESSAGE, needsSettings: true },
};

/**
 * Created once, outside the components. A navigator made while drawing would be a new type each
 * time, and React would mount its screens anew.
 */
const Drawer = createDrawerNavigator();

/** The destinations of the menu, each with a stack of its own. */
export const AppNavigator = () => (
  <Drawer.Navigator>
    {Object.entries(destinations).map(([name, destination]) => (
      <Drawer.Screen key={name} name={name}>
        {() => <DestinationStack {...destination} />}
      </Drawer.Screen>
    ))}
  </Drawer.Navigator>
);

function DestinationStack({ needsSettings = false, ...stack }: Destination) {
  const { t } = useTranslation('screens');
  const hasError = useSelector(store.select.appError.selectHasError);
  // An order in work covers the lists. It would be deselected if they closed, so the error doesn't take their place.
  const isCovered = !useIsFocused();
  // The first route gives the error's header its title. Without one the stack is drawn, as is
  // INVENTORY during an error, because it doesn't need the settings.
  const [master] = listRoutes(stack.routes);
  if (!needsSettings || !hasError || isCovered || !master) return <SplitStack {...stack} />;
  return (
    <>
      <NavigationHeader title={t(master.title)} {...menuAndSync} />
      <AppErrorScreen />
    </>
  );
}
