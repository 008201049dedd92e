import {
  CommonActions,
  type NavigationProp,
  NavigationRouteContext,
  StackActions,
  useNavigation as useScreenNavigation,
} from '@react-navigation/native';
import { type ContextType, use, useMemo } from 'react';
import { ERoute } from '~/schema';
import { DefaultParams } from './DefaultParams';
import { isSame } from './isSame';
import type { ParamList } from './RouteParams';

type Navigation = NavigationProp<ParamList>;
/** The parameters can be left out where none is required. */
type To<Name extends ERoute> = undefined extends ParamList[Name]
  ? [name: Name, params?: ParamList[Name]]
  : [name: Name, params: ParamList[Name]];
type Leaving = (event: {
  preventDefault: boolean;
  /** The user goes one step back, not somewhere else. */
  isStepBack?: boolean;
}) => void;

/** By the route's name: the guard to ask before the route is left, and the jump that waits for its answer. */
const guards: Record<string, { preventDefault: boolean; callback: Leaving }> = {};
const heldJumps: Record<string, () => void> = {};

export const isStepBack = ({ type }: { type: string }) => type === 'GO_BACK' || type === 'POP';

const currentRoute = (navigation: Navigation) => {
  const { routes, index } = navigation.getState();
  return routes[index]?.name ?? '';
};

export interface AppNavigation extends Omit<Navigation, 'navigate'> {
  /** Opens a route, or returns to it where it is open below. */
  navigate<Name extends ERoute>(...to: To<Name>): void;
  /** Opens a route in the modal frame, unless `isModal` among the parameters says otherwise. */
  showModal<Name extends ERoute>(...to: To<Name>): void;
  /**
   * Opens a route in place of all that lies above the stack's first route and the order. One that is on top already
   * stays, unless it is to show something else.
   */
  jumpOnStack<Name extends ERoute>(...to: To<Name>): void;
  /**
   * Opens a route from a list, in place of the form beside it. A form with unsaved input first asks the user. One that is
   * on top already stays, unless it is to show something else.
   */
  openBeside<Name extends ERoute>(...to: To<Name>): void;
  /** Runs the function at once, or as soon as the user has agreed to leave a form with unsaved input. */
  whenFree(act: () => void): void;
  /** Closes the screens on top: one, unless told otherwise. */
  pop(count?: number): void;
  /** Hears when the calling screen is about to be left, and can hold it. The answered function ends that. */
  onGoBack(callback: Leaving, preventDefault?: boolean): () => void;
  /** Whether a guard holds the current route, and would ask the user before it is left. */
  isGuarded(): boolean;
  /** Leaves the way the user wanted before a guard held the route: by the jump, else back. */
  recall(): void;
}

/** The navigation of the calling screen. */
export function useNavigation(): AppNavigation {
  const navigation = useScreenNavigation<Navigation>();
  const defaults = use(DefaultParams);
  const own = use(NavigationRouteContext)?.name;
  return useMemo(() => extend(navigation, defaults, own), [navigation, defaults, own]);
}

function extend(
  navigation: Navigation,
  defaults: ContextType<typeof DefaultParams>,
  own?: string,
): AppNavigation {
  const navigate = (name: ERoute, params?: object) =>
    navigation.dispatch(CommonActions.navigate(name, params, { pop: true }));

  const isOnTop = (name: ERoute, params?: object) => {
    const top = navigation.getState().routes.at(-1);
    return top?.name === name && isSame({ ...top.params }, { ...defaults[name], ...params });
  };

  function jump(name: ERoute, params?: object) {
    const state = navigation.getState();
    const order = state.routes.find(route => route.name === ERoute.ORDER);
    const routes = state.routes.filter((route, index) => index === 0 || route === order);
    navigation.dispatch(CommonActions.reset({ ...state, routes, index: routes.length - 1 }));
    navigate(name, params);
  }

  const isGuarded = () => guards[currentRoute(navigation)]?.preventDefault === true;

  function whenFree(act: () => void) {
    if (!isGuarded()) return act();
    const route = currentRoute(navigation);
    heldJumps[route] = act;
    guards[route]?.callback({ preventDefault: true });
  }

  return {
    ...navigation,
    navigate,
    isGuarded,
    whenFree,
    showModal: (...[name, params]) => navigate(name, { isModal: true, ...params }),

    pop: count => navigation.dispatch(StackActions.pop(count)),

    jumpOnStack(...[name, params]) {
      if (!isOnTop(name, params)) whenFree(() => jump(name, params));
    },

    openBeside(...[name, params]) {
      if (isOnTop(name, params)) return;
      const isEdited = isGuarded();
      whenFree(() => {
        // Closed first, since a form of the same kind would keep its input.
        if (isEdited) navigation.goBack();
        navigate(name, params);
      });
    },

    onGoBack(callback, preventDefault = false) {
      // A form can be edited while one of its lists lies above it.
      const route = own ?? currentRoute(navigation);
      const guard = { preventDefault, callback };
      guards[route] = guard;
      const stopListening = navigation.addListener('beforeRemove', event => {
        // The user has chosen another way out, so the jump is no longer wanted.
        delete heldJumps[route];
        if (preventDefault) event.preventDefault();
        callback({ preventDefault, isStepBack: isStepBack(event.data.action) });
      });
      return () => {
        stopListening();
        if (guards[route] === guard) delete guards[route];
      };
    },

    recall() {
      const route = own ?? currentRoute(navigation);
      const held = heldJumps[route];
      delete heldJumps[route];
      if (held) held();
      else navigation.goBack();
    },
  };
}
