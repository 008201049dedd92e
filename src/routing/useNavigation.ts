import {
  CommonActions,
  type NavigationProp,
  NavigationRouteContext,
  StackActions,
  useNavigation as useScreenNavigation,
} from '@react-navigation/native';
import { type ContextType, use, useMemo } from 'react';
import { isSame } from '~/core/helpers/isSame';
import { enterBeside } from '~/device/focus/screenFocus';
import { ERoute } from '~/schema';
import { DefaultParams } from './DefaultParams';
import { navigationRef } from './navigationRef';
import type { ParamList } from './RouteParams';

type Navigation = NavigationProp<ParamList>;
type Route = ReturnType<Navigation['getState']>['routes'][number];
/** The parameters can be left out where none is required. */
type To<Name extends ERoute> = undefined extends ParamList[Name]
  ? [name: Name, params?: ParamList[Name]]
  : [name: Name, params: ParamList[Name]];
type Leaving = (event: {
  preventDefault: boolean;
  /** The user goes one step back, not somewhere else. */
  isStepBack?: boolean;
}) => void;

/** By the route's name: the guard to ask before the route is left, and what the user wanted when it was asked. */
const guards: Record<string, { preventDefault: boolean; callback: Leaving }> = {};
const heldActs: Record<string, () => void> = {};

export const isStepBack = ({ type }: { type: string }) => type === 'GO_BACK' || type === 'POP';

/** These show an order that was opened from a list, and stay open beneath what is opened from there. */
const isOrder = (name: string) => name === ERoute.ORDER || name === ERoute.TEAM_BACKLOG_DETAILS;

const currentRoute = (navigation: Navigation) => {
  const { routes, index } = navigation.getState();
  return routes[index]?.name ?? '';
};

const getOpenKey = () => (navigationRef.isReady() ? navigationRef.getCurrentRoute()?.key : undefined);

/** The form with unsaved input that is open in the navigator of the calling screen, or in one around it. */
function findGuarded(navigation: Navigation) {
  for (let around: Navigation | undefined = navigation; around; around = around.getParent()) {
    const route = currentRoute(around);
    if (guards[route]?.preventDefault) return { route, close: around.goBack };
  }
  return undefined;
}

export interface AppNavigation extends Omit<Navigation, 'navigate'> {
  /** Opens a route, or returns to it where it is open. One that is to show something else is opened anew. */
  navigate<Name extends ERoute>(...to: To<Name>): void;
  /** Opens a route in the modal frame, unless `isModal` among the parameters says otherwise. */
  showModal<Name extends ERoute>(...to: To<Name>): void;
  /**
   * Opens a route in place of all that lies above the stack's first route and the order. One that is on top already
   * stays, unless it is to show something else.
   */
  jumpOnStack<Name extends ERoute>(...to: To<Name>): void;
  /**
   * Opens a route from a list, in place of all that has been opened from there. A form with unsaved input first asks the
   * user. One that is open already stays, unless it is to show something else.
   */
  openBeside<Name extends ERoute>(...to: To<Name>): void;
  /**
   * Runs the function at once, and answers what it answers. If a form with unsaved input is open, the user is asked first,
   * and the form closes before the function runs.
   */
  whenFree<Answer>(act: () => Answer): Answer | undefined;
  /** Closes the screens on top: one, unless told otherwise. */
  pop(count?: number): void;
  /** Hears when the calling screen is about to be left, and can hold it. The answered function ends that. */
  onGoBack(callback: Leaving, preventDefault?: boolean): () => void;
  /** Leaves the route and does what the user wanted when the guard held them. */
  recall(): void;
}

/** The navigation of the calling screen. */
export function useNavigation(): AppNavigation {
  const navigation = useScreenNavigation<Navigation>();
  const defaults = use(DefaultParams);
  const { key, name } = use(NavigationRouteContext) ?? {};
  return useMemo(() => extend(navigation, defaults, key, name), [navigation, defaults, key, name]);
}

function extend(
  navigation: Navigation,
  defaults: ContextType<typeof DefaultParams>,
  key?: string,
  own?: string,
): AppNavigation {
  const isShowing = (route: Route | undefined, name: ERoute, params?: object) =>
    route?.name === name && isSame({ ...route.params }, { ...defaults[name], ...params });
  const isOnTop = (name: ERoute, params?: object) =>
    isShowing(navigation.getState().routes.at(-1), name, params);

  function navigate(name: ERoute, params?: object) {
    const { routes } = navigation.getState();
    const openKey = getOpenKey();
    const place = routes.findLastIndex(route => route.name === name);
    // The library would only replace the parameters, and the screen would keep what belongs to the old ones.
    if (place > 0 && params && !isShowing(routes[place], name, params)) openAbove(place - 1, name, params);
    else navigation.dispatch(CommonActions.navigate(name, params, { pop: true }));
    // Some screens show what is selected, and stay open for the next record.
    if (getOpenKey() === openKey) enterBeside();
  }

  /** Closes all above this place and opens the route there, in one step: a form that holds it holds both. */
  function openAbove(place: number, name: ERoute, params?: object) {
    const state = navigation.getState();
    const route = { name, params: { ...defaults[name], ...params } };
    const routes = [...state.routes.slice(0, place + 1), route];
    navigation.dispatch(CommonActions.reset({ ...state, routes, index: place + 1 } as typeof state));
  }

  function jump(name: ERoute, params?: object) {
    const state = navigation.getState();
    const routes = state.routes.filter(({ name }, index) => index === 0 || isOrder(name));
    navigation.dispatch(CommonActions.reset({ ...state, routes, index: routes.length - 1 }));
    navigate(name, params);
  }

  function whenFree<Answer>(act: () => Answer) {
    const guarded = findGuarded(navigation);
    if (!guarded) return act();
    const { route, close } = guarded;
    heldActs[route] = () => {
      close();
      act();
    };
    guards[route]?.callback({ preventDefault: true });
    return undefined;
  }

  return {
    ...navigation,
    navigate,
    whenFree,
    showModal: (...[name, params]) => navigate(name, { isModal: true, ...params }),

    pop: count => navigation.dispatch(StackActions.pop(count)),

    jumpOnStack(...[name, params]) {
      if (isOnTop(name, params)) enterBeside();
      else whenFree(() => jump(name, params));
    },

    openBeside(...[name, params]) {
      if (isOnTop(name, params)) return enterBeside();
      const { routes } = navigation.getState();
      const list = routes.findIndex(route => route.key === key);
      const isOpen = routes.some((route, place) => place > list && isShowing(route, name, params));
      if (list < 0 || isOpen) navigate(name, params);
      else openAbove(list, name, params);
    },

    onGoBack(callback, preventDefault = false) {
      // A form can be edited while one of its lists lies above it.
      const route = own ?? currentRoute(navigation);
      const guard = { preventDefault, callback };
      guards[route] = guard;
      const stopListening = navigation.addListener('beforeRemove', event => {
        if (preventDefault) {
          event.preventDefault();
          heldActs[route] = () => navigation.dispatch(event.data.action);
        }
        callback({ preventDefault, isStepBack: isStepBack(event.data.action) });
      });
      return () => {
        stopListening();
        if (guards[route] === guard) delete guards[route];
      };
    },

    recall() {
      const route = own ?? currentRoute(navigation);
      const held = heldActs[route];
      delete heldActs[route];
      if (held) held();
      else navigation.goBack();
    },
  };
}
