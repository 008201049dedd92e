import { useNavigationState } from '@react-navigation/native';

/** The focused route of the screen's navigator; given a name, whether it is that one. */
export function useCurrentRoute(): string;
export function useCurrentRoute(name: string): boolean;
export function useCurrentRoute(name?: string) {
  const current = useNavigationState(({ routes, index }) => routes[index]?.name);
  return name ? current === name : current;
}
