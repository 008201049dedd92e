import { sliceIntoChunks } from '../../helpers/lists';
import { IntegrationError, NO_REASON } from '../../integration';
import { toRecordId } from '../places';
import { toVersion } from './answer';
import { type Failure, findFailure, isRefused, type Learned } from './learned';
import { byUrgency, CALL, isPicture, rankOf, type Unsent, type Version } from './unsent';
import { type IsTold, judge, type Suspect } from './verdict';

/** After so many failures in a row, or so many milliseconds of failures, an upload ends. */
const MOST_FAILURES = 5;
const PATIENCE = 90_000;

/** After so many milliseconds a gateway has given up, or the cloud hangs. */
const SLOW = 30_000;

/** After so many milliseconds without a try, a failure belongs to another disturbance. */
const PAUSE = 10 * 3_600_000;

/** The status of an answer to one request too many, whatever was in it. */
const TOO_MANY = 429;

/** What a failure proves if this upload gets others through. If only the last one did, it proves half. */
const FULL_PROOF = 2;

/** The turns of what is new, and of what has failed with others. What has failed alone has the time of that. */
const NEW = 0;
const AGAIN = 1;

/**
 * Decides what an upload sends next. A request has several calls, and the cloud answers each of them. Because of one bad record it can
 * reject the whole call, and a gateway the whole request. Both also reject everything while they are in trouble, and don't tell which it
 * is. So:
 *
 * 1. New records go first, ten to a call. Each request has its records in the order in which they were written.
 * 2. What has failed goes again, all in one request, but each record in a call of its own. Then only the bad ones fail.
 * 3. If that request fails as a whole, too, a tenth of its records goes next, and a tenth of these if they fail, until one goes alone.
 *    The latest go first, since bad records were mostly written together. If a failure takes over half a minute, rule 2 is left out.
 * 4. What has failed in a call of its own waits for the next upload. If it has failed like that in two uploads in which others arrived,
 *    it counts as refused. Once four notes have failed like that, and no other note that had failed has arrived since, all notes that
 *    have failed count as refused. The same holds for each other kind of record.
 * 5. What counts as refused goes last, and only in an upload `withRefused`, for which neither new orders nor the user wait. Once failures
 *    have cost half a minute, such an upload tries only one of these.
 * 6. Pictures are large, so they go after other records, and once one has failed, the upload sends no more of them. The first ones are
 *    those that were written longest before or after anything that has failed alone, since they mostly belong to other orders.
 * 7. After five failed requests in a row, or once failed requests have taken a minute and a half, the upload ends. It also ends if the
 *    cloud answers that it gets too many requests. Then nothing counts as failed.
 * 8. If an upload has got nothing through, and has tried more than what had failed in a call of its own before, the cloud may have been in
 *    trouble. So the next one sends what has failed and what is new in the order in which it was written, until something fails again.
 *    Only pictures, and what counts as refused, keep their places.
 */
export function planUpload(versions: Version[], learned: Learned, withRefused: boolean) {
  const { failures, kinds } = learned;
  const queue = new Map(versions.map(version => [toRecordId(version), version]));
  /** What has failed alone in this upload. */
  const suspects = new Map<string, Suspect>();
  const listSuspects = () => [...suspects.values()].map(({ entry }) => entry);
  let isInOrder = Boolean(learned.isTroubled);
  let hasAccepted = false;
  /** Whether something has failed that hadn't failed alone before. */
  let hasNewFailure = false;
  let failuresInRow = 0;
  let lostTime = 0;
  const hasEnded = () => failuresInRow >= MOST_FAILURES || lostTime > PATIENCE;

  const isOut = (version: Version) => isRefused(learned, version);
  const hasFailed = (version: Version) => Boolean(findFailure(learned, version));
  const timeOf = (version: Version) => findFailure(learned, version)?.time;

  /** Whether this upload may send it now. */
  function isDue(version: Version): boolean {
    if (suspects.has(toRecordId(version))) return false;
    if (isOut(version) && (!withRefused || (lostTime > SLOW && listSuspects().some(isOut)))) return false;
    if (!isPicture(version)) return true;
    const [first, second] = [...suspects.values()].filter(({ entry }) => isPicture(entry));
    // After one that was too large, another may be smaller.
    return !first || (first.failure.status === 413 && !second);
  }

  /**
   * Where it stands in the queue: of two places, the first number that differs counts. `badStamps` tells when the records were written
   * that have failed alone.
   */
  function placeOf(version: Version, badStamps: number[]): number[] {
    const { stamp = 0 } = version;
    const isNew = !hasFailed(version) || (isInOrder && !isPicture(version));
    const turn = isNew ? NEW : (timeOf(version) ?? AGAIN);
    const rank = rankOf(version);
    const distance = rank && Math.min(...badStamps.map(other => Math.abs(other - stamp)));
    return [Number(isOut(version)), turn, rank, -distance, turn === AGAIN ? -stamp : stamp];
  }

  function sort(versions: Version[]): Version[] {
    const bad = [...queue.values()].filter(timeOf);
    const badStamps = bad.map(({ stamp = 0 }) => stamp);
    const places = new Map(versions.map(version => [version, placeOf(version, badStamps)]));
    return versions.sort((one, other) => {
      const [own = [], others = []] = [places.get(one), places.get(other)];
      const place = own.findIndex((number, index) => number !== others[index]);
      return place < 0 ? 0 : (own[place] ?? 0) - (others[place] ?? 0);
    });
  }

  /** How many records may travel together with this one. */
  const mostWith = (version: Version) =>
    Math.ceil((findFailure(learned, version)?.size ?? Number.POSITIVE_INFINITY) / 10);

  const plan = {
    /** The records that may travel together next. If there are none, the upload is done. */
    next(): Version[] {
      const due = hasEnded() ? [] : sort([...queue.values()].filter(isDue));
      const [first] = due;
      if (!first) return [];
      const most = mostWith(first);
      return due
        .filter(version => hasFailed(version) === hasFailed(first) && mostWith(version) >= most)
        .slice(0, most);
    },

    /** Spreads them over the calls of a request. */
    toCalls: (piece: Unsent[]): Unsent[][] =>
      sliceIntoChunks(piece.toSorted(byUrgency), piece.some(hasFailed) ? 1 : CALL),

    /** Adds records that the cloud has to get once more. */
    add(again: Version[]) {
      for (const version of again) queue.set(toRecordId(version), version);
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
      for (const version of accepted) {
        // Of a kind that the cloud refuses for a closed order, it still accepts new records.
        if (findFailure(learned, version)) delete kinds[version.poolname];
        delete failures[toRecordId(version)];
      }
      hasAccepted = true;
      learned.isTroubled = false;
      failuresInRow = 0;
    },

    /** Notes which calls of a request were refused, or all of it as one, and how many milliseconds that has taken. */
    fail(calls: Unsent[][], failure: IntegrationError, time: number, isWhole: boolean) {
      failuresInRow = failure.status === TOO_MANY ? MOST_FAILURES : failuresInRow + 1;
      lostTime += time;
      if (failure.status === TOO_MANY) return;
      isInOrder = false;
      hasNewFailure ||= !calls.flat().every(timeOf);
      const now = Date.now();
      for (const call of calls)
        for (const entry of call) {
          const id = toRecordId(entry);
          const known = findFailure(learned, entry);
          // If it was new, each call may have had a bad record. To try that takes too long if the cloud hangs.
          const next: Failure = {
            ...known,
            stamp: entry.stamp,
            size: isWhole && (known || time > SLOW) ? call.length : undefined,
          };
          failures[id] = next;
          // The user may have changed it since the upload began.
          queue.set(id, toVersion(entry));
          if (call.length > 1) continue;
          if (now - (next.time ?? now) > PAUSE) next.since = undefined;
          next.time = now;
          suspects.set(id, { entry, failure });
        }
    },

    /**
     * Notes records that got no answer within this time, and answers whether to go on. The cloud may hang on one of them, each time. A
     * line that breaks off sooner tells nothing about the records.
     */
    lose(sent: Unsent[], time: number): boolean {
      if (time < SLOW) return false;
      plan.fail([sent], new IntegrationError(NO_REASON), time, true);
      return !learned.isTroubled || !hasEnded();
    },

    /** Whether the cloud has accepted all records. */
    isEmpty: () => !queue.size,

    /** Tells at the end what the user hears of. */
    judge(isTold: IsTold, isLeaving: boolean) {
      const isWell = !learned.isTroubled;
      for (const entry of isWell ? listSuspects() : []) {
        const known = findFailure(learned, entry);
        if (!known) continue;
        if (!known.proof) kinds[entry.poolname] = (kinds[entry.poolname] ?? 0) + 1;
        // If only the last upload has got others through, the cloud may also be in trouble since.
        known.proof = (known.proof ?? 0) + (hasAccepted ? FULL_PROOF : FULL_PROOF / 2);
        known.since ??= Date.now();
      }
      if (hasNewFailure && !hasAccepted) learned.isTroubled = true;
      const [failed, left] = [[...suspects.values()], [...queue.values()]];
      const verdict = judge({ learned, failed, left, isWell }, isTold, isLeaving);
      // New pictures go before those to which this upload hasn't come.
      for (const version of left.filter(rankOf))
        if (!findFailure(learned, version)) failures[toRecordId(version)] = { stamp: version.stamp };
      return verdict;
    },
  };

  return plan;
}
