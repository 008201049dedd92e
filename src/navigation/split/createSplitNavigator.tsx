import {
  createNavigatorFactory,
  type DefaultNavigatorOptions,
  type ParamListBase,
  type RouteProp,
  type StackNavigationState,
  StackRouter,
  useNavigationBuilder,
} from '@react-navigation/native';
import { type ReactNode, useEffect, useRef } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { shallowEqual } from 'react-redux';
import { theme } from '~/components/theme';
import { useCovered } from '~/device/focus/dialogFocus';
import { useScreenFocus } from '~/device/focus/screenFocus';
import { ScreenOverlays } from '~/headless/overlays/Portal';
import { useIsTablet } from '~/hooks/useIsTablet';
import { Freeze } from './Freeze';
import { FALLBACK, isModal, type Place, placePanes } from './placePanes';
import { SplitModalFrame, type SplitModalOptions } from './SplitModalFrame';

type Route = RouteProp<ParamListBase>;

export interface SplitHeaderProps {
  route: Route;
  options: SplitOptions;
  navigation: { canGoBack(): boolean; goBack(): void };
}

interface SplitOptions extends SplitModalOptions {
  title?: string;
  /** Rendered above all panes while the route is on top. */
  header?: (props: SplitHeaderProps) => ReactNode;
}

type SplitNavigatorProps = DefaultNavigatorOptions<
  ParamListBase,
  string | undefined,
  StackNavigationState<ParamListBase>,
  SplitOptions,
  Record<string, never>,
  unknown
> & {
  /** Fills the right half of a tablet while only the master is open. */
  fallback?: ReactNode;
};

/**
 * Creates a stack. On a tablet its first screen, the master, stays in the left half, and the screen on top fills the
 * right half. On a phone only the screen on top is visible. The parameters of the top route can change this; see
 * `placePanes`.
 */
export const createSplitNavigator = createNavigatorFactory(SplitNavigator);

function SplitNavigator({ fallback, ...props }: SplitNavigatorProps) {
  const isTablet = useIsTablet();
  const { state, descriptors, render } = useNavigationBuilder(StackRouter, props);
  const { routes } = state;
  const masterName = props.initialRouteName ?? state.routeNames[0];
  const master = routes.find(({ name }) => name === masterName);
  const places = placePanes(routes, { master, isTablet, hasFallback: Boolean(fallback) });
  const listTitle = descriptors[master?.key ?? '']?.options.title;
  const lastModal = routes.findLastIndex(({ key }) => places[key] === 'modal');
  const top = descriptors[routes.at(-1)?.key ?? ''];
  useKeyboardDismissal(top?.route);

  return render(
    <View style={styles.navigator}>
      {top?.options.header?.(top)}
      <View role="main" style={styles.panes}>
        <Pane place={places[FALLBACK]} isEmpty isCovered={lastModal >= 0} color="grey300">
          {fallback}
        </Pane>
        {routes.map((route, index) => {
          const { options, render } = descriptors[route.key] ?? {};
          const place = places[route.key];
          // A dialog has a name of its own. Beside a list with the same title, the texts of a screen tell more.
          const isNamed =
            !isModal(route) && (place !== 'right' || route === master || options?.title !== listTitle);
          return (
            <Pane
              key={route.key}
              title={isNamed ? options?.title : undefined}
              place={place}
              isBeside={place === 'right' && route !== master}
              isCovered={index < lastModal}
              color={route === master ? 'grey200' : 'grey100'}
            >
              {isModal(route) ? <SplitModalFrame {...options}>{render?.()}</SplitModalFrame> : render?.()}
            </Pane>
          );
        })}
      </View>
    </View>,
  );
}

interface PaneProps {
  /** Screen readers say this when the screen gets the focus. Without it they would read out all texts of the screen. */
  title?: string;
  place?: Place;
  /** Set for the panel that only fills the place of a screen, and never gets the focus. */
  isEmpty?: boolean;
  /** Set for a screen that was opened beside a list or another screen. */
  isBeside?: boolean;
  /** Set while a modal covers the pane. */
  isCovered?: boolean;
  color: 'grey100' | 'grey200' | 'grey300';
  children?: ReactNode;
}

/**
 * All screens are rendered at the same place of the tree, wherever they are shown, and dialogs keep their frame while the
 * next screen hides them. So they keep their input, also when a tablet is rotated.
 */
function Pane({
  title,
  place,
  isEmpty = false,
  isBeside = false,
  isCovered = false,
  color,
  children,
}: PaneProps) {
  const ref = useRef<View>(null);
  useCovered(ref, isCovered);
  useScreenFocus(ref, { isShown: Boolean(place) && !isEmpty, isBeside });
  const backgroundColor = place === 'modal' ? undefined : theme.colors[color];
  return (
    <View
      ref={ref}
      role={title ? 'group' : undefined}
      aria-label={title}
      dataSet={isBeside ? { beside: '' } : undefined}
      tabIndex={isEmpty ? undefined : -1}
      style={[styles.pane, place ? styles[place] : styles.hidden, { backgroundColor }]}
    >
      <ScreenOverlays isShown={Boolean(place) && !isCovered}>
        <Freeze isFrozen={!place}>{children}</Freeze>
      </ScreenOverlays>
    </View>
  );
}

/** Closes the on-screen keyboard when another screen is on top, or the same screen with other parameters. */
function useKeyboardDismissal(route?: Route) {
  const last = useRef(route);
  useEffect(() => {
    const { key, params } = last.current ?? {};
    last.current = route;
    if (key !== route?.key || !shallowEqual(params, route?.params)) Keyboard.dismiss();
  }, [route]);
}

const styles = StyleSheet.create({
  navigator: { flex: 1 },
  panes: { flex: 1 },
  pane: { position: 'absolute', top: 0, bottom: 0, overflow: 'hidden', outlineWidth: 0 },
  full: { left: 0, right: 0 },
  modal: { left: 0, right: 0 },
  left: { left: 0, width: '50%' },
  right: { right: 0, width: '50%', borderLeftWidth: 1, borderLeftColor: theme.colors.grey300 },
  hidden: { display: 'none' },
});
