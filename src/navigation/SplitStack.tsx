import { useIsTablet } from '~/hooks/useIsTablet';
import { useTranslation } from '~/i18n';
import type { ERoute } from '~/schema';
import { ComingScreen } from './ComingScreen';
import { EmptyState, type EmptyType } from './EmptyState';
import { NavigationHeader } from './header/NavigationHeader';
import { menuAndSync, type Route, type Routes } from './routes/route';
import { screens } from './screens';
import { createSplitNavigator, type SplitHeaderProps } from './split/createSplitNavigator';

const Split = createSplitNavigator();

export interface SplitStackProps {
  /** The first one is the master. */
  routes: Routes;
  empty: EmptyType;
}

/** A master with all the screens that open beside it. */
export function SplitStack({ routes, empty }: SplitStackProps) {
  const { t } = useTranslation('screens');
  const isTablet = useIsTablet();

  function draw([name, route]: [string, Route], index: number) {
    const { title, modalTitle, modalSubTitle, params, header, onTablet, ...options } = route;
    const special = isTablet ? onTablet : undefined;
    const buttons = special?.header ?? header ?? (index ? { showBack: true } : menuAndSync);
    return (
      <Split.Screen
        key={name}
        name={name}
        component={screens[name as ERoute] ?? ComingScreen}
        initialParams={{ ...params, ...special?.params }}
        options={{
          ...options,
          title: t(title),
          modalTitle: modalTitle && t(modalTitle),
          modalSubTitle: modalSubTitle && t(modalSubTitle),
          header: ({ route, options, navigation }: SplitHeaderProps) => (
            <NavigationHeader title={options.title ?? route.name} navigation={navigation} {...buttons} />
          ),
        }}
      />
    );
  }
  return (
    <Split.Navigator fallback={<EmptyState type={empty} />}>
      {Object.entries(routes).map(draw)}
    </Split.Navigator>
  );
}
