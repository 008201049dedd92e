import type { StoredRecord } from '~/platform';
import { EDataSource, type PoolName } from '~/schema';
import { GlobalContext } from '../globalContext';
import { store } from '../store';
import { getStored } from './read';
import { type Change, save, variableOf } from './save';
import { sourceOf, timeStampOf } from './stamp';
import type { Version } from './unsent';

/** The cloud's versions of records that the user has changed since, by pool and key. */
type Versions = Record<string, StoredRecord | undefined>;

const variable = () => `before~${store.getState().app.user.Email}`;

const idOf = ({ poolname, key }: Version) => `${poolname} ${key}`;

/**
 * Keeps the cloud's version of a record. Store this together with a change that the office can refuse because it has
 * closed the record: then that version comes back, or the refused one would stay on the device for good. `change` makes the
 * part of the edit that the user has to see also after a refusal.
 */
export function keepVersion<Stored extends object>(
  poolname: PoolName,
  key: string,
  held?: Stored,
  change?: (version: Stored) => Stored,
): Change[] {
  const id = idOf({ poolname, key });
  const isEdited = !held || sourceOf(held) === EDataSource.MOBILE;
  if (isEdited && !change) return [];
  const keep = (versions?: Versions) => {
    const version = (isEdited ? versions?.[id] : held) as Stored | undefined;
    return version && { ...versions, [id]: (change ? change(version) : version) as StoredRecord };
  };
  return [variableOf<Versions | undefined>(variable(), versions => keep(versions) ?? versions)];
}

/**
 * Brings back the kept versions of refused records, removes those that are `over`, and forgets the versions of accepted
 * ones. If the user has changed one again since it was sent, the next version can still be refused.
 */
export async function bringBack(refused: Version[], accepted: Version[], over: Version[]): Promise<void> {
  const versions = (await GlobalContext.read<Versions>(variable())) ?? {};
  const isKept = (entry: Version) => Boolean(versions[idOf(entry)]);
  const settled = accepted.filter(isKept).map(async entry => {
    const present = await getStored(entry.poolname, entry.key);
    return timeStampOf(present) === entry.stamp ? [entry] : [];
  });
  const back = refused.filter(isKept);
  const answered = [...back, ...over, ...(await Promise.all(settled)).flat()].map(idOf);
  if (!answered.length) return;
  const toChange = ({ poolname: pool, key, stamp }: Version, version?: StoredRecord): Change => ({
    place: { pool, key },
    // The user may have changed it again.
    apply: held => (timeStampOf(held as object) === stamp ? version : held),
  });
  const forget = (held: Versions = {}): Versions =>
    Object.fromEntries(Object.entries(held).filter(([id]) => !answered.includes(id)));
  await save([
    ...back.map(entry => toChange(entry, versions[idOf(entry)])),
    ...over.map(entry => toChange(entry)),
    variableOf(variable(), forget),
  ]);
}
