import { MobileStatuses } from '~/schema';
import type { StatusChange, StatusChangeSteps } from './statusChange';

/** What keeps an order from being started: another one at work, or for a part of a split order the cloud. */
export type Obstacle = 'otherOrder' | 'offline' | 'taken';

interface StartSteps extends Pick<StatusChangeSteps, 'pass' | 'changeStatus' | 'startTime'> {
  findObstacle: () => Promise<Obstacle | undefined>;
  showObstacle: (obstacle: Obstacle) => void;
  /** Opens the order at work. */
  open: () => void;
}

/** Begins or continues the work on an order. */
export async function startWork(steps: StartSteps, change: StatusChange): Promise<void> {
  const { status, current, isLeader, permits } = change;
  const obstacle = await steps.findObstacle();
  if (obstacle) return steps.showObstacle(obstacle);
  if (!(await steps.pass(permits))) return;

  if (isLeader && status !== current) await steps.changeStatus(status);
  await steps.startTime(isLeader ? status : MobileStatuses.IN_PROGRESS);
  steps.open();
}
