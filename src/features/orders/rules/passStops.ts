import type { Stop } from './places';

/**
 * Leads through the stops one after the other. `visit` shows one and answers whether its work was done or the user left
 * it; back leads to the stop before, which is still open then. Answers false when the user has left the first one.
 */
export async function passStops(
  stops: Stop[],
  visit: (stop: Stop, isReturn: boolean) => Promise<boolean>,
): Promise<boolean> {
  let isDone = true;
  for (let place = 0; stops[place]; place += isDone ? 1 : -1) {
    isDone = await visit(stops[place] as Stop, !isDone);
  }
  return isDone;
}
