import type { RootState } from '~/core/store';
import { ESync } from '~/core/sync';
import { selectCurrentStatus } from '~/models/orders/status';
import { selectCurrentWosa, selectWosaLeader } from '~/models/orders/workOrderSchedulingAssignment';
import { ERoute, MobileStatuses } from '~/schema';
import { type Gate, type GateName, gates } from './places';

/** The way of an order to a new status, as it looks when the user chooses that. */
export interface StatusChange {
  status: MobileStatuses;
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
    status,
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
  /** Leads through the gates; false when the user turns back. */
  pass: (gates: Gate[]) => Promise<boolean>;
  /** Whether all is done that the status needs. */
  check: (status: MobileStatuses) => boolean;
  /** Asks whether a split order may end for everybody. */
  confirm: () => Promise<boolean>;
  /** Ends the running time, if any. Answers how to resume it, or nothing when the user wants it to run on. */
  captureTime: () => Promise<(() => Promise<unknown>) | undefined>;
  writeStaged: () => Promise<unknown>;
  changeStatus: (status: MobileStatuses) => Promise<unknown>;
  startTime: (status: MobileStatuses) => Promise<unknown>;
  /** Sends the work, and returns to the lists. */
  leave: (reload: ESync) => Promise<unknown>;
}

/** Takes an order at work to a new status. Until that is stored the user can turn back, and the work goes on. */
export async function runStatusChange(steps: StatusChangeSteps, change: StatusChange): Promise<void> {
  const { status, isLeader, reload } = change;
  if (!(await steps.pass(change.permits)) || !steps.check(status)) return;
  if (change.endsSplitOrder && !(await steps.confirm())) return;
  const resumeTime = await steps.captureTime();
  if (!resumeTime) return;

  try {
    await steps.writeStaged();
    if (!(await steps.pass(change.completion))) {
      await resumeTime();
      return;
    }
    if (isLeader) await steps.changeStatus(status);
  } catch (failure) {
    await resumeTime();
    throw failure;
  }
  await (reload ? steps.leave(reload) : steps.startTime(status));
}
