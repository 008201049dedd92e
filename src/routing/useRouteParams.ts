import { useNavigationState, useRoute } from '@react-navigation/native';
import type { ERoute } from '~/schema';
import type { ParamsOf } from './RouteParams';

/** The parameters with which the calling screen was opened. The name of its route gives their types. */
export function useRouteParams<Name extends ERoute>(name: Name): Readonly<ParamsOf<Name>>;
export function useRouteParams(): object {
  return useRoute().params ?? {};
}

/** The parameters of this route while it is open in the same navigator, such as those of a form beside its list. */
export function useOpenParams<Name extends ERoute>(name: Name): Readonly<ParamsOf<Name>> | undefined;
export function useOpenParams(name: string): object | undefined {
  return useNavigationState(({ routes }) => routes.find(route => route.name === name)?.params);
}
