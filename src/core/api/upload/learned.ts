import { perSession } from '~/platform';
import type { PoolName } from '~/schema';
import { GlobalContext } from '../../globalContext';
import { store } from '../../store';
import { fromRecordId, toRecordId } from '../places';
import type { Version } from './unsent';

/** What is known of a version that has failed in a call of its own. */
export interface Failure {
  stamp?: number;
  /**
   * Whether the status is enough to believe that the cloud refuses it. A gateway that doesn't reach the cloud can answer 404 for any
   * record, and a cloud in trouble 500. The user may hear of that in vain, but no change may be lost by it.
   */
  isClear: boolean;
  /** How often it has failed like that, and since when it does so while the cloud accepts others. */
  count: number;
  since?: number;
  /** When it last failed. */
  time: number;
  /** How many records the cloud had accepted by then. */
  accepted: number;
  /** Whether the cloud may have been in trouble as a whole, since it has accepted nothing after this failure. */
  isDoubtful: boolean;
}

/** What the uploads have learned from the answers of the cloud. */
export interface Learned {
  /** The failures of single versions, by pool and key. */
  failures: Record<string, Failure>;
  /** How many records the cloud has accepted. */
  accepted: number;
  /** How many records may travel together. Without a number, any may. */
  most?: number;
  /** What became of the last pictures. */
  pictures: {
    /** Whether the cloud has accepted the last one. */
    arrive?: boolean;
    /** How many have failed in a row, each after the cloud had accepted something else, and since when. */
    failed: number;
    since?: number;
    /** When the last one has failed. */
    time?: number;
    /** How many records the cloud had accepted by the last of these. */
    accepted?: number;
  };
}

/** What is known of this version. */
export function findFailure({ failures }: Learned, version: Version): Failure | undefined {
  const known = failures[toRecordId(version)];
  return known?.stamp === version.stamp ? known : undefined;
}

const known = perSession((): { learned?: Learned; isNoted?: boolean } => ({}));

const variable = () => `failed~${store.getState().app.user.Email}`;

/**
 * What the uploads have learned, also before the last start, since phones often end the app. This forgets the records of these pools
 * that aren't to be sent any more.
 */
export async function readLearned(pools: readonly PoolName[], unsent: Version[]): Promise<Learned> {
  const own = known();
  if (!own.learned) {
    const noted = await GlobalContext.read<Learned>(variable());
    own.isNoted = Boolean(noted);
    own.learned ??= noted ?? { failures: {}, accepted: 0, pictures: { failed: 0 } };
  }
  const left = new Set(unsent.map(toRecordId));
  const { failures } = own.learned;
  for (const id of Object.keys(failures))
    if (pools.includes(fromRecordId(id).poolname) && !left.has(id)) delete failures[id];
  return own.learned;
}

/** Call this at the end of an upload. As long as nothing fails, there is nothing to note. */
export async function noteLearned(): Promise<void> {
  const own = known();
  const { failures = {}, most } = own.learned ?? {};
  const hasFailures = most !== undefined || Object.keys(failures).length > 0;
  if (hasFailures) await GlobalContext.write(variable(), own.learned);
  else if (own.isNoted) await GlobalContext.clear(variable());
  own.isNoted = hasFailures;
}
