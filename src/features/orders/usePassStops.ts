import { useRoute } from '@react-navigation/native';
import { useNavigation } from '~/components/navigation/useNavigation';
import { passStops } from './rules/passStops';
import type { Stop } from './rules/places';

/** Leads from the calling screen through the stops, and back to it once they are passed. */
export function usePassStops() {
  const navigation = useNavigation();
  const { name } = useRoute();

  const isOpen = (stop: Stop) => navigation.getState().routes.some(route => route.name === stop.name);

  /** However a stop is closed, by its own button, the header or the system: that counts as turning back. */
  const visit = (stop: Stop, isReturn: boolean) =>
    new Promise<boolean>(resolve => {
      const answer = (isDone: boolean) => {
        stopListening();
        resolve(isDone);
      };
      const stopListening = navigation.addListener('state', () => {
        if (!isOpen(stop)) answer(false);
      });
      if (isReturn && !isOpen(stop)) answer(false);
      else navigation.navigate(stop.name, { ...stop.params, callback: () => answer(true) });
    });

  return async (stops: Stop[]): Promise<boolean> => {
    const isPassed = await passStops(stops, visit);
    if (isPassed && stops.length) navigation.navigate(name);
    return isPassed;
  };
}
