import { logFailure } from '~/core/log';
import type { Gate } from './places';

/**
 * Shows gates one after the other, and then calls `finish`. `visit` shows a gate and answers whether it was completed
 * or the user has left it. Going back leads to the gate before, which is still open.
 *
 * The last gate stays open until `finish` has succeeded, so that the user can try again there. Answers false if the
 * user has left the first gate. If `finish` fails without any gates, this rejects.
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
