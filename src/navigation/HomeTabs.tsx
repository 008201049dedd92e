/*
 * Draws the home destination as a custom tab navigator: the library's router keeps the state,
 * while the code here draws the open tab and the bar below it. The mobile settings decide which
 * entries of a fixed table become screens. The router turns these into routes, and the bar finds
 * the title and icon of each route in the same table by its name. A press jumps to another route,
 * and the new state then swaps the scene.
 */
import {
  createNavigatorFactory,
  type DefaultNavigatorOptions,
  type ParamListBase,
  type TabActionHelpers,
  type TabNavigationState,
  TabRouter,
  type TabRouterOptions,
  useNavigationBuilder,
} from '@react-navigation/native';
import { useEffect } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Icon, Row, Text } from '~/components';
import { setTestID, testIds } from '~/components/testIds';
import { theme } from '~/components/theme';
import type { RootState } from '~/core/store';
import { useKeyboardHeight } from '~/device/keyboard';
import type { IconName } from '~/headless/Glyph';
import { useIsTablet } from '~/hooks/useIsTablet';
import { type Translate, useTranslation } from '~/i18n';
import { selectAreOrdersLoaded } from '~/models/orders/list/orderList';
import { setSelection } from '~/models/orders/selection';
import type { ParamsOf } from '~/routing/RouteParams';
import type { ERoute } from '~/schema';
import { drawScreen } from './drawScreen';
import { type ScreenName, screens } from './screens';

interface Tab<Name extends ERoute = ERoute> {
  /** The word "Pool" is the same in every language. */
  title: Parameters<Translate<'screens'>>[0] | 'Pool';
  icon: IconName;
  testID: string;
  /**
   * Become the screen's initial parameters. ORDERS and POOL_STACK differ in them by `isPoolOrder`.
   */
  params?: ParamsOf<Name>;
  /** The mobile setting that shows the tab. Without it the tab is always shown. */
  setting?: 'PoolWorkOrders' | 'Calendar' | 'Map';
}

/**
 * The order of the entries is the order of the buttons. Each key must also exist in `screens`,
 * which the cast below hides from the compiler.
 */
const tabs: { [Name in ERoute]?: Tab<Name> } = {
  ORDERS: {
    title: 'Orders.navHeader',
    icon: 'format-list-bulleted',
    testID: testIds.tabs.orders,
    params: { isPoolOrder: false },
  },
  POOL_STACK: {
    title: 'Pool',
    icon: 'pool',
    testID: testIds.tabs.pool,
    params: { isPoolOrder: true },
    setting: 'PoolWorkOrders',
  },
  CALENDAR: {
    title: 'Calendar.navHeader',
    icon: 'calendar',
    testID: testIds.tabs.calendar,
    setting: 'Calendar',
  },
  MAP: {
    title: 'Map.navHeader',
    icon: 'map-marker',
    testID: testIds.tabs.map,
    setting: 'Map',
  },
};

/** The order lists, the calendar and the map. */
export function HomeTabs() {
  const settings = useSelector(({ mobileSettings }: RootState) => mobileSettings);
  // Whoever leaves this destination also closes the order that is open beside the lists.
  useEffect(() => () => setSelection(), []);
  // If only the calendar is visible, ORDERS and CALENDAR remain. With empty settings ORDERS is
  // still left, and a navigator needs at least one screen.
  const shown = Object.entries(tabs).filter(([, { setting }]) => !setting || settings[setting]?.IsVisible);
  return (
    <Tabs.Navigator screenLayout={drawScreen}>
      {shown.map(([name, { params }]) => (
        <Tabs.Screen key={name} name={name} component={screens[name as ScreenName]} initialParams={params} />
      ))}
    </Tabs.Navigator>
  );
}

type State = TabNavigationState<ParamListBase>;
/**
 * An object without keys: the tabs have neither options nor events of their own.
 */
type None = Record<never, never>;

/** Only the chosen tab is mounted, so each tab is reset when the user leaves it. */
function TabNavigator(props: DefaultNavigatorOptions<ParamListBase, undefined, State, None, None, unknown>) {
  const { t } = useTranslation('screens');
  const isTablet = useIsTablet();
  // The bar gives way to the keyboard, which leaves more room for the scene.
  const isTyping = useKeyboardHeight() > 0;
  // After the first login nobody knows for a moment which tabs there are. The settings come before the orders, or are missing.
  const isKnown = useSelector(
    (state: RootState) => Boolean(state.mobileSettings.MobileSettingsId) || selectAreOrdersLoaded(state),
  );
  const { state, navigation, descriptors, render } = useNavigationBuilder<
    State,
    TabRouterOptions,
    TabActionHelpers<ParamListBase>,
    None,
    None
  >(TabRouter, props);
  const chosen = state.routes[state.index];

  // The factor for shrinking is ten to the power of the title's length. Between titles of 4 and 8
  // characters, the longer one's is 10,000 times as large, so it gives up nearly all the missing
  // width. The label for screen readers stays whole, also on phones, which show only the icon.
  const drawButton = ({ key, name }: State['routes'][number]) => {
    const tab = tabs[name as ERoute];
    if (!tab) return null;
    const title = tab.title === 'Pool' ? tab.title : t(tab.title);
    const color = key === chosen?.key ? 'main' : 'grey500';
    return (
      <Pressable
        key={key}
        role="tab"
        aria-selected={key === chosen?.key}
        {...setTestID(tab.testID)}
        aria-label={title}
        onPress={() => navigation.jumpTo(name)}
        // If not all titles fit, the longest is cut first.
        style={[styles.tab, { flexShrink: 10 ** title.length }]}
      >
        <Icon name={tab.icon} size={26} color={color} />
        {isTablet && (
          <Text type="body2" color={color} numberOfLines={1}>
            {title}
          </Text>
        )}
      </Pressable>
    );
  };
  // The key of the scene makes React discard the old tab when another is chosen. While the tabs
  // are unknown, the bar keeps its height and only lacks its buttons, so the scene doesn't jump
  // when they come.
  return render(
    <View style={styles.screen}>
      <View key={chosen?.key} style={styles.scene}>
        {chosen && descriptors[chosen.key]?.render()}
      </View>
      {!isTyping && (
        <Row role="tablist" align="stretch" style={[styles.bar, { height: theme.dimensions.FOOTER_HEIGHT }]}>
          {isKnown && state.routes.map(drawButton)}
        </Row>
      )}
    </View>,
  );
}

/**
 * May stand below `HomeTabs`, which reads it only when it is drawn, after the module has loaded.
 */
const Tabs = createNavigatorFactory(TabNavigator)();

const styles = StyleSheet.create({
  screen: { flex: 1 },
  scene: { flex: 1, backgroundColor: theme.colors.grey200 },
  bar: { borderTopWidth: 1, borderTopColor: theme.colors.grey300, backgroundColor: theme.colors.white },
  tab: {
    flexGrow: 1,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    paddingHorizontal: 4,
  },
});
