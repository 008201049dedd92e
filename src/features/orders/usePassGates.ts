import { type RouteProp, useRoute } from '@react-navigation/native';
import type { Change } from '~/core/api';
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

  return async (gates: Gate[], finish: (more: Change[]) => Promise<boolean>): Promise<boolean> => {
    /** What completed gates want to have stored together with the new status. */
    const changes = new Map<Gate, Change[]>();
    /** The functions that end the current visits of the gates. */
    const answers = new Map<Gate, () => void>();
    /** Their promises tell completed gates whether the user has passed all that follow. */
    const outcomes = new Map<Gate, ReturnType<typeof createOutcome>>();
    const tell = (gate: Gate, isPassed: boolean) => {
      outcomes.get(gate)?.resolve(isPassed);
      outcomes.delete(gate);
    };

    const visit = async (gate: Gate, isReturn: boolean) => {
      tell(gate, false);
      const isDone = await waitFor<true>(gate.name, answer => {
        answers.set(gate, () => answer(true));
        const callback = (more: Change[] = []) => {
          changes.set(gate, more);
          const outcome = outcomes.get(gate) ?? createOutcome();
          outcomes.set(gate, outcome);
          answers.get(gate)?.();
          return outcome.promise;
        };
        if (!isReturn) open(gate.name, { ...gate.params, callback });
      });
      return isDone === true;
    };

    const isPassed = await passGates(gates, visit, () => finish([...changes.values()].flat()));
    for (const gate of gates) tell(gate, isPassed);
    if (isPassed && gates.length) navigation.navigate(name);
    return isPassed;
  };
}

function createOutcome() {
  let resolve = (_isPassed: boolean) => {};
  const promise = new Promise<boolean>(settle => {
    resolve = settle;
  });
  return { promise, resolve };
}
