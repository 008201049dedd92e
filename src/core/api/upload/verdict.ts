import { toRecordId } from '../places';
import { findFailure, type Learned } from './learned';
import type { Refused } from './refused';
import { byUrgency, isPicture, type Version } from './unsent';

/** So many failed pictures in a row tell that none gets through. Two can be due to two disturbances. */
const PROOF = 3;

/** How many milliseconds a disturbance can last, during which a cloud or a gateway refuses records that are right. */
const LONGEST = 3_600_000;

interface Ended {
  learned: Learned;
  /** The records that have failed alone in this upload. */
  suspects: Refused[];
  /** All records that the cloud hasn't accepted. */
  left: Version[];
  hasAccepted: boolean;
}

export type Known = [
  /** Tells whether the user has heard that the cloud refuses a version, or any version of the record. */
  isTold: (version: Version, isAny?: boolean) => boolean,
  /** During a logout nobody can be told. So the user is asked about unsent work. */
  isLeaving: boolean,
];

/**
 * Tells after an upload which records the cloud surely refuses, though it hasn't named them. The user hears of these:
 *
 * - a record that has failed alone twice, while the cloud has accepted others
 * - all pictures, if three have failed in a row, and the cloud has accepted something else before each of them
 *
 * If the status isn't clear, they must have failed for an hour. Only then, and only with a clear status, is a change over that no
 * screen shows.
 */
export function judge({ learned, suspects, left, hasAccepted }: Ended, ...[isTold, isLeaving]: Known) {
  const areStopped = learned.pictures.failed >= PROOF;
  const refused = suspects.sort(byUrgency).flatMap((entry): Refused[] => {
    const known = findFailure(learned, entry);
    if (!known) return [];
    if (hasAccepted) known.since ??= Date.now();
    const isStopped = areStopped && isPicture(entry);
    const since = isStopped ? learned.pictures.since : known.since;
    const isProof = !isLeaving && since !== undefined;
    const isLasting = isProof && Date.now() - since > LONGEST;
    const isSure = known.isClear ? isProof && (isStopped || known.count > 1) : isLasting;
    if (!isSure && !isTold(entry, known.isClear && !entry.isOver)) return [];
    return [{ ...entry, isUnnamed: true, isOver: entry.isOver && known.isClear && isLasting && hasAccepted }];
  });

  const untold = left.filter(
    version => !isTold(version) && !refused.some(entry => toRecordId(entry) === toRecordId(version)),
  );
  const isTried = (version: Version) => suspects.some(entry => toRecordId(entry) === toRecordId(version));
  // If the cloud refuses one, the user hears at once of all of this kind that fare alike, though it may have refused some only once.
  const isAlike = (version: Version) => {
    const { isClear, since } = findFailure(learned, version) ?? {};
    const isStopped = areStopped && isPicture(version) && !isTried(version);
    return (
      refused.some(({ poolname }) => poolname === version.poolname) &&
      Boolean((isClear && since) || isStopped)
    );
  };
  const alike = isLeaving ? [] : untold.filter(isAlike);
  return {
    refused,
    alike,
    /** Whether the cloud has answered for all records. */
    isAnswered: alike.length === untold.length,
  };
}
