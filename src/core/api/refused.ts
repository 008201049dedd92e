import type { PoolName } from '~/schema';
import { changeVariables, GlobalContext } from '../globalContext';
import { store } from '../store';
import type { UploadEntry } from './upload';

/** A record that the cloud didn't take, and why. */
export interface Refused extends UploadEntry {
  reason: string;
}

/** Which versions the cloud has refused: by pool and key their stamps, with the reasons. It outlives a restart. */
const variable = () => `refused~${store.getState().app.user.Email}`;
const read = async () => (await GlobalContext.read<Record<string, string>>(variable())) ?? {};

const idOf = ({ poolname, key }: Pick<UploadEntry, 'poolname' | 'key'>) => `${poolname} ${key}`;
const stampOf = (record: { ChangeControl?: { TimeStamp?: number } }) => `${record.ChangeControl?.TimeStamp} `;

export const noteRefused = (refused: Refused[], accepted: UploadEntry[]): Promise<void> =>
  changeVariables(async () => {
    const known = await read();
    const left = { ...known };
    for (const entry of accepted) delete left[idOf(entry)];
    for (const entry of refused) left[idOf(entry)] = stampOf(JSON.parse(entry.data)) + entry.reason;
    if (JSON.stringify(left) !== JSON.stringify(known)) await GlobalContext.write(variable(), left);
  });

/** Answers a test whether the cloud has refused a record as it now stands. It goes up with each upload all the same. */
export async function readRefusalTest() {
  const known = await read();
  return (poolname: PoolName, key: string, record: Parameters<typeof stampOf>[0]) =>
    Boolean(known[idOf({ poolname, key })]?.startsWith(stampOf(record)));
}
