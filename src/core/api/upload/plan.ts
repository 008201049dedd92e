import { IntegrationError, isAboutRecords, isRefusal, NO_REASON, reasonOf } from '../../integration';
import { toRecordId } from '../places';
import { toRefused, toVersion } from './answer';
import { type Failure, findFailure, type Learned } from './learned';
import type { Refused } from './refused';
import { byUrgency, isPicture, type Unsent, type Version } from './unsent';
import { judge, type Known } from './verdict';

/** After so many failures in a row, an upload ends. */
const MOST_FAILURES = 5;

/** A gateway can take a minute to give up, so an upload also ends after so many milliseconds of failures in a row. */
const PATIENCE = 30_000;

/** After so many milliseconds without a try, a failure belongs to another disturbance. */
const PAUSE = 3 * 3_600_000;
const isRecent = (time = 0) => Date.now() - time < PAUSE;

/**
 * Decides what an upload sends next. A cloud or a gateway can refuse whole calls because of one record, or because it is in trouble,
 * and doesn't tell which. These rules keep one record from holding up the others:
 *
 * 1. After a failure a tenth as many records travel together, after a success twice as many. So a bad one is soon alone.
 * 2. What has failed alone goes alone from then on, after all others, and once more if the cloud has accepted any since.
 * 3. After five failures in a row the upload ends if the cloud is busy or has accepted nothing, and earlier if they take long. After
 *    a failed picture it sends no further ones, unless the picture before that one has arrived. The next upload begins with other
 *    records, of other kinds.
 *
 * But if an upload has ended with failures, the cloud may have refused everything. So the next one begins in the usual order, or a
 * status would arrive before the times that belong to it. Only if that fails, too, do the earlier failures count.
 */
export function planUpload(versions: Version[], learned: Learned) {
  const queue = new Map(versions.map(version => [toRecordId(version), version]));
  const failureOf = (version: Version) => findFailure(learned, version);
  /** The pools of records that have failed in earlier uploads. */
  const troubled = new Set(versions.filter(failureOf).map(({ poolname }) => poolname));
  /** The records that have failed alone in this upload. */
  const suspects = new Map<string, Refused>();
  /** What has failed since the cloud has accepted something. */
  let row = { count: 0, time: 0, alone: [] as Failure[] };
  /** How many milliseconds all failures have taken. */
  let lostTime = 0;
  let [hasAccepted, hasFailed, hasEnded, sendsPictures, prefersOthers] = [false, false, false, true, false];

  const goesAlone = (version: Version) => {
    const known = failureOf(version);
    return known && (!known.isDoubtful || hasFailed || isPicture(version));
  };

  /** Of the records that have failed alone, the one whose turn it is in this upload. */
  function nextAlone(left: Version[]) {
    const due = left.flatMap(version => {
      const { accepted = 0, time = 0 } = failureOf(version) ?? {};
      return accepted < learned.accepted || !suspects.has(toRecordId(version)) ? { version, time } : [];
    });
    return due.sort((one, other) => one.time - other.time).slice(0, 1);
  }

  function endRow() {
    for (const failure of row.alone) failure.isDoubtful = false;
    row = { count: 0, time: 0, alone: [] };
  }

  /** Notes a record that has failed alone. */
  function suspect(entry: Unsent, failure: IntegrationError) {
    const id = toRecordId(entry);
    const refused = toRefused(entry, reasonOf(failure));
    const isClear =
      isAboutRecords(failure) && failure.status !== 404 && (isRefusal(failure) || !refused.isOver);
    const last = failureOf(entry);
    const isSame = last?.isClear === isClear && isRecent(last.time);
    const known: Failure = {
      stamp: entry.stamp,
      isClear,
      count: isSame ? last.count + 1 : 1,
      since: isSame ? last.since : undefined,
      time: Date.now(),
      accepted: learned.accepted,
      isDoubtful: true,
    };
    learned.failures[id] = known;
    row.alone.push(known);
    suspects.set(id, refused);
    // The user may have changed it since the upload began.
    queue.set(id, toVersion(entry));
    if (isPicture(entry)) endPictures(failure);
  }

  function endPictures(failure: IntegrationError) {
    const { arrive, ...last } = learned.pictures;
    // Another one may be smaller.
    const isTooLarge = failure.status === 413 && [...suspects.values()].filter(isPicture).length === 1;
    sendsPictures = Boolean(arrive) || isTooLarge;
    const { failed, since, accepted = 0 } = isRecent(last.time) ? last : { failed: 0 };
    // On a slow line a picture can arrive although its answer gets lost.
    const isNews = failure.status !== undefined && accepted !== learned.accepted;
    const time = Date.now();
    learned.pictures = {
      failed: failed + Number(isNews),
      since: since ?? time,
      time,
      accepted: learned.accepted,
    };
  }

  const plan = {
    /** The records that may travel together next. If there are none, the upload is done. */
    next(): Version[] {
      if (hasEnded) return [];
      const left = [...queue.values()]
        .filter(version => sendsPictures || !isPicture(version))
        .sort(byUrgency);
      const together = left.filter(version => !goesAlone(version));
      if (!together.length) return nextAlone(left).map(({ version }) => version);
      const others = prefersOthers ? together.filter(({ poolname }) => !troubled.has(poolname)) : [];
      return (others.length ? others : together).slice(0, learned.most);
    },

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
      hasAccepted = true;
      endRow();
      // If the cloud accepts one that had failed, the others may be fine by now, too.
      if (accepted.some(failureOf))
        for (const known of Object.values(learned.failures)) known.isDoubtful = true;
      for (const version of accepted) {
        if (!failureOf(version)) troubled.delete(version.poolname);
        delete learned.failures[toRecordId(version)];
      }
      learned.accepted += accepted.length;
      if (learned.most) learned.most *= 2;
      if (accepted.some(isPicture)) learned.pictures = { arrive: true, failed: 0 };
    },

    /** Notes what was refused as a whole in one request, and how many milliseconds that has taken. */
    fail(calls: Unsent[][], failure: IntegrationError, time: number) {
      hasFailed = true;
      row.count++;
      row.time += time;
      prefersOthers ||= row.count === MOST_FAILURES - 1 || row.time > PATIENCE;
      learned.most = Math.max(1, Math.floor(Math.min(...calls.map(({ length }) => length)) / 10));
      for (const [first, ...others] of calls) if (first && !others.length) suspect(first, failure);
      // If a single record takes long, that can be its own fault. So another one is tried.
      const isSlow = row.time > PATIENCE && row.alone.length !== 1;
      const areSlow = lostTime > 0 && lostTime + time > 2 * PATIENCE;
      lostTime += time;
      const isVain = !isAboutRecords(failure) || !hasAccepted;
      hasEnded = isSlow || areSlow || (row.count >= MOST_FAILURES && isVain);
    },

    /**
     * Notes records that got no answer within this time, and answers whether to go on. The cloud may hang on one of them, each time. A
     * line that breaks off sooner tells nothing about the records.
     */
    lose(sent: Unsent[], time: number): boolean {
      if (time < PATIENCE) return false;
      const isKnown = sent.some(version => failureOf(version)?.since);
      plan.fail([sent], new IntegrationError(NO_REASON), time);
      return isKnown || hasAccepted || !hasEnded;
    },

    /** Whether the cloud has accepted all records. */
    isEmpty: () => !queue.size,

    /** Call this at the end of the upload, before `judge`. */
    end() {
      if (hasEnded) return;
      learned.most = undefined;
      if (hasAccepted) endRow();
    },

    /** Tells at the end what the cloud surely refuses. For the arguments see `judge`. */
    judge: (...known: Known) =>
      judge({ learned, suspects: [...suspects.values()], left: [...queue.values()], hasAccepted }, ...known),
  };
  return plan;
}
