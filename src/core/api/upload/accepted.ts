import { perSession } from '~/platform';
import { GlobalContext } from '../../globalContext';
import { store } from '../../store';
import { fromRecordId, toRecordId } from '../places';
import type { Version } from './unsent';

/** The stamps of the records that the cloud has accepted, by pool and key. */
type Stamps = Record<string, number | undefined>;

const known = perSession((): { stamps?: Stamps } => ({}));

const variable = () => `arrived~${store.getState().app.user.Email}`;

async function read(): Promise<{ stamps?: Stamps }> {
  const own = known();
  own.stamps ??= (await GlobalContext.read<Stamps>(variable())) ?? {};
  return own;
}

/**
 * Answers a function that tells whether the cloud already has this version of a record. On a slow line the next download
 * can take long to bring it back, and until then each upload would send it again.
 */
export async function readAccepted(): Promise<(version: Version) => boolean> {
  const own = await read();
  return version => {
    const { stamps = {} } = own;
    return toRecordId(version) in stamps && stamps[toRecordId(version)] === version.stamp;
  };
}

/** Adds what the cloud has accepted. */
export async function addAccepted(accepted: Version[]): Promise<void> {
  if (!accepted.length) return;
  const own = await read();
  own.stamps = {
    ...own.stamps,
    ...Object.fromEntries(accepted.map(version => [toRecordId(version), version.stamp])),
  };
  await GlobalContext.write(variable(), own.stamps);
}

/** The versions that the cloud has accepted since the last full sync. */
export async function listAccepted(): Promise<Version[]> {
  const { stamps = {} } = await read();
  return Object.entries(stamps).map(([id, stamp]) => ({ ...fromRecordId(id), stamp }));
}

/** Call this after a full sync, with the versions that were accepted before it. */
export async function forgetAccepted(versions: Version[]): Promise<void> {
  const own = await read();
  const stamps = new Map(versions.map(version => [toRecordId(version), version.stamp]));
  const known = Object.entries(own.stamps ?? {});
  const left = known.filter(([id, stamp]) => stamps.get(id) !== stamp);
  if (left.length === known.length) return;
  own.stamps = Object.fromEntries(left);
  await GlobalContext.write(variable(), own.stamps);
}
