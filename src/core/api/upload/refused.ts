import { getGlobalT } from '~/i18n';
import type { StoredRecord } from '~/platform';
import { EDataSource, MobileStatuses, type PoolName, schema } from '~/schema';
import { isLeaving } from '../../account';
import { dialogs } from '../../dialogs';
import { changeVariables, GlobalContext } from '../../globalContext';
import { store } from '../../store';
import { fromRecordId, toRecordId } from '../places';
import { getOrThrow, whereIn } from '../read';
import { save } from '../save';
import { GIVEN_UP, timeStampOf, toSource } from '../stamp';
import { describeRefused } from './describeRefused';
import { withoutNumbers } from './reasons';
import { findPresent, reportOf, type Version } from './unsent';

/** A record that the cloud has refused, and the reason. */
export interface Refused extends Version {
  reason: string;
  /** Whether the cloud could never accept the change. All others are sent again. */
  isOver: boolean;
  /** The record without the content of a picture. */
  record: StoredRecord;
  /**
   * Whether the cloud has only refused the call with this record. The text of such an answer can differ each time, so the user
   * hears of the first one.
   */
  isUnnamed?: boolean;
}

/**
 * The host's variable with the refused versions that the user has heard of. It holds the stamp and the reason of each, by pool
 * and key.
 */
const variable = () => `refused~${store.getState().app.user.Email}`;
const read = async () => (await GlobalContext.read<Record<string, string>>(variable())) ?? {};

const toText = (stamp?: number) => `${stamp} `;
const textOf = ({ stamp, reason, isUnnamed }: Refused) => toText(stamp) + (isUnnamed ? '' : reason);

/** Whether the user has heard of this version and this reason. `text` is what was noted of the record. */
const isHeard = (entry: Refused, text = '') =>
  text.startsWith(toText(entry.stamp)) &&
  (entry.isUnnamed || withoutNumbers(text) === withoutNumbers(textOf(entry)));

/**
 * Remembers the refused records and tells the user about them. The user is told only once, and again after an edit or for another
 * reason. Answers whether the next upload can give up some of them.
 */
export const tellRefused = (refused: Refused[], accepted: Version[]): Promise<boolean> =>
  changeVariables(async () => {
    const known = await read();
    const next = { ...known };
    for (const entry of accepted) delete next[toRecordId(entry)];
    const news: Refused[] = [];
    const untold: Refused[] = [];
    // A logout would close the message. So the next login tells.
    for (const entry of isLeaving() ? [] : refused) {
      if (isHeard(entry, known[toRecordId(entry)]) || !(await isStillUnsent(entry))) continue;
      next[toRecordId(entry)] = textOf(entry);
      // After a failed read the change stays, and the user hears of it.
      if (await waits(entry).catch(() => false)) continue;
      news.push(entry);
      if (!(await isToldByDownload(entry))) untold.push(entry);
    }
    // Whoever hears of a report needn't hear of its e-mail.
    const withoutMails = untold.filter(entry => {
      const report = reportOf(entry);
      return !report || !next[toRecordId(report)];
    });
    const children = withoutMails.length ? (await describeRefused(withoutMails, refused)).join('\n') : '';
    if (children) dialogs.showModal({ title: getGlobalT()('commons:error'), showClose: true, children });
    // If the app is closed before this, the user hears of it again.
    const isNoted =
      JSON.stringify(next) === JSON.stringify(known) || (await GlobalContext.write(variable(), next));
    return isNoted && news.some(({ isOver }) => isOver);
  });

/** Another upload may have given it up meanwhile, and the user may have changed it: then the next answer counts. */
async function isStillUnsent(entry: Refused): Promise<boolean> {
  const { stamp, source } = await findPresent(entry);
  return stamp === entry.stamp && source === EDataSource.MOBILE;
}

/**
 * The status and the added tasks of an order that the office has taken away wait until the user has left it: the user has been
 * told, and the office may still give it back.
 */
async function waits({ poolname, record }: Refused): Promise<boolean> {
  if (poolname !== 'Status' && poolname !== 'WorkOrderSchedulingAssignment') return false;
  const id = String(record.WorkOrderSchedulingAssignmentId);
  if (!(await store.dispatch.orders.isInWork(id))) return false;
  const assignment = await getOrThrow('WorkOrderSchedulingAssignment', id);
  return Boolean(assignment && (await store.dispatch.orders.isTakenAway(assignment)));
}

/**
 * Once the added tasks are given up, a download removes the assignment, and tells the user who still works on it. If it was
 * taken away before the user added them, the user knows.
 */
async function isToldByDownload({ poolname, key, isOver, record }: Refused): Promise<boolean> {
  if (!isOver || poolname !== 'WorkOrderSchedulingAssignment') return false;
  const { isInWork, isTakenAway } = store.dispatch.orders;
  return (await isInWork(key)) || isTakenAway(record);
}

/** Only this device has a refused new order. If its user rejects it, nobody needs it any more. */
async function isRejected({ poolname, record }: Refused): Promise<boolean> {
  if (poolname !== 'WorkOrder' && poolname !== 'WorkOrderSchedulingAssignment') return false;
  const column = schema[poolname].key;
  const found = await getOrThrow('Status', whereIn(column, [String(record[column])]));
  const statuses = [...found.values()];
  return (
    statuses.length > 0 && statuses.every(({ MobileStatus }) => MobileStatus === MobileStatuses.REJECTED)
  );
}

/**
 * Gives up the changes that are over and of which the user knows, and new orders that the user has rejected. Call this just before
 * a download, which then brings the cloud's versions or removes the records. Until then they stay as they are, but are no longer
 * sent. Answers whether that download is needed. It also is for a refused change of which the user hasn't heard: it can bring the
 * reason.
 */
export async function giveUp(refused: Refused[]): Promise<boolean> {
  const known = await read();
  const found = refused.map(async entry =>
    (entry.isOver && !(await waits(entry))) || (await isRejected(entry)) ? entry : [],
  );
  const over = (await Promise.all(found)).flat();
  const told = over.filter(entry => isHeard(entry, known[toRecordId(entry)]));
  const changes = told.map(async entry => [
    toSource(entry, EDataSource.MOBILE, GIVEN_UP),
    ...(entry.poolname === 'Status' ? await store.dispatch.orders.toGivenUpChanges(entry.record) : []),
  ]);
  if (told.length) await save((await Promise.all(changes)).flat());
  return over.length > 0;
}

/**
 * Call this after a complete download. It forgets the refused versions that are no longer on the device.
 *
 * A change that was given up can still be there: a download brought the cloud's version too early, while the device still held the
 * change as unsent and kept it. The cloud only repeats its version when it refuses the change again. So the next upload sends the
 * change once more.
 */
export const forgetRefused = (): Promise<void> =>
  changeVariables(async () => {
    const known = await read();
    const left: typeof known = {};
    for (const [id, text] of Object.entries(known)) {
      const entry = fromRecordId(id);
      const { stamp, source } = await findPresent(entry);
      if (!text.startsWith(toText(stamp))) continue;
      left[id] = text;
      if (source === GIVEN_UP) await save([toSource({ ...entry, stamp }, GIVEN_UP, EDataSource.MOBILE)]);
    }
    if (Object.keys(left).length < Object.keys(known).length) await GlobalContext.write(variable(), left);
  });

/** Answers a function that tells whether the cloud has refused the present version of a record. */
export async function readRefusalTest() {
  const wasRefused = await readRefusals();
  return (poolname: PoolName, key: string, record: object) =>
    wasRefused({ poolname, key, stamp: timeStampOf(record) });
}

/** Answers a function that tells whether the cloud has refused this version of a record, or any version of it. */
export async function readRefusals() {
  const known = await read();
  return (version: Version, isAny = false) =>
    Boolean(known[toRecordId(version)]?.startsWith(isAny ? '' : toText(version.stamp)));
}
