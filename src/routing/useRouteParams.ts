import { useRoute } from '@react-navigation/native';
import type { ERoute } from '~/schema';
import type { ParamsOf } from './RouteParams';

/** The parameters with which the calling screen was opened. The name of its route gives their types. */
export function useRouteParams<Name extends ERoute>(name: Name): Readonly<ParamsOf<Name>>;
export function useRouteParams(): object {
  return useRoute().params ?? {};
}
