import { getGlobalT } from '~/i18n';
import type { PoolName } from '~/schema';
import { dialogs } from '../dialogs';
import { changeVariables, GlobalContext } from '../globalContext';
import { store } from '../store';
import { get } from './read';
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

/**
 * Notes and tells what the cloud has refused. The records go up with every upload, but the user hears of each once, and
 * again only after an edit or for another reason.
 */
export async function tellRefused(refused: Refused[], accepted: UploadEntry[]): Promise<void> {
  const news = await changeVariables(async () => {
    const known = await read();
    const left = { ...known };
    for (const entry of accepted) delete left[idOf(entry)];
    for (const entry of refused) left[idOf(entry)] = stampOf(JSON.parse(entry.data)) + entry.reason;
    if (JSON.stringify(left) !== JSON.stringify(known)) await GlobalContext.write(variable(), left);
    return refused.filter(entry => known[idOf(entry)] !== left[idOf(entry)]);
  });
  if (!news.length) return;
  const lines = await Promise.all(news.map(async entry => `${await nameOf(entry)}: ${entry.reason}`));
  const title = getGlobalT()('commons:error');
  dialogs.showModal({ title, showClose: true, children: lines.join('\n') });
}

/** What the user knows the record by: its own title or text, else that of its order. */
async function nameOf({ poolname, data }: UploadEntry): Promise<string> {
  const { Title, Subject, Text, Description, Message, OrderId, ObjectId } = JSON.parse(data);
  const own = Title || Subject || Text || Description || Message;
  if (own) return own;
  const order = await get('WorkOrder', OrderId || ObjectId || '');
  return order?.Title || poolname.replace(/(?<=[a-z])(?=[A-Z])/g, ' ');
}

/** Answers a test whether the cloud has refused a record as it now stands. It goes up with each upload all the same. */
export async function readRefusalTest() {
  const known = await read();
  return (poolname: PoolName, key: string, record: Parameters<typeof stampOf>[0]) =>
    Boolean(known[idOf({ poolname, key })]?.startsWith(stampOf(record)));
}
