import { logFailure } from '~/core/log';
import type { Gate } from './places';

/**
 * Leads through the gates one after the other, and then does what they stand before. `visit` shows a gate and answers
 * whether its work was done or the user left it; back leads to the gate before, which is still open then.
 *
 * The last gate stays open until `finish` has worked, too, and can answer again. Answers false when the user has left the
 * first one. A failure rejects only where there is no gate for another try.
 */
export async function passGates(
  gates: Gate[],
  visit: (gate: Gate, isReturn: boolean) => Promise<boolean>,
  finish: () => Promise<boolean>,
): Promise<boolean> {
  async function attempt() {
    try {
      return await finish();
    } catch (failure) {
      if (!gates.length) throw failure;
      logFailure('Cannot go on behind the last gate: ', failure);
      return false;
    }
  }

  let place = 0;
  let isReturn = false;
  while (place >= 0) {
    const gate = gates[place];
    const isDone: boolean = gate ? await visit(gate, isReturn) : await attempt();
    if (isDone && !gate) return true;
    isReturn = !isDone;
    place += isDone ? 1 : -1;
  }
  return false;
}
