import { type Change, isFromCloud, isKept, KEPT, save, variableOf } from '~/core/api';
import { GlobalContext } from '~/core/globalContext';
import { store } from '~/core/store';
import type { StoredRecord } from '~/platform';
import { EDataSource, MobileStatuses, type RecordOf } from '~/schema';
import { findOwner } from './ordersTakenAway';

type Status = RecordOf<'Status'>;

/**
 * The statuses that the user has given to orders after the office had taken them away, by their ids, whether the device knew of
 * that or not. If the office gives such an order back, the cloud's status from before that comes with it, and only this list
 * still has the user's.
 */
type Statuses = Record<string, Status>;

const variable = () => `keptStatuses~${store.getState().app.user.Email}`;

/** How long the office can take to give an order back, in milliseconds. */
const LONGEST = 30 * 24 * 3_600_000;

/**
 * The stamp with which the status of an order that was taken away is kept. Tasks get the one of their assignment, which is later
 * than the last status even if the device's clock is slow.
 */
export const keptStamp = (TempId: string, stamp: Status['ChangeControl']) => ({
  ...stamp,
  TempId,
  Source: KEPT,
});

/** A kept status, with the cloud's version below it. */
type Laid = StoredRecord & { Below?: StoredRecord };

/**
 * The cloud can still have a status for the user, such as that of an assignment which was replaced, and doesn't send it again. So
 * this leaves it below the kept one.
 */
export const layOver = (change: Change): Change => ({
  ...change,
  apply(held) {
    const next = change.apply(held) as Laid;
    return held && isFromCloud(held) ? { ...next, Below: held as StoredRecord } : next;
  },
});

/** The cloud's version below a status, if there is one. It comes back once the user has left the order. */
export const uncover = (held: unknown) => (held as Laid | undefined)?.Below;

/**
 * Some hosts bring the cloud's version again with each download. This puts it back below the user's status, unless somebody has
 * changed it meanwhile.
 */
export const layOverAgain = (key: string, laid: Laid): Change => ({
  place: { pool: 'Status', key },
  apply: held =>
    held && isFromCloud(held) && timeOf(held) === timeOf(laid.Below) ? { ...laid, Below: held } : held,
});

/**
 * The change of the list that belongs to a new status of an order that was taken away. Store both in one save. The cloud can
 * refuse an earlier status afterwards. Then the listed one stays.
 */
export const keptChangeOf = (status: Status): Change =>
  variableOf<Statuses>(variable(), (held = {}) => {
    const id = status.StatusId ?? '';
    return timeOf(held[id]) > timeOf(status) ? held : { ...held, [id]: status };
  });

const readListed = async () => Object.values((await GlobalContext.readOrThrow<Statuses>(variable())) ?? {});

/**
 * Takes the statuses of an assignment off the list, and answers them. Call this before the user takes its order from the pool:
 * that begins the work anew, also if the user has finished it before.
 */
export async function forgetStatuses(assignmentId: string): Promise<Status[]> {
  const own = (await readListed()).filter(({ WorkOrderSchedulingAssignmentId: id }) => id === assignmentId);
  if (own.length) await save(own.map(keptRemovalOf));
  return own;
}

/** Whether the office has given an assignment back. */
const isGivenBack = async (id: string) => (await findOwner(id)) === 'user';

/**
 * What to store when the cloud has refused a status for good, and the app gives it up. If the order was taken away and the office
 * gives it back later, it gets the status again.
 */
export async function toGivenUpChanges(status: Status): Promise<Change[]> {
  const { WorkOrderSchedulingAssignmentId: id } = status;
  return !id || (await isGivenBack(id)) ? [] : [keptChangeOf(status)];
}

/** Gives the orders that were given back the status that the user has given them meanwhile. The next upload sends it. */
export async function applyKeptStatuses(): Promise<void> {
  const changes = (await readListed()).map(async (status): Promise<Change[]> => {
    if (await isGivenBack(status.WorkOrderSchedulingAssignmentId ?? '')) {
      // After a rejection the user can decide again.
      const own = status.MobileStatus === MobileStatuses.REJECTED ? [] : [toOwnAgain(status)];
      return [...own, keptRemovalOf(status)];
    }
    return timeOf(status) < Date.now() - LONGEST ? [keptRemovalOf(status)] : [];
  });
  const found = (await Promise.all(changes)).flat();
  if (found.length) await save(found);
}

const toOwnAgain = (status: Status): Change => ({
  place: { pool: 'Status', key: status.StatusId ?? '' },
  apply(held) {
    const present = held as Status | undefined;
    // What the other owner has done since counts, and nothing opens an order again that the cloud has as finished. The user may
    // have finished it while the download that gives it back was under way.
    const isFinished = present?.MobileStatus === MobileStatuses.FINISHED && !isKept(present);
    if (isFinished || timeOf(present) > timeOf(status)) return held;
    return { ...status, ChangeControl: { ...status.ChangeControl, Source: EDataSource.MOBILE } };
  },
  show: (stored: Status) => store.dispatch.status.addStatus({ [status.StatusId ?? '']: stored }),
});

/** The change that takes the status out of the list, unless the user has given the order another one meanwhile. */
const keptRemovalOf = (status: Status): Change =>
  variableOf<Statuses>(variable(), (held = {}) => {
    const { [status.StatusId ?? '']: present, ...others } = held;
    return timeOf(present) === timeOf(status) ? others : held;
  });

const timeOf = (status?: Status) => status?.ChangeControl?.TimeStamp ?? 0;
