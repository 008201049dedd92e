import type { Gate } from './places';

/**
 * Leads through the gates one after the other. `visit` shows one and answers whether its work was done or the user left
 * it; back leads to the gate before, which is still open then. Answers false when the user has left the first one.
 */
export async function passGates(
  gates: Gate[],
  visit: (gate: Gate, isReturn: boolean) => Promise<boolean>,
): Promise<boolean> {
  let isDone = true;
  for (let place = 0; gates[place]; place += isDone ? 1 : -1) {
    isDone = await visit(gates[place] as Gate, !isDone);
  }
  return isDone;
}
