import { MobileStatuses } from '~/schema';
import type { StatusChange, StatusChangeSteps } from './statusChange';

/** What keeps an order from being started: another one at work, or for a part of a split order the cloud. */
export type Obstacle = 'otherOrder' | 'offline' | 'taken';

interface StartSteps extends Pick<StatusChangeSteps, 'takeOrder' | 'pass' | 'changeStatus'> {
  /** Some orders can only be started with the consent of the cloud, which can take minutes. */
  findObstacle: () => Promise<Obstacle | undefined>;
  showObstacle: (obstacle: Obstacle) => void;
  /** Whether the user still waits for the order: who has left it has called the start off. */
  isWanted: () => boolean;
  startTime: (status: MobileStatuses) => Promise<unknown>;
  /** Opens the order at work. */
  open: () => void;
}

/** Begins or continues the work on an order. */
export async function startWork(
  steps: StartSteps,
  status: MobileStatuses,
  plan: () => StatusChange,
): Promise<void> {
  const obstacle = await steps.findObstacle();
  if (!steps.isWanted()) return;
  if (obstacle) return steps.showObstacle(obstacle);
  await steps.takeOrder(status);
  if (!steps.isWanted()) return;

  const { current, isLeader, permits } = plan();
  const isBegun = await steps.pass(permits, async () => {
    if (isLeader && status !== current) await steps.changeStatus(status);
    else await steps.startTime(isLeader ? status : MobileStatuses.IN_PROGRESS);
    return true;
  });
  if (isBegun && steps.isWanted()) steps.open();
}
