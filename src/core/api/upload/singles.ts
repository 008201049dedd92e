import { perSession } from '~/platform';
import { isLeaving } from '../../account';
import { IntegrationError, isRefusal } from '../../integration';
import { type Refused, readRefusals } from './refused';
import { byUrgency, type Version } from './unsent';
import type { Upload } from './upload';

/** A record that the cloud has refused in a call of its own, without naming it. */
interface Suspect extends Refused {
  /**
   * Whether the status is enough to believe it. A gateway that doesn't reach the cloud can answer 404 for any record, and a cloud
   * in trouble 500. The user may hear of that in vain, but no change may be lost by it.
   */
  isClear: boolean;
}

/** What the cloud's answers have told since the last start. */
const learned = perSession(() => ({
  /** How often each version was refused in a call of its own. */
  counts: new Map<string, number>(),
  /** When each version was first refused in an upload from which the cloud has accepted others. */
  times: new Map<string, number>(),
}));

const idOf = ({ poolname, key, stamp }: Version) => `${poolname} ${key} ${stamp}`;
const countOf = (version: Version) => learned().counts.get(idOf(version)) ?? 0;

/** How many records are enough to find out whether the cloud accepts anything. */
const SAMPLES = 5;

/** How many milliseconds a disturbance can last, during which a cloud or a gateway refuses records that are right. */
const LONGEST = 3_600_000;

/** Whether the cloud can have refused a call because of its records. One that is busy doesn't look at them. */
export const isAboutRecords = (failure: unknown): failure is IntegrationError =>
  failure instanceof IntegrationError && ![undefined, 408, 429, 502, 503, 504].includes(failure.status);

/**
 * Some clouds refuse a whole call because of one record, and don't tell which. Then the upload sends the records of the call
 * again, one by one. This fills `left`, its list of what it sends next, and finds out which records the cloud refuses. From then
 * on these go alone at the end of each upload, and hold up no others. The cloud may also refuse everything for a moment, which
 * tells nothing about a record.
 */
export function planSingles(left: Version[], upload: Upload) {
  const earlier = upload.accepted.length;
  const hasAccepted = () => upload.accepted.length > earlier;
  /** The records that have to go one by one, but aren't in `left` yet. At first these are the ones that were refused before. */
  const waiting = left.filter(version => countOf(version) > 0);
  for (const version of waiting) left.splice(left.indexOf(version), 1);
  const suspects: Suspect[] = [];

  const singles = {
    /** Whether the records in `left` go one by one. */
    areNext: false,

    /** Notes the records of a call that the cloud has refused. */
    add: (versions: Version[]) => void waiting.push(...versions),

    /** Notes a record that the cloud has refused in a call of its own. */
    suspect(refused: Refused, failure: IntegrationError) {
      learned().counts.set(idOf(refused), countOf(refused) + 1);
      const isClear = failure.status !== 404 && (isRefusal(failure) || !refused.isOver);
      suspects.push({ ...refused, isUnnamed: true, isClear });
    },

    /** Fills the empty list with the next records that go one by one. */
    fill() {
      // If the cloud has accepted none of the first ones, the next upload goes on.
      if (!waiting.length || (singles.areNext && !hasAccepted())) return;
      singles.areNext = true;
      // What was refused so far can depend on records that come only now, or that the cloud has got since.
      waiting.push(...suspects.splice(0));
      if (hasAccepted()) {
        // Of two changes to the same asset the later one has to arrive last, so it goes once more.
        const overtaken = upload.accepted.slice(earlier).filter(isAfterAssetOf(waiting));
        left.push(...waiting.splice(0), ...overtaken.map(version => ({ ...version, isAgain: true })));
      } else {
        // Each upload tries others, so that ten bad ones can't hold up the rest.
        waiting.sort((one, other) => countOf(one) - countOf(other));
        left.push(...waiting.splice(0, SAMPLES));
      }
      left.sort(byUrgency);
    },

    /** Answers the records that the cloud surely refuses, at the end of the upload. */
    async judge(): Promise<Refused[]> {
      const own = learned();
      if (!suspects.length && !waiting.length) return [];
      const wasRefused = await readRefusals();
      // During a logout nobody can be told. So the user is asked about unsent work.
      const isProof = hasAccepted() && !isLeaving();
      const certain = suspects.flatMap((suspect): Refused[] => {
        const { isClear, isOver } = suspect;
        const time = own.times.get(idOf(suspect)) ?? Date.now();
        if (isProof) own.times.set(idOf(suspect), time);
        const isLasting = isProof && Date.now() - time > LONGEST;
        const isCertain = (isClear ? isProof : isLasting) || wasRefused(suspect, isClear && !isOver);
        // A change that is over gets lost, so the user's edit mustn't go because of a short disturbance.
        return isCertain ? [{ ...suspect, isOver: isOver && isLasting }] : [];
      });
      upload.worked = false;
      upload.isAnswered &&=
        certain.length === suspects.length && waiting.every(version => wasRefused(version));
      return certain;
    },
  };
  return singles;
}

const isAfterAssetOf = (versions: Version[]) => (version: Version) =>
  version.poolname === 'AssetUpdate' &&
  versions.some(other => other.poolname === 'AssetUpdate' && byUrgency(other, version) < 0);
