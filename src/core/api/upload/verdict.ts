import { type IntegrationError, isAboutRecords, isRefusal, reasonOf } from '../../integration';
import { toRecordId } from '../places';
import { toRefused } from './answer';
import { findFailure, isKindRefused, isRefused, type Learned } from './learned';
import { withoutMoments } from './reasons';
import type { Refused } from './refused';
import { byUrgency, reportOf, type Unsent, type Version } from './unsent';

/** For so many milliseconds a cloud or a gateway in trouble can refuse records that are right. */
const LONGEST = 3_600_000;

/** A record that has failed alone. */
export interface Suspect {
  entry: Unsent;
  failure: IntegrationError;
}

interface Ended {
  learned: Learned;
  failed: Suspect[];
  /** All records that the cloud hasn't accepted. */
  left: Version[];
  /** Whether the cloud gets others through. */
  isWell: boolean;
}

/** A kind of record in one order, and everywhere. */
const placesOf = ({ poolname, assignment }: Version) => [`${poolname} ${assignment}`, poolname];

/** Tells whether the user has heard that the cloud refuses a version, or any version of the record. */
export type IsTold = (version: Version, isAny?: boolean) => boolean;

/**
 * Tells after an upload what the user hears of: what is refused, and with it what else has failed of the same kind. If the status isn't
 * clear, that must have lasted an hour. Only then, and only with a clear status, is a change over that no screen shows. During a logout
 * nobody can be told, so the user is asked about unsent work.
 */
export function judge({ learned, failed, left, isWell }: Ended, isTold: IsTold, isLeaving: boolean) {
  const isLasting = (version: Version) =>
    Date.now() - (findFailure(learned, version)?.since ?? Date.now()) > LONGEST;
  const found = failed
    .sort((one, other) => byUrgency(one.entry, other.entry))
    .map(({ entry, failure }) => {
      const record = toRefused(entry, reasonOf(failure));
      // A gateway that doesn't reach the cloud can answer 404 for any record, and a cloud in trouble 500.
      const isClear =
        isAboutRecords(failure) && failure.status !== 404 && (isRefusal(failure) || !record.isOver);
      const hasLasted =
        isLasting(entry) ||
        (isKindRefused(learned, entry) &&
          left.some(other => other.poolname === entry.poolname && isLasting(other)));
      return {
        isSure: !isLeaving && isRefused(learned, entry) && (isClear || hasLasted),
        isKnown: isTold(entry, isClear && !record.isOver),
        entry: { ...record, isUnnamed: true, isOver: record.isOver && isClear && isWell && isLasting(entry) },
      };
    });
  const refusedKinds = new Set(found.flatMap(({ isSure, entry }) => (isSure ? entry.poolname : [])));
  const isOfRefused = (version: Version) =>
    refusedKinds.has(version.poolname) && isKindRefused(learned, version);
  /** The reasons that the cloud has given for each kind of record, and for that of each order. */
  const reasons = new Map<string, Map<string, string>>();
  for (const version of left) {
    const { reason } = findFailure(learned, version) ?? {};
    if (!reason) continue;
    for (const place of placesOf(version)) {
      const given = reasons.get(place) ?? new Map<string, string>();
      reasons.set(place, given.set(withoutMoments(reason), reason));
    }
  }
  /** The reason of a record that this upload hasn't tried. If others like it have several, only a try can tell. */
  function findReason(version: Version): string | undefined {
    const given = placesOf(version).map(place => [...(reasons.get(place)?.values() ?? [])]);
    return findFailure(learned, version)?.reason ?? given.find(({ length }) => length === 1)?.[0];
  }
  const refused = found.flatMap(({ isSure, isKnown, entry }): Refused[] =>
    isSure || isKnown ? [entry] : [],
  );
  const ids = new Set(refused.map(toRecordId));
  const waiting = new Set(left.map(toRecordId));
  const untold = left.filter(version => {
    const report = reportOf(version);
    // Whoever hears of a report needn't hear of its e-mail.
    return !isTold(version) && !ids.has(toRecordId(version)) && !(report && waiting.has(toRecordId(report)));
  });
  /** Further records of a refused kind, which this upload hasn't tried. */
  const untried = untold.filter(isOfRefused).flatMap(version => {
    const reason = findReason(version);
    return reason ? { version, reason } : [];
  });
  return {
    refused,
    untried,
    /** Whether the cloud has answered for all records, or refuses their kind. */
    isAnswered: untold.every(isOfRefused),
  };
}
