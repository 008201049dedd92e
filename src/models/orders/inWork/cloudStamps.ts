import { Api, isFromCloud, isOwn, KEPT, sourceOf, whereIn } from '~/core/api';
import { GlobalContext } from '~/core/globalContext';
import { store } from '~/core/store';
import { EDataSource, type RecordOf } from '~/schema';
import type { Noted } from './noted';

type Status = RecordOf<'Status'>;

/**
 * Some clouds give each status that they accept a time stamp of its own. That must not look as if the user had given the order a
 * later status on another device. So the device notes what it learns from the statuses that come back.
 */
interface Learned {
  /** How often in a row statuses have come back with their own stamps. Once can be chance, but `SURE` times can't. */
  timesKept: number;
  /** The last status of each assignment in work: its stamp from this device (`given`) and the cloud's own (`held`). */
  stamps: Record<string, { given: number; held: number }>;
}

const SURE = 2;

const variable = () => `returned~${store.getState().app.user.Email}`;
const read = async () =>
  (await GlobalContext.readOrThrow<Learned>(variable())) ?? { timesKept: 0, stamps: {} };

/** Answers a function that tells which stamp a status from this device has in the cloud, as far as the device knows. */
export async function readStamps(): Promise<(assignmentId: string, given: number) => number> {
  const { stamps } = await read();
  return (id, given) => (stamps[id]?.given === given ? stamps[id].held : given);
}

/**
 * Call this when a download may have brought statuses back. `noted` holds the records from before it. The first version that comes
 * back is the one from this device. But if the cloud keeps stamps, and this version has another one, the user has already given it
 * on another device.
 */
export async function learnStamps(noted: Noted): Promise<void> {
  // If the order was taken away in between, its status comes back when the office gives it back.
  const sent = Object.values(noted)
    .flat()
    .filter(
      ({ pool, record }) => pool === 'Status' && [EDataSource.MOBILE, KEPT].includes(sourceOf(record) ?? ''),
    );
  if (!sent.length) return;
  const ids = sent.map(({ key }) => key);
  const found = await Api.getOrThrow('Status', whereIn('StatusId', ids));
  const back = sent.flatMap(entry => {
    const status = found.get(entry.key);
    const isSame = status && isOwn(status) && status.MobileStatus === entry.record.MobileStatus;
    if (!isSame || !isFromCloud(status)) return [];
    return { entry, status, id: entry.key, given: timeOf(entry.record), held: timeOf(status) };
  });
  if (!back.length) return;

  const known = await read();
  // Of an order's statuses, those of its tasks come back, too.
  const areSame = back.filter(({ given, held }) => given === held).length > back.length / 2;
  const isSure = known.timesKept >= SURE;
  const timesKept = areSame ? Math.min(known.timesKept + 1, SURE) : isSure ? SURE : 0;
  const hasOwnStamps = !areSame && !known.timesKept;
  if (hasOwnStamps || timesKept !== known.timesKept) {
    const stamps = Object.fromEntries(
      [
        ...Object.entries(known.stamps),
        ...(hasOwnStamps ? back.map(({ id, given, held }) => [id, { given, held }] as const) : []),
      ].filter(([id]) => id in noted),
    );
    if (!(await GlobalContext.write(variable(), { timesKept, stamps }))) return;
  }
  // The note of the download may be compared again, and then it must not take a later version for the first one.
  for (const { entry, status } of back) entry.record = status;
}

const timeOf = (status: Status) => status.ChangeControl?.TimeStamp ?? 0;
