import { useRoute } from '@react-navigation/native';
import type { ERoute } from '~/schema';
import type { ParamsOf } from './RouteParams';

/** What the calling screen was opened with. The name says which route that is, and so what it can be. */
export function useRouteParams<Name extends ERoute>(name: Name): Readonly<ParamsOf<Name>>;
export function useRouteParams(): object {
  return useRoute().params ?? {};
}
