import { EDataSource } from '~/schema';
import { distinct } from '../../helpers/lists';
import { store } from '../../store';
import { getStored } from '../read';
import { save } from '../save';
import { isKept, KEPT, toSource } from '../stamp';
import { findWritten, type Version } from './unsent';

/**
 * Call this after a download, with versions that the cloud had accepted before it. Most of them have come back as the cloud's by
 * now. But the cloud sends no deleted records, nothing that belongs to a colleague's order, and no copy of an order with its edits.
 * Some hosts leave these as they are. They would be sent again with each sync, and undo what the office has corrected. So they
 * become the back end's, and the next download removes them.
 */
export async function settle(accepted: Version[]): Promise<void> {
  const pools = distinct(accepted.map(({ poolname }) => poolname));
  const written = (await Promise.all(pools.map(findWritten))).flat();
  const left = written.filter(({ poolname, key, stamp }) =>
    accepted.some(other => other.poolname === poolname && other.key === key && other.stamp === stamp),
  );
  // Pictures are large, so there is one at a time.
  for (const version of left)
    await save([
      toSource(version, EDataSource.MOBILE, (await isOfTakenAway(version)) ? KEPT : EDataSource.BACKEND),
    ]);
}

/**
 * Whether it belongs to an order that the office has taken away, and that only stays until the user has left it. As the back end's
 * an assignment would pass for given back, and the copy of an edited order would no longer be shown. A status would pass for one
 * that a download has brought, and the next one, if the office gives the order back, for one from another device.
 */
async function isOfTakenAway({ poolname, key }: Version): Promise<boolean> {
  if (poolname === 'WorkOrder') return isKept(await getStored('WorkOrder', key.replace(/^_/, '')));
  if (poolname !== 'WorkOrderSchedulingAssignment' && poolname !== 'Status') return false;
  const { WorkOrderSchedulingAssignmentId } = (await getStored(poolname, key)) ?? {};
  return store.dispatch.orders.isTakenAway({ WorkOrderSchedulingAssignmentId });
}
