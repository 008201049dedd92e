import { type RouteProp, useRoute } from '@react-navigation/native';
import type { ParamList } from '~/routing/RouteParams';
import { useNavigation } from '~/routing/useNavigation';
import { passGates } from './rules/passGates';
import type { Gate } from './rules/places';
import { useVisits } from './useVisits';

/** Answers a function that shows the gates one after the other, calls `finish` and closes the gates. */
export function usePassGates() {
  const navigation = useNavigation();
  const { name } = useRoute<RouteProp<ParamList>>();
  const { open, waitFor } = useVisits();

  return async (gates: Gate[], finish: () => Promise<boolean>): Promise<boolean> => {
    /** The functions that end the current visits of the gates. */
    const answers = new Map<Gate, () => void>();

    const visit = async (gate: Gate, isReturn: boolean) => {
      const isDone = await waitFor<true>(gate.name, answer => {
        answers.set(gate, () => answer(true));
        const callback = () => answers.get(gate)?.();
        if (!isReturn) open(gate.name, { ...gate.params, callback });
      });
      return isDone === true;
    };

    const isPassed = await passGates(gates, visit, finish);
    if (isPassed && gates.length) navigation.navigate(name);
    return isPassed;
  };
}
