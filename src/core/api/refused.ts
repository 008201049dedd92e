import { getGlobalT } from '~/i18n';
import type { PoolName } from '~/schema';
import { dialogs } from '../dialogs';
import { changeVariables, GlobalContext } from '../globalContext';
import { store } from '../store';
import { get } from './read';
import type { UploadEntry } from './upload';

/** A record that the cloud has refused, and the reason. */
export interface Refused extends UploadEntry {
  reason: string;
}

/** The host's variable with the refused versions. It holds the stamp and the reason of each, by pool and key. */
const variable = () => `refused~${store.getState().app.user.Email}`;
const read = async () => (await GlobalContext.read<Record<string, string>>(variable())) ?? {};

const idOf = ({ poolname, key }: Pick<UploadEntry, 'poolname' | 'key'>) => `${poolname} ${key}`;
const stampOf = (record: { ChangeControl?: { TimeStamp?: number } }) => `${record.ChangeControl?.TimeStamp} `;

/**
 * Remembers the refused records and tells the user about them. They are sent again with every upload, but the user is
 * told only once, and again after an edit or for another reason.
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

/** A name by which the user recognises the record: its own title or text, or the title of its order. */
async function nameOf({ poolname, data }: UploadEntry): Promise<string> {
  const { Title, Subject, Text, Description, Message, OrderId, ObjectId } = JSON.parse(data);
  const own = Title || Subject || Text || Description || Message;
  if (own) return own;
  const order = await get('WorkOrder', OrderId || ObjectId || '');
  return order?.Title || poolname.replace(/(?<=[a-z])(?=[A-Z])/g, ' ');
}

/** Answers a function that tells whether the cloud has refused the present version of a record. */
export async function readRefusalTest() {
  const known = await read();
  return (poolname: PoolName, key: string, record: Parameters<typeof stampOf>[0]) =>
    Boolean(known[idOf({ poolname, key })]?.startsWith(stampOf(record)));
}
