import { MobileStatuses } from '~/schema';
import type { StatusChange, StatusChangeSteps } from './statusChange';

/**
 * Reasons why the work on an order can't start: another order is in progress, or was ended by somebody else and its time
 * isn't booked yet, or the cloud has to agree to a split order.
 */
export type Obstacle = 'otherOrder' | 'unbooked' | 'offline' | 'taken';

interface StartSteps extends Pick<StatusChangeSteps, 'takeOrder' | 'pass' | 'changeStatus'> {
  /** For some orders this asks the cloud, which can take minutes. */
  findObstacle: () => Promise<Obstacle | undefined>;
  showObstacle: (obstacle: Obstacle) => void;
  /** Whether the user still wants to start this order. False after leaving it. */
  isWanted: () => boolean;
  startTime: (status: MobileStatuses) => Promise<unknown>;
  /** Opens the details of the order. */
  open: () => void;
}

/** Starts or continues the work on an order. */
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
