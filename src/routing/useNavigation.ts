import {
  CommonActions,
  type NavigationProp,
  type ParamListBase,
  useNavigation as useScreenNavigation,
} from '@react-navigation/native';
import { useMemo } from 'react';
import { ERoute } from '~/schema';

type Params = object;
type Navigation = Omit<NavigationProp<ParamListBase>, 'navigate'>;
type Leaving = (event: { preventDefault: boolean }) => void;

/** Who is asked before a route is left, and the jump that waits for the answer; both by the route's name. */
const guards: Record<string, { preventDefault: boolean; callback: Leaving }> = {};
const heldJumps: Record<string, () => void> = {};

const currentRoute = (navigation: Navigation) => {
  const { routes, index } = navigation.getState();
  return routes[index]?.name ?? '';
};

export interface AppNavigation extends Navigation {
  /** Opens a route, or returns to it where it is open below. */
  navigate(name: string, params?: Params): void;
  /** Opens a route in the modal frame, unless `isModal` among the parameters says otherwise. */
  showModal(name: string, params?: Params): void;
  /** Opens a route in place of all that lies above the stack's first route and the order. */
  jumpOnStack(name: string, params?: Params): void;
  /** Hears when the current route is about to be left, and can hold it. The answered function ends that. */
  onGoBack(callback: Leaving, preventDefault?: boolean): () => void;
  /** Leaves the way the user wanted before a guard held the route: by the jump, else back. */
  recall(): void;
}

/** The navigation of the calling screen. */
export function useNavigation(): AppNavigation {
  const navigation = useScreenNavigation<NavigationProp<ParamListBase>>();
  return useMemo(() => extend(navigation), [navigation]);
}

function extend(navigation: NavigationProp<ParamListBase>): AppNavigation {
  const navigate = (name: string, params?: Params) => navigation.navigate(name, params, { pop: true });

  function jump(name: string, params: Params) {
    const state = navigation.getState();
    const order = state.routes.find(route => route.name === ERoute.ORDER);
    const routes = state.routes.filter((route, index) => index === 0 || route === order);
    navigation.dispatch(CommonActions.reset({ ...state, routes, index: routes.length - 1 }));
    navigate(name, params);
  }

  return {
    ...navigation,
    navigate,
    showModal: (name, params) => navigate(name, { isModal: true, ...params }),

    jumpOnStack(name, params = {}) {
      if (navigation.getState().routes.at(-1)?.name === name) return;
      const route = currentRoute(navigation);
      const guard = guards[route];
      if (!guard?.preventDefault) return jump(name, params);
      heldJumps[route] = () => jump(name, params);
      guard.callback({ preventDefault: true });
    },

    onGoBack(callback, preventDefault = false) {
      const route = currentRoute(navigation);
      const guard = { preventDefault, callback };
      guards[route] = guard;
      const stopListening = navigation.addListener('beforeRemove', event => {
        // Who asks for another way out no longer wants the jump.
        delete heldJumps[route];
        if (preventDefault) event.preventDefault();
        callback({ preventDefault });
      });
      return () => {
        stopListening();
        if (guards[route] === guard) delete guards[route];
      };
    },

    recall() {
      const route = currentRoute(navigation);
      const held = heldJumps[route];
      delete heldJumps[route];
      if (held) held();
      else navigation.goBack();
    },
  };
}
