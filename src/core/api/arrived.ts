import { perSession } from '~/platform';
import { GlobalContext } from '../globalContext';
import { store } from '../store';
import type { Version } from './unsent';

/** The stamps of the records that the cloud has accepted, by pool and key. */
type Stamps = Record<string, number | undefined>;

const known = perSession((): { stamps?: Stamps } => ({}));

const variable = () => `arrived~${store.getState().app.user.Email}`;

const idOf = ({ poolname, key }: Version) => `${poolname} ${key}`;

async function read(): Promise<{ stamps?: Stamps }> {
  const own = known();
  own.stamps ??= (await GlobalContext.read<Stamps>(variable())) ?? {};
  return own;
}

/**
 * Answers a function that tells whether the cloud already has this version of a record. On a slow line the next download
 * can take long to bring it back, and until then each upload would send it again.
 */
export async function readArrivals(): Promise<(version: Version) => boolean> {
  const own = await read();
  return version => {
    const { stamps = {} } = own;
    return idOf(version) in stamps && stamps[idOf(version)] === version.stamp;
  };
}

/** Notes which records the cloud has accepted. */
export async function noteArrivals(accepted: Version[]): Promise<void> {
  if (!accepted.length) return;
  const own = await read();
  own.stamps = {
    ...own.stamps,
    ...Object.fromEntries(accepted.map(version => [idOf(version), version.stamp])),
  };
  await GlobalContext.write(variable(), own.stamps);
}

/**
 * Call this before a complete download, and the answered function after it. The download brings all records that have
 * arrived by now, unless the cloud has lost one: then it is sent again.
 */
export async function expectArrivals(): Promise<() => Promise<void>> {
  const own = await read();
  const expected = own.stamps;
  return async () => {
    const left = Object.entries(own.stamps ?? {}).filter(([id, stamp]) => expected?.[id] !== stamp);
    if (left.length === Object.keys(own.stamps ?? {}).length) return;
    own.stamps = Object.fromEntries(left);
    await GlobalContext.write(variable(), own.stamps);
  };
}
