import { perSession } from '~/platform';
import type { PoolName } from '~/schema';
import { GlobalContext } from '../globalContext';
import { store } from '../store';
import { timeStampOf } from './stamp';
import type { UploadEntry } from './upload';

/** The stamps of the records that the cloud has accepted, by pool and key. */
type Stamps = Record<string, number | undefined>;

const known = perSession((): { stamps?: Stamps } => ({}));

const variable = () => `arrived~${store.getState().app.user.Email}`;

const idOf = ({ poolname, key }: UploadEntry) => `${poolname} ${key}`;
const stampOf = ({ data }: UploadEntry) => timeStampOf(JSON.parse(data));

/**
 * Answers a function that tells whether the cloud already has this version of a record. On a slow line the next download
 * can take long to bring it back, and until then each upload would send it again.
 */
export async function readArrivals(): Promise<(entry: UploadEntry) => boolean> {
  const own = known();
  own.stamps ??= (await GlobalContext.read<Stamps>(variable())) ?? {};
  const { stamps } = own;
  return entry => idOf(entry) in stamps && stamps[idOf(entry)] === stampOf(entry);
}

/** Notes which records of these pools the cloud has accepted. */
export async function noteArrivals(pools: readonly PoolName[], accepted: UploadEntry[]): Promise<void> {
  const own = known();
  const others = Object.entries(own.stamps ?? {}).filter(
    ([id]) => !pools.some(pool => id.startsWith(`${pool} `)),
  );
  const stamps = Object.fromEntries([...others, ...accepted.map(entry => [idOf(entry), stampOf(entry)])]);
  if (JSON.stringify(stamps) === JSON.stringify(own.stamps)) return;
  own.stamps = stamps;
  await GlobalContext.write(variable(), stamps);
}

/** Call this after a complete download. It has brought all of them, unless the cloud has lost one: then it is sent again. */
export async function forgetArrivals(): Promise<void> {
  const own = known();
  if (!Object.keys(own.stamps ?? {}).length) return;
  own.stamps = {};
  await GlobalContext.clear(variable());
}
