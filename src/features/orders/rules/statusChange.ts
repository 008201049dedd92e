import type { Change } from '~/core/api';
import type { RootState } from '~/core/store';
import { ESync } from '~/core/sync';
import { selectCurrentStatus } from '~/models/orders/status';
import { selectCurrentWosa, selectWosaLeader } from '~/models/orders/workOrderSchedulingAssignment';
import { ERoute, MobileStatuses } from '~/schema';
import { type Gate, type GateName, gates } from './places';

/** The steps that an order needs on its way to a new status. */
export interface StatusChange {
  current: MobileStatuses;
  /** Only the leader changes the order's status. Co-workers just record their own time. */
  isLeader: boolean;
  /** The gates before the work can begin. */
  permits: Gate[];
  /** The gates before the work can end. */
  completion: Gate[];
  /** Whether this also ends the work of others on a split order. */
  endsSplitOrder: boolean;
  /** What to reload if the technician leaves the order with this status. Undefined if the order stays open. */
  reload?: ESync;
}

const { IN_PROGRESS, PARTLY_FINISHED, FINISHED, PAUSED } = MobileStatuses;

type Gates = { [Status in MobileStatuses]?: GateName[] };

const permits: Gates = { [IN_PROGRESS]: ['permitChecklists', 'permitForms'] };

/** The statuses with which the technician leaves an order, and their gates. */
const completions: Gates = {
  [PAUSED]: [],
  [PARTLY_FINISHED]: ['times', 'report'],
  [FINISHED]: ['times', 'completionChecklists', 'completionForms', 'report'],
};

/** Plans the change of the selected order to a status. With `force` the order is left at once, without any gates. */
export function planStatusChange(state: RootState, status: MobileStatuses, force = false): StatusChange {
  const findGates = (names: GateName[] = []) =>
    force ? [] : gates.get(names).flatMap(find => find(state, status) ?? []);
  const completion = findGates(completions[status]);
  const isLeft = force || Boolean(completions[status]);
  const isLeader = selectWosaLeader(state);
  const hasReport = completion.some(({ name }) => name === ERoute.SIGNATURE);
  return {
    current: selectCurrentStatus(state).status,
    isLeader,
    permits: findGates(permits[status]),
    completion,
    endsSplitOrder: isLeader && status === FINISHED && selectCurrentWosa(state).IsSplit === true,
    reload: isLeft ? (hasReport ? ESync.FULL : ESync.ORDER) : undefined,
  };
}

/** The steps of a status change. A failed step tells the user the reason and then rejects. */
export interface StatusChangeSteps {
  /** Assigns a pool order to the user before the work begins. This asks the cloud and can take minutes. */
  takeOrder: (status: MobileStatuses) => Promise<unknown>;
  /** Whether the user still wants this change. False after leaving the order or choosing another status. */
  isWanted: () => boolean;
  /** Shows the gates and then calls `finish` with what they add to the save. Answers false if the user goes back. */
  pass: (gates: Gate[], finish: (more: Change[]) => Promise<boolean>) => Promise<boolean>;
  /** Whether everything that the status requires is complete. */
  check: (status: MobileStatuses) => boolean;
  /** Asks whether to end a split order for everybody. */
  confirm: () => Promise<boolean>;
  /** Stops the timer, if it runs. Answers a function that resumes it, or undefined if the user cancels the change. */
  captureTime: () => Promise<(() => Promise<unknown>) | undefined>;
  /** Stores the staged parts. Answers false if the user wants to complete them first. */
  writeProducts: () => Promise<boolean>;
  /** Closes the screens beside the order. Answers false if a form stays open. */
  closeForms: () => boolean;
  /** Stores the status, the timer for its activity, and `more` as one save. */
  changeStatus: (status: MobileStatuses, more?: Change[]) => Promise<unknown>;
  /** Ends the timer of a co-worker, and stores `more` with it. The status doesn't change. */
  endTime: (more: Change[]) => Promise<unknown>;
  /** Returns to the lists and syncs in the background. */
  leave: (reload: ESync) => void;
}

/**
 * Changes the status of an order in progress. Until the new status is stored, the user can go back and continue the
 * work.
 */
export async function runStatusChange(
  steps: StatusChangeSteps,
  status: MobileStatuses,
  plan: () => StatusChange,
): Promise<void> {
  await steps.takeOrder(status);
  if (!steps.isWanted()) return;

  const { isLeader, permits, completion, endsSplitOrder, reload } = plan();
  let resumeTime: (() => Promise<unknown>) | undefined;

  async function endActivity() {
    if (!steps.check(status)) return false;
    if (endsSplitOrder && !(await steps.confirm())) return false;
    // If a permit is completed a second time, the timer has already been stopped.
    resumeTime ??= await steps.captureTime();
    if (!resumeTime) return false;
    if (!(await steps.writeProducts())) return false;
    // If there are permits, they are shown above the forms and close together with them.
    if (!permits.length && !steps.closeForms()) return false;
    return steps.pass(completion, store);
  }
  async function store(more: Change[]) {
    await (isLeader ? steps.changeStatus(status, more) : steps.endTime(more));
    return true;
  }

  let isStored = false;
  try {
    isStored = await steps.pass(permits, endActivity);
  } finally {
    if (!isStored) await resumeTime?.();
  }
  if (isStored && reload) steps.leave(reload);
}
