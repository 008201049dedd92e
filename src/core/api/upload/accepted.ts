import { perSession } from '~/platform';
import { EDataSource } from '~/schema';
import { GlobalContext } from '../../globalContext';
import { logFailure } from '../../log';
import { store } from '../../store';
import { fromRecordId, toRecordId } from '../places';
import { getStored } from '../read';
import { save } from '../save';
import { toSource } from '../stamp';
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

/** Adds what the cloud has accepted. Answers, and forgets, the changes that have to be sent once more. */
export async function addAccepted(accepted: Version[]): Promise<Version[]> {
  if (!accepted.length) return [];
  const own = await read();
  const overtaken = await findOvertaken(accepted);
  const stamps = { ...own.stamps };
  for (const version of overtaken) delete stamps[toRecordId(version)];
  for (const version of accepted) stamps[toRecordId(version)] = version.stamp;
  own.stamps = stamps;
  await GlobalContext.write(variable(), stamps);
  // A download may have brought them back as the cloud's, which aren't sent.
  for (const version of overtaken)
    await save([toSource(version, EDataSource.BACKEND, EDataSource.MOBILE)]).catch(failure =>
      logFailure('Cannot send a later change once more: ', failure),
    );
  return overtaken;
}

const isOfAsset = ({ poolname }: Version) => poolname === 'AssetUpdate';

/** Of two changes to the same asset the later one has to arrive last. This finds those that have arrived before an earlier one. */
async function findOvertaken(accepted: Version[]): Promise<Version[]> {
  const late = accepted.filter(isOfAsset);
  const isBefore =
    ({ stamp = 0 }: Version) =>
    (other: Version) =>
      (other.stamp ?? 0) < stamp;
  const known = late.length ? (await listAccepted()).filter(isOfAsset) : [];
  const later = known.filter(
    version => late.some(isBefore(version)) && !late.some(({ key }) => key === version.key),
  );
  if (!later.length) return [];
  const found = await getStored('AssetUpdate', { columns: ['AssetId'], deleted: true });
  const assetOf = ({ key }: Version) => found.get(key)?.AssetId;
  return later.filter(version =>
    late.filter(isBefore(version)).some(other => assetOf(other) === assetOf(version)),
  );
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
