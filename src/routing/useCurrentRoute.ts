import { useNavigationState } from '@react-navigation/native';
import type { ERoute } from '~/schema';

/**
 * The focused route of the screen's navigator; given a name, whether it is that one. The component is drawn again only when
 * the answer changes.
 */
export function useCurrentRoute(): string;
export function useCurrentRoute(name: ERoute): boolean;
export function useCurrentRoute(name?: string) {
  return useNavigationState(({ routes, index }) => {
    const current = routes[index]?.name;
    return name ? current === name : current;
  });
}
