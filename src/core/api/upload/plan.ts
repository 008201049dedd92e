import { IntegrationError, NO_REASON } from '../../integration';
import { toRecordId } from '../places';
import { toVersion } from './answer';
import {
  type Failure,
  findFailure,
  isKindRefused,
  isRefused,
  isRefusedItself,
  type Learned,
} from './learned';
import { byUrgency, isPicture, type Unsent, type Version } from './unsent';
import { type IsTold, judge, type Suspect } from './verdict';

/** After so many failures in a row, or so many milliseconds of failures, an upload ends. */
const MOST_FAILURES = 5;
const PATIENCE = 90_000;

/** After so many milliseconds a gateway has given up, or the cloud hangs. */
const SLOW = 30_000;

/** After so many milliseconds without a try, a failure belongs to another disturbance. */
const PAUSE = 10 * 3_600_000;

/** What a failure proves if this upload gets others through. If only the last one did, it proves half. */
const FULL_PROOF = 2;

/** The office can close an order with its status, and the later of two changes to an asset counts. */
const isOrdered = ({ poolname }: Version) => poolname === 'Status' || poolname === 'AssetUpdate';

/**
 * Decides what an upload sends next. A request has several calls, each with up to ten records. Because of one bad record the cloud can
 * refuse a whole call, and a gateway the whole request. Both also refuse everything while they are in trouble, and don't tell which it
 * is. So:
 *
 * 1. Of what has failed together, a tenth goes together the next time, until each goes alone.
 * 2. What has failed alone goes again after all others, once the cloud has accepted one of them. Other kinds go before its own.
 * 3. What fails alone twice while others arrive is refused. Once four of a kind have failed while others arrived, and none of that kind
 *    has, the whole kind is refused.
 * 4. What is refused goes last, and only in an upload `withRefused`, for which neither new orders nor the user wait.
 * 5. Of a refused kind, and of pictures, which are large, only one fails in each upload.
 * 6. A status and a change of an asset wait until what was written before them has arrived or is refused. Of a refused kind, one must
 *    have failed again before. But if two uploads get nothing through, and all else has failed alone, what waits is the last try of the
 *    second one.
 * 7. After five failures in a row, or a minute and a half of failures, the upload ends.
 */
export function planUpload(versions: Version[], learned: Learned, withRefused: boolean) {
  const { failures, kinds, isTroubled } = learned;
  const queue = new Map(versions.map(version => [toRecordId(version), version]));
  /** What has failed alone in this upload. */
  const suspects = new Map<string, Suspect>();
  /** What has failed alone since the cloud has last accepted something. */
  let failedSince: Version[] = [];
  /** What the cloud has to get once more, since it has got an earlier change later. */
  const overtaken = new Set<string>();
  let hasAccepted = false;
  let failuresInRow = 0;
  let lostTime = 0;
  const hasEnded = () => failuresInRow >= MOST_FAILURES || lostTime > PATIENCE;

  /** Whether the cloud gets something through, now or in the last upload. Otherwise it may be in trouble as a whole. */
  const isWell = () => hasAccepted || !isTroubled;

  const timeOf = (version: Version) => findFailure(learned, version)?.time ?? 0;
  const byTime = (one: Version, other: Version) => timeOf(one) - timeOf(other);

  /** Whether this upload may send it now. */
  function isDue(version: Version) {
    if (isRefused(learned, version) && !withRefused) return false;
    if (failedSince.some(other => toRecordId(other) === toRecordId(version))) return false;
    if (!isPicture(version) && !isKindRefused(learned, version)) return true;
    const [first, second] = findFailedAlike(version);
    // After one that was too large, another may be smaller.
    return !first || (first.failure.status === 413 && !second);
  }

  /** What has failed alone in this upload, and is of the same kind. */
  const findFailedAlike = ({ poolname }: Version) =>
    [...suspects.values()].filter(({ entry }) => entry.poolname === poolname);

  /** Whether no status need wait for it. */
  const isHopeless = (version: Version) =>
    isRefusedItself(learned, version) ||
    (isKindRefused(learned, version) && findFailedAlike(version).length > 0);

  /** Of the chosen ones, those that overtake nothing. */
  function inOrder(left: Version[], chosen: Version[]) {
    const isChosen = new Set(chosen);
    let isHeld = false;
    return left.filter(version => {
      const waits = isHeld && isOrdered(version) && !overtaken.has(toRecordId(version));
      const goes = isChosen.has(version) && !waits;
      isHeld ||= !goes && !isHopeless(version);
      return goes;
    });
  }

  /** How many records may travel together with this one. */
  function mostWith(version: Version) {
    const { size = 0 } = findFailure(learned, version) ?? {};
    return size > 0 ? Math.ceil(size / 10) : Number.POSITIVE_INFINITY;
  }

  /** The first ones that may travel together. */
  function together([first, ...others]: Version[]) {
    if (!first) return [];
    const most = mostWith(first);
    const end = others.findIndex((version, place) => place + 1 >= most || mostWith(version) < most);
    return [first, ...others.slice(0, end < 0 ? undefined : end)];
  }

  /** Call this if the cloud accepts others. That speaks against what has failed alone since the last call. */
  function accuse(proof: number) {
    for (const version of failedSince) {
      const known = findFailure(learned, version);
      if (!known) continue;
      if (!known.proof) kinds[version.poolname] = (kinds[version.poolname] ?? 0) + 1;
      known.proof = (known.proof ?? 0) + proof;
      known.since ??= Date.now();
    }
    failedSince = [];
  }

  const plan = {
    /** The records that may travel together next. If there are none, the upload is done. */
    next(): Version[] {
      if (hasEnded()) return [];
      const left = [...queue.values()].sort(byUrgency);
      const [refused, good] = split(left.filter(isDue), version => isRefused(learned, version));
      const [failed, fresh] = split(good, version => timeOf(version) > 0);
      const [alike, unlike] = split(fresh, ({ poolname }) =>
        failedSince.some(other => other.poolname === poolname),
      );
      for (const group of [unlike, alike]) {
        const found = inOrder(left, group);
        if (found.length) return together(found);
      }
      // What is fresh now waits for an earlier record.
      const again = failed.sort(byTime).find(version => inOrder(left, [version]).length);
      const isLastTry = !again || failuresInRow === MOST_FAILURES - 1 || lostTime > SLOW;
      const waiting = !isWell() && failuresInRow > 0 && isLastTry ? fresh : [];
      return [...waiting, ...(again ? [again] : []), ...refused.sort(byTime)].slice(0, 1);
    },

    /** Adds records that the cloud has to get once more. */
    add(again: Version[]) {
      for (const version of again) {
        queue.set(toRecordId(version), version);
        overtaken.add(toRecordId(version));
      }
    },

    /** Leaves out records that this upload needn't send any more. */
    drop(done: Version[]) {
      for (const version of done) {
        queue.delete(toRecordId(version));
        suspects.delete(toRecordId(version));
      }
    },

    accept(accepted: Version[]) {
      if (!accepted.length) return;
      plan.drop(accepted);
      accuse(FULL_PROOF);
      for (const version of accepted) {
        delete failures[toRecordId(version)];
        delete kinds[version.poolname];
      }
      hasAccepted = true;
      learned.isTroubled = false;
      failuresInRow = 0;
    },

    /** Notes what was refused as a whole in one request, and how many milliseconds that has taken. */
    fail(calls: Unsent[][], failure: IntegrationError, time: number) {
      const now = Date.now();
      for (const call of calls)
        for (const entry of call) {
          const id = toRecordId(entry);
          const known: Failure = { ...findFailure(learned, entry), stamp: entry.stamp, size: call.length };
          failures[id] = known;
          // The user may have changed it since the upload began.
          queue.set(id, toVersion(entry));
          if (call.length > 1) continue;
          if (now - (known.time ?? now) > PAUSE) known.since = undefined;
          known.time = now;
          suspects.set(id, { entry, failure });
          failedSince.push(entry);
        }
      learned.isTroubled = !hasAccepted;
      failuresInRow++;
      lostTime += time;
    },

    /**
     * Notes records that got no answer within this time, and answers whether to go on. The cloud may hang on one of them, each time. A
     * line that breaks off sooner tells nothing about the records.
     */
    lose(sent: Unsent[], time: number): boolean {
      if (time < SLOW) return false;
      plan.fail([sent], new IntegrationError(NO_REASON), time);
      return isWell() || !hasEnded();
    },

    /** Whether the cloud has accepted all records. */
    isEmpty: () => !queue.size,

    /** Tells at the end what the user hears of. */
    judge(isTold: IsTold, isLeaving: boolean) {
      // If only the last upload has got something through, the cloud may also be in trouble since.
      if (isWell()) accuse(hasAccepted ? FULL_PROOF : FULL_PROOF / 2);
      const [failed, left] = [[...suspects.values()], [...queue.values()]];
      return judge({ learned, failed, left, isWell: isWell() }, isTold, isLeaving);
    },
  };

  return plan;
}

const split = <Entry>(list: Entry[], isFirst: (entry: Entry) => boolean) =>
  [list.filter(isFirst), list.filter(entry => !isFirst(entry))] as const;
