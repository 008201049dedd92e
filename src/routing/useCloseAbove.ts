import { useRoute } from '@react-navigation/native';
import { useCallback } from 'react';
import { useNavigation } from './useNavigation';

/** Closes what lies above the calling screen, such as a list that a tablet shows beside a form. */
export function useCloseAbove() {
  const { key } = useRoute();
  const { getState, pop } = useNavigation();
  return useCallback(() => {
    const { routes } = getState();
    const above = routes.length - 1 - routes.findIndex(route => route.key === key);
    if (above > 0) pop(above);
  }, [key, getState, pop]);
}
