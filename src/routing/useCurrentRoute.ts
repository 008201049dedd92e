import { useNavigationState } from '@react-navigation/native';
import type { ERoute } from '~/schema';

/** The focused route of the screen's navigator; given a name, whether it is that one. */
export function useCurrentRoute(): string;
export function useCurrentRoute(name: ERoute): boolean;
export function useCurrentRoute(name?: string) {
  const current = useNavigationState(({ routes, index }) => routes[index]?.name);
  return name ? current === name : current;
}
