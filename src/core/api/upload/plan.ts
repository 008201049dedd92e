import { sliceIntoChunks } from '../../helpers/lists';
import { IntegrationError, NO_REASON, reasonOf } from '../../integration';
import { fromRecordId, toRecordId } from '../places';
import { toVersion } from './answer';
import { type Failure, findFailure, isRefused, type Learned, PROOF } from './learned';
import { withoutNumbers } from './reasons';
import type { Refused } from './refused';
import {
  byUrgency,
  CALL,
  isNewOrder,
  isPicture,
  isShared,
  rankOf,
  reportOf,
  type Unsent,
  type Version,
} from './unsent';
import { type IsTold, judge, type Suspect } from './verdict';

/** After so many failures in a row, or so many milliseconds of failures, an upload ends. */
const MOST_FAILURES = 5;
const PATIENCE = 90_000;

/** After so many milliseconds a gateway has given up, or the cloud hangs. */
const SLOW = 30_000;

/** After so many milliseconds without a try, a failure belongs to another disturbance. */
const PAUSE = 10 * 3_600_000;

/** After so many milliseconds the office hardly opens an order again. */
const WEEK = 7 * 24 * 3_600_000;

/** Of two records that were written within so many milliseconds, most belong to the same order. */
const VISIT = 3_600_000;

/** The status of an answer to one request too many, whatever was in it. */
const TOO_MANY = 429;

/** What a failure proves if this upload gets others through. If only the last one did, it proves half. */
const FULL_PROOF = 2;

/** The turns of what is new, and of what has only failed with others. What has failed alone has the time of that. */
const NEW = 0;
const AGAIN = 1;

/** A picture that has failed, and when it has last failed alone. */
interface FailedPicture extends Version {
  time: number;
}

/**
 * Decides what an upload sends next. A request has several calls, and the cloud answers each of them. Because of one bad record it can
 * reject the whole call, and a gateway the whole request. Both also reject everything while they are in trouble, and don't tell which it
 * is. A sync first uploads without pictures, and then everything, `withRefused`. So:
 *
 * 1. New records go first, ten to a call. Each request has its records in the order in which they were written, but new orders before all
 *    others.
 * 2. What has failed goes again, all in one request, but each record in a call of its own. Then only the bad ones fail.
 * 3. If that request fails as a whole, too, a tenth of its records goes next, and a tenth of these if they fail, until one goes alone.
 *    The latest go first, since bad records were mostly written together. If a failure takes over half a minute, rule 2 is left out.
 * 4. What has failed in a call of its own waits for the next upload. Rule 2 holds for it there, too, since the office may have opened its
 *    order again. If it has failed like that in two uploads, and others have arrived in one of them, it counts as refused. Once four notes
 *    have failed like that, and no other note that had failed has arrived since, all notes that have failed count as refused. The same
 *    holds for each other kind of record. What the cloud refuses by name holds up no others. So a picture then counts as refused at
 *    once, and all else goes again as if it were new: what was recorded since may need it.
 * 5. What counts as refused goes last, and only in an upload `withRefused`, for which neither new orders nor the user wait. Once failures
 *    have cost half a minute, such an upload tries only one of these. What the cloud has refused by name also waits for it, unless something
 *    is to be sent that may need it.
 * 6. Pictures are large, so they go after other records, and once one has failed, the upload sends no more of them. After one that the cloud
 *    has refused by name, it only sends no others that count as refused. If the user waits for the sync, it still tries one for each order
 *    of this week of which nothing else was refused for the same reason. The first pictures are those that were written longest before or
 *    after anything that has failed alone, since they mostly belong to other orders. Once something arrives that had failed alone, the
 *    pictures of its order pass for new.
 * 7. After five failed requests in a row, or once failed requests have taken a minute and a half, the upload ends. It also ends if the
 *    cloud answers that it gets too many requests. Then nothing counts as failed.
 * 8. If an upload has got nothing through, and has tried more than what had failed in a call of its own before, the cloud may have been in
 *    trouble. So the next one sends what has failed and what is new in the order in which it was written, until something fails again.
 *    Only pictures, and what counts as refused, keep their places.
 */
export function planUpload(versions: Version[], learned: Learned, withRefused: boolean, isWatched = false) {
  const { failures, kinds } = learned;
  const queue = new Map(versions.map(version => [toRecordId(version), version]));
  /** What has failed alone in this upload. */
  const suspects = new Map<string, Suspect>();
  const listSuspects = () => [...suspects.values()].map(({ entry }) => entry);
  let isInOrder = Boolean(learned.isTroubled);
  let hasAccepted = false;
  /** How many records may travel with each of those that have failed in this upload. */
  const pieces = new Map<string, number | undefined>();
  /** Whether something has failed that hadn't failed alone before. */
  let hasNewFailure = false;
  let failuresInRow = 0;
  let lostTime = 0;
  const hasEnded = () => failuresInRow >= MOST_FAILURES || lostTime > PATIENCE;

  const isOut = (version: Version) => isRefused(learned, version);
  const isNamed = (version: Version) => Boolean(findFailure(learned, version)?.isNamed);
  /** The assignments of all that hasn't been refused. */
  const present = new Set(
    versions.flatMap(version => (isNamed(version) || isOut(version) ? [] : [version.assignment])),
  );
  /** Whether something is to be sent that may need it. */
  const isNeeded = (version: Version) =>
    isShared(version) ? present.size > 0 : present.has(version.assignment);
  /** What is known of a version that has failed. What the cloud has refused by name can travel as if it were new. */
  const findUnnamed = (version: Version) => (isNamed(version) ? undefined : findFailure(learned, version));
  const hasFailed = (version: Version) => Boolean(findUnnamed(version));
  const timeOf = (version: Version) => findFailure(learned, version)?.time;

  /** Whether the cloud has refused a picture by name. */
  let hasRefusedPicture = false;
  /** The order, and why the cloud has refused the record. */
  const troubleOf = (version: Version) =>
    `${version.assignment} ${withoutNumbers(findFailure(learned, version)?.reason ?? '')}`;
  const troubles = new Set(versions.filter(version => !isPicture(version) && timeOf(version)).map(troubleOf));
  /** The orders of which this upload has tried a picture. */
  const tried = new Set<string | undefined>();
  /** Whether another picture of the order, or something else that was refused for the same reason, tells whether it is open again. */
  const isTried = (picture: Version) => tried.has(picture.assignment) || troubles.has(troubleOf(picture));

  /** The pictures that have failed. An upload without pictures only knows when they were written. */
  const findPictures = (): FailedPicture[] =>
    Object.entries(failures).flatMap(([id, { stamp, time = 0 }]) => {
      const picture = { ...fromRecordId(id), stamp, time, assignment: queue.get(id)?.assignment };
      return isPicture(picture) ? picture : [];
    });

  const areOfSameOrder = (one: Version, other: Version) =>
    (one.assignment && one.assignment === other.assignment) ||
    Math.abs((one.stamp ?? 0) - (other.stamp ?? 0)) < VISIT;

  /** Whether this upload may send it now. */
  function isDue(version: Version): boolean {
    if (suspects.has(toRecordId(version))) return false;
    // An e-mail follows its report.
    const report = reportOf(version);
    const waiting = report && queue.get(toRecordId(report));
    if (waiting && hasFailed(waiting)) return false;
    if (!withRefused && isNamed(version) && !isNeeded(version)) return false;
    if (isOut(version) && (!withRefused || (lostTime > SLOW && listSuspects().some(isOut)))) return false;
    if (!isPicture(version)) return true;
    if (hasRefusedPicture && isOut(version)) {
      const isRecent = (version.stamp ?? 0) > Date.now() - WEEK;
      if (!isWatched || !isRecent || isTried(version)) return false;
    }
    const [first, second] = [...suspects.values()].filter(({ entry }) => isPicture(entry));
    // After one that was too large, another may be smaller.
    return !first || (first.failure.status === 413 && !second);
  }

  function turnOf(version: Version, pictures: FailedPicture[]): number {
    if (!hasFailed(version) || (isInOrder && !isPicture(version))) return NEW;
    const time = timeOf(version);
    if (!time) return AGAIN;
    if (!isPicture(version)) return time;
    // The pictures of an order share their turn.
    return pictures.reduce(
      (latest, other) => (other.time > latest && areOfSameOrder(other, version) ? other.time : latest),
      time,
    );
  }

  /**
   * Where it stands in the queue: of two places, the first number that differs counts. `badStamps` tells when the records were written
   * that have failed alone, and `pictures` which pictures have failed.
   */
  function placeOf(version: Version, badStamps: number[], pictures: FailedPicture[]): number[] {
    const { stamp = 0 } = version;
    const turn = turnOf(version, pictures);
    const rank = rankOf(version);
    const distance = rank && Math.min(...badStamps.map(other => Math.abs(other - stamp)));
    return [
      // Rule 5.
      Number(isOut(version)),
      // Rules 1, 2, 4 and 8.
      turn,
      // Rule 6.
      rank,
      -distance,
      // Rules 1 and 3. Those that share a turn take it one after the other.
      Number(turn !== NEW || !isNewOrder(version)),
      turn === NEW ? stamp : (timeOf(version) ?? -stamp),
    ];
  }

  function sort(versions: Version[]): Version[] {
    const bad = [...queue.values()].filter(timeOf);
    const badStamps = bad.map(({ stamp = 0 }) => stamp);
    const pictures = findPictures();
    const places = new Map(versions.map(version => [version, placeOf(version, badStamps, pictures)]));
    return versions.sort((one, other) => {
      const [own = [], others = []] = [places.get(one), places.get(other)];
      const place = own.findIndex((number, index) => number !== others[index]);
      return place < 0 ? 0 : (own[place] ?? 0) - (others[place] ?? 0);
    });
  }

  /** How many records may travel together with this one. */
  const mostWith = (version: Version) =>
    isPicture(version) && timeOf(version)
      ? 1
      : (pieces.get(toRecordId(version)) ?? findFailure(learned, version)?.most ?? Number.POSITIVE_INFINITY);

  const plan = {
    /** The records that may travel together next. If there are none, the upload is done. */
    next(): Version[] {
      const due = hasEnded() ? [] : sort([...queue.values()].filter(isDue));
      const [first] = due;
      if (!first) return [];
      if (!hasFailed(first)) {
        // On a very slow line a picture may not get through.
        const alike = due.filter(version => !hasFailed(version) && rankOf(version) === rankOf(first));
        // In another call than its report, an e-mail could arrive without it.
        return rankOf(first) ? alike.slice(0, CALL) : alike;
      }
      const most = mostWith(first);
      const alike = due.filter(version => hasFailed(version) && isPicture(version) === isPicture(first));
      return alike.filter(version => mostWith(version) >= most).slice(0, most);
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

    /**
     * Notes what the cloud has refused by name. What is over will be given up. Nobody hears of the others during a logout. So the next
     * upload sends all of them once more, and the user hears of them at once.
     */
    refuse(named: Refused[], isLeaving: boolean) {
      const ids = new Set(named.map(toRecordId));
      const isOfRefused = (version: Version) => {
        const report = reportOf(version);
        return report && ids.has(toRecordId(report));
      };
      plan.drop([...named, ...[...queue.values()].filter(isOfRefused)]);
      for (const version of named) {
        if (version.isOver) continue;
        const { stamp, reason } = version;
        const kind = isPicture(version) ? { proof: PROOF } : { isNamed: true };
        if (!isLeaving) failures[toRecordId(version)] = { stamp, time: Date.now(), reason, ...kind };
        if (!isPicture(version)) continue;
        hasRefusedPicture = true;
        tried.add(version.assignment);
      }
    },

    /** Answers whether some of them had failed alone, and so may have freed others. */
    accept(accepted: Version[]): boolean {
      if (!accepted.length) return false;
      const hasFreed = accepted.some(timeOf);
      const pictures = hasFreed ? findPictures() : [];
      plan.drop(accepted);
      for (const version of accepted) {
        const known = findFailure(learned, version);
        delete failures[toRecordId(version)];
        // Of a kind that the cloud refuses for a closed order, it still accepts new records.
        if (known) delete kinds[version.poolname];
        if (!known?.time) continue;
        for (const picture of pictures)
          if (areOfSameOrder(picture, version)) delete failures[toRecordId(picture)];
      }
      hasAccepted = true;
      learned.isTroubled = false;
      failuresInRow = 0;
      return hasFreed;
    },

    /**
     * Notes which calls of a request were refused, or all of it as one, and how many milliseconds that has taken. Each call can have
     * failed for a reason of its own.
     */
    fail(
      calls: Unsent[][],
      failure: IntegrationError,
      time: number,
      isWhole: boolean,
      ownFailures: IntegrationError[] = [],
    ) {
      failuresInRow = failure.status === TOO_MANY ? MOST_FAILURES : failuresInRow + 1;
      lostTime += time;
      if (failure.status === TOO_MANY) return;
      isInOrder = false;
      hasNewFailure ||= !calls.flat().every(timeOf);
      const now = Date.now();
      for (const [index, call] of calls.entries())
        for (const entry of call) {
          const id = toRecordId(entry);
          const known = findUnnamed(entry);
          // If it was new, each call may have had a bad record. To try that takes too long if the cloud hangs.
          const most = isWhole && (known || time > SLOW) ? Math.ceil(call.length / 10) : undefined;
          const next: Failure = { ...known, stamp: entry.stamp };
          pieces.set(id, most);
          failures[id] = next;
          // The user may have changed it since the upload began.
          queue.set(id, toVersion(entry));
          if (call.length === 1) {
            if (now - (next.time ?? now) > PAUSE) next.since = undefined;
            const own = ownFailures[index] ?? failure;
            next.time = now;
            next.reason = reasonOf(own);
            suspects.set(id, { entry, failure: own });
          }
          // What has failed alone may travel with all others in the next upload, unless that takes too long.
          next.most = time > SLOW || !next.time ? most : undefined;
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
