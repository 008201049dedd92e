import { type RouteProp, useRoute } from '@react-navigation/native';
import type { ParamList } from '~/routing/RouteParams';
import { useNavigation } from '~/routing/useNavigation';
import { passGates } from './rules/passGates';
import type { Gate } from './rules/places';

/** Leads from the calling screen through the gates, and back to it once they are passed. */
export function usePassGates() {
  const navigation = useNavigation();
  const { name } = useRoute<RouteProp<ParamList>>();
  const isOpen = (gate: Gate) => navigation.getState().routes.some(route => route.name === gate.name);

  return async (gates: Gate[]): Promise<boolean> => {
    /** Takes the answer of each gate, once for every visit. */
    const answers = new Map<Gate, (isDone: boolean) => void>();

    const visit = (gate: Gate, isReturn: boolean) =>
      new Promise<boolean>(resolve => {
        // However a gate is left, by its own button, the header or the system: it is no longer open then.
        const stopListening = navigation.addListener('state', () => isOpen(gate) || answer(false));
        function answer(isDone: boolean) {
          stopListening();
          resolve(isDone);
        }
        answers.set(gate, answer);
        const callback = () => answers.get(gate)?.(true);
        if (!isReturn) navigation.navigate(gate.name, { ...gate.params, callback });
        else if (!isOpen(gate)) answer(false);
      });

    const isPassed = await passGates(gates, visit);
    if (isPassed && gates.length) navigation.navigate(name);
    return isPassed;
  };
}
