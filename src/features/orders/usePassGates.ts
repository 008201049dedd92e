import { type RouteProp, useRoute } from '@react-navigation/native';
import type { ParamList } from '~/routing/RouteParams';
import { useNavigation } from '~/routing/useNavigation';
import { passGates } from './rules/passGates';
import type { Gate } from './rules/places';
import { useVisits } from './useVisits';

/** Leads from the calling screen through the gates, does what they stand before, and closes them. */
export function usePassGates() {
  const navigation = useNavigation();
  const { name } = useRoute<RouteProp<ParamList>>();
  const { open, waitFor } = useVisits();

  return async (gates: Gate[], finish: () => Promise<boolean>): Promise<boolean> => {
    /** Takes the answer of each gate, once for every visit. */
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
