import { perSession } from '~/platform';
import { formOf, type PoolName } from '~/schema';
import type { ValueOf } from '~/schema/fields';
import { GlobalContext } from '../../globalContext';
import { store } from '../../store';
import { fromRecordId, toRecordId } from '../places';
import type { Version } from './unsent';

/** What is known of a version that has failed. */
const failure = {
  stamp: 'number',
  /** With how many records it may travel next, itself included. Unset if any number may. */
  most: 'number',
  /** When it has last failed alone, and why. */
  time: 'time',
  reason: 'text',
  /** How much speaks for it that the cloud refuses this version, and not everything, and since when something does. */
  proof: 'number',
  since: 'time',
  /** Whether the cloud has refused it by name, and it is no picture. It then goes again as if it were new. */
  isNamed: 'flag',
} as const;

const form = {
  /** The failures of single versions, by pool and key. */
  failures: { '*': failure },
  /** For each kind, how many versions have such a proof since the cloud has last accepted one that had failed. */
  kinds: { '*': 'number' },
  /** Whether the cloud may have been in trouble during the last upload. */
  isTroubled: 'flag',
} as const;

export type Failure = ValueOf<typeof failure>;
/** What the uploads have learned from the answers of the cloud. */
export type Learned = ValueOf<typeof form> & Required<Pick<ValueOf<typeof form>, 'failures' | 'kinds'>>;

/** What is known of this version. */
export function findFailure({ failures }: Learned, version: Version): Failure | undefined {
  const known = failures[toRecordId(version)];
  return known?.stamp === version.stamp ? known : undefined;
}

/** Less proof can be due to a disturbance. */
export const PROOF = 3;

/** Fewer versions of a kind can be bad by chance. */
const KIND = 4;

/** Whether the cloud refuses all of its kind that has failed. A new one may fare better. */
export function isKindRefused(learned: Learned, version: Version): boolean {
  const known = findFailure(learned, version);
  return Boolean(known && !known.isNamed) && (learned.kinds[version.poolname] ?? 0) >= KIND;
}

export const isRefused = (learned: Learned, version: Version) =>
  (findFailure(learned, version)?.proof ?? 0) >= PROOF || isKindRefused(learned, version);

const known = perSession((): { learned?: Learned; isNoted?: boolean } => ({}));

const variable = () => `failed~${store.getState().app.user.Email}`;

/** Another version of the app may have noted it in another form. */
const toLearned = formOf<Partial<Learned>>(form);

/**
 * What the uploads have learned, also before the last start, since phones often end the app. This forgets what isn't to be sent any
 * more of these pools.
 */
export async function readLearned(pools: readonly PoolName[], unsent: Version[]): Promise<Learned> {
  const own = known();
  if (!own.learned) {
    const noted = await GlobalContext.read(variable());
    own.isNoted = Boolean(noted);
    own.learned ??= { failures: {}, kinds: {}, ...toLearned(noted) };
  }
  const { failures, kinds } = own.learned;
  const left = new Set(unsent.flatMap(version => [toRecordId(version), version.poolname]));
  for (const [id, { time = 0 }] of Object.entries(failures)) {
    const isGone = pools.includes(fromRecordId(id).poolname) && !left.has(id);
    // If the clock has been put back, it would have to wait until that time for its turn.
    if (isGone || time > Date.now()) delete failures[id];
  }
  for (const pool of pools) if (!left.has(pool)) delete kinds[pool];
  return own.learned;
}

/** Call this at the end of an upload. As long as nothing fails, there is nothing to note. */
export async function noteLearned(): Promise<void> {
  const own = known();
  const hasFailures = Object.keys(own.learned?.failures ?? {}).length > 0;
  if (hasFailures) await GlobalContext.write(variable(), own.learned);
  else if (own.isNoted) await GlobalContext.clear(variable());
  own.isNoted = hasFailures;
}
