import type { RootState } from '~/core/store';
import { ESync } from '~/core/sync';
import { selectCurrentStatus } from '~/models/orders/status';
import { selectCurrentWosa, selectWosaLeader } from '~/models/orders/workOrderSchedulingAssignment';
import { ERoute, MobileStatuses } from '~/schema';
import { type Gate, type GateName, gates } from './places';

/** The way of an order to a new status, as its settings and its data ask for. */
export interface StatusChange {
  current: MobileStatuses;
  /** Co-workers only record their own time; the order's status is the leader's to change. */
  isLeader: boolean;
  /** What must be filled in before the work may begin. */
  permits: Gate[];
  /** What must be passed before it may end. */
  completion: Gate[];
  /** Whether others work on the order, too, and would lose their parts. */
  endsSplitOrder: boolean;
  /** What to load anew when the technician leaves the order with this; nothing for who stays. */
  reload?: ESync;
}

const { IN_PROGRESS, PARTLY_FINISHED, FINISHED, PAUSED } = MobileStatuses;

type Gates = { [Status in MobileStatuses]?: GateName[] };

const permits: Gates = { [IN_PROGRESS]: ['permitChecklists', 'permitForms'] };

/** The statuses with which the technician leaves an order. */
const completions: Gates = {
  [PAUSED]: [],
  [PARTLY_FINISHED]: ['times', 'report'],
  [FINISHED]: ['times', 'completionChecklists', 'completionForms', 'report'],
};

/** Plans the way of the selected order to a status. Force leaves the order at once, without any gate. */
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

/** What a status change does on its way. A step that fails rejects, after it has told the user why. */
export interface StatusChangeSteps {
  /** Before work on a pool order begins, the cloud gives it to the user. That can take minutes. */
  takeOrder: (status: MobileStatuses) => Promise<unknown>;
  /** Whether the user still waits for the status: who has left the order or chosen another status doesn't. */
  isWanted: () => boolean;
  /** Leads through the gates and does what they stand before; false when the user turns back. */
  pass: (gates: Gate[], finish: () => Promise<boolean>) => Promise<boolean>;
  /** Whether all is done that the status needs. */
  check: (status: MobileStatuses) => boolean;
  /** Asks whether a split order may end for everybody. */
  confirm: () => Promise<boolean>;
  /** Stops the running time, if any. Answers how to resume it, or nothing when the user wants it to run on. */
  captureTime: () => Promise<(() => Promise<unknown>) | undefined>;
  writeStaged: () => Promise<unknown>;
  /** Closes what is open beside the order. A form can refuse. */
  closeForms: () => boolean;
  /** Stores the status. The time of the new activity begins with it. */
  changeStatus: (status: MobileStatuses) => Promise<unknown>;
  /** Ends the time of a co-worker, who leaves the status alone. */
  endTime: () => Promise<unknown>;
  /** Returns to the lists, and sends the work beside. */
  leave: (reload: ESync) => void;
}

/** Takes an order at work to a new status. Until that is stored the user can turn back, and the work goes on. */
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
    // A permit that answers again finds the time stopped.
    resumeTime ??= await steps.captureTime();
    if (!resumeTime) return false;
    await steps.writeStaged();
    // Permits lie over the forms, and close with them.
    if (!permits.length && !steps.closeForms()) return false;
    return steps.pass(completion, store);
  }
  async function store() {
    await (isLeader ? steps.changeStatus(status) : steps.endTime());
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
