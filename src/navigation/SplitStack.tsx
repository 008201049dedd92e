/*
 * Turns a table of routes into a split navigator: each listed route becomes a screen, drawn by its
 * component from `screens`, with translated titles and its own header. The default params are
 * worked out from the routes and the kind of device, then go two ways: to the screens as
 * `initialParams`, and to `DefaultParams` around the navigator. The order of the routes matters,
 * because only the first can be replaced by `Master` and gets the menu and sync buttons by
 * default.
 */
import { type ComponentType, useMemo } from 'react';
import { useIsTablet } from '~/hooks/useIsTablet';
import { useTranslation } from '~/i18n';
import { DefaultParams } from '~/routing/DefaultParams';
import { drawScreen } from './drawScreen';
import { EmptyState, type EmptyType } from './EmptyState';
import { NavigationHeader } from './header/NavigationHeader';
import { listRoutes, menuAndSync, type Routes } from './routes/route';
import { screens } from './screens';
import { createSplitNavigator, type SplitHeaderProps } from './split/createSplitNavigator';

/**
 * Created once, outside the component. A navigator created during a render would be a new
 * component type each time, and its screens would lose their state.
 */
const Split = createSplitNavigator();

type Listed = ReturnType<typeof listRoutes>[number];

export interface SplitStackProps {
  /** The routes of the stack. The first one is the master. */
  routes: Routes;
  empty: EmptyType;
  /** The master's component, where the route's own screen is only a part of that. */
  Master?: ComponentType;
}

/** A stack with a master and the screens that open beside it. */
export function SplitStack({ routes, empty, Master }: SplitStackProps) {
  const { t } = useTranslation('screens');
  const isTablet = useIsTablet();
  const defaults = useMemo(() => {
    // The tablet's params are spread last, so they win: `{ a: 1, b: 2 }` with `{ b: 3 }` for
    // tablets gives `{ a: 1, b: 3 }` there, and stays as it is on a phone.
    const give = ({ name, params, onTablet }: Listed) =>
      [name, { ...params, ...(isTablet ? onTablet?.params : undefined) }] as const;
    return Object.fromEntries(listRoutes(routes).map(give));
  }, [routes, isTablet]);

  function draw(route: Listed, index: number) {
    const { name, title, modalTitle, modalSubTitle, params, header, onTablet, ...options } = route;
    // The first match wins: the tablet's buttons, the route's own, then a back button for every
    // route but the first.
    const buttons = (isTablet && onTablet?.header) || header || (index ? { showBack: true } : menuAndSync);
    return (
      <Split.Screen
        key={name}
        name={name}
        component={(!index && Master) || screens[name]}
        initialParams={defaults[name]}
        options={{
          ...options,
          title: t(title),
          modalTitle: modalTitle && t(modalTitle),
          modalSubTitle: modalSubTitle && t(modalSubTitle),
          // `route` and `options` are the navigator's here, not those of `draw`, so this title is
          // already translated.
          header: ({ route, options, navigation }: SplitHeaderProps) => (
            <NavigationHeader title={options.title ?? route.name} navigation={navigation} {...buttons} />
          ),
        }}
      />
    );
  }
  return (
    <DefaultParams value={defaults}>
      <Split.Navigator fallback={<EmptyState type={empty} />} screenLayout={drawScreen}>
        {listRoutes(routes).map(draw)}
      </Split.Navigator>
    </DefaultParams>
  );
}
