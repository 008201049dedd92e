import { useRoute } from '@react-navigation/native';
import { useCallback } from 'react';
import { useNavigation } from './useNavigation';

/**
 * Closes what lies above the calling screen, such as a list that a tablet shows beside a form. Answers false if there is
 * unsaved input: then it stays open and asks the user.
 */
export function useCloseAbove(): () => boolean {
  const { key } = useRoute();
  const { getState, pop } = useNavigation();
  return useCallback(() => {
    const countAbove = () => {
      const { routes } = getState();
      return routes.length - 1 - routes.findIndex(route => route.key === key);
    };
    if (countAbove() > 0) pop(countAbove());
    return countAbove() === 0;
  }, [key, getState, pop]);
}
