import { getGlobalT, type TextKey } from '~/i18n';
import type { StoredRecord } from '~/platform';
import type { PoolName } from '~/schema';
import { dialogs } from '../dialogs';
import { changeVariables, GlobalContext } from '../globalContext';
import { generateKey } from '../labels';
import { logFailure } from '../log';
import { store } from '../store';
import { bringBack } from './beforeEdit';
import { get, getOrThrow } from './read';
import { KEPT, sourceOf, timeStampOf } from './stamp';
import { readTitles } from './titles';
import type { Version } from './unsent';
import type { SentPool } from './writtenPools';

/** A record that the cloud has refused, and the reason. */
export interface Refused extends Version {
  reason: string;
  /** The record without the content of a picture. */
  record: StoredRecord;
}

/** The host's variable with the refused versions. It holds the stamp and the reason of each, by pool and key. */
const variable = () => `refused~${store.getState().app.user.Email}`;
const read = async () => (await GlobalContext.read<Record<string, string>>(variable())) ?? {};

const idOf = ({ poolname, key }: Version) => `${poolname} ${key}`;
const toText = (stamp?: number) => `${stamp} `;

/**
 * Remembers the refused records and tells the user about them. They are sent again with every upload, but the user is
 * told only once, and again after an edit or for another reason.
 */
export async function tellRefused(answered: Refused[], accepted: Version[]): Promise<void> {
  const fates = await Promise.all(answered.map(findFate));
  const refused = answered.filter((_, index) => fates[index] === 'refused');
  const over = answered.filter((_, index) => fates[index] === 'over');
  const news = await changeVariables(async () => {
    const known = await read();
    const next = { ...known };
    for (const entry of accepted) delete next[idOf(entry)];
    for (const entry of refused) next[idOf(entry)] = toText(entry.stamp) + entry.reason;
    if (JSON.stringify(next) !== JSON.stringify(known)) await GlobalContext.write(variable(), next);
    return refused.filter(entry => known[idOf(entry)] !== next[idOf(entry)]);
  });
  await bringBack(refused, accepted, over).catch(cause =>
    logFailure('Cannot bring back a refused record: ', cause),
  );
  if (!news.length) return;
  const children = (await describe(news)).join('\n');
  dialogs.showModal({ title: getGlobalT()('commons:error'), showClose: true, children });
}

/**
 * The status and the assignment of an order that the office has taken away wait as long as the order is kept: the user has
 * been told, and the office may still give it back. Once the order is gone, the change of its assignment is over: it only
 * consists of added tasks, and those have arrived.
 */
async function findFate({ poolname, record }: Refused): Promise<'refused' | 'waits' | 'over'> {
  const isAssignment = poolname === 'WorkOrderSchedulingAssignment';
  if (!isAssignment && poolname !== 'Status') return 'refused';
  // After a failed read the change stays, and the user hears of it.
  const order = await getOrThrow('WorkOrder', String(record.OrderId)).catch(() => record);
  if (!order && isAssignment) return 'over';
  return sourceOf(order) === KEPT ? 'waits' : 'refused';
}

/** What the records of each pool are called on the screen, if there is a word for them. */
const names: Record<SentPool, TextKey | undefined> & { [Pool in PoolName]?: TextKey } = {
  AssetUpdate: 'cards:assets.fields.asset',
  Attachment: 'cards:images.title',
  CheckListData: 'cards:checklists.title',
  Comment: 'cards:comments.title',
  ComponentExchange: 'cards:products.title',
  DeviceReplacement: 'cards:deviceReplacement.installation',
  FollowUpTask: 'cards:followUpTask.title',
  MeasuringDocument: 'components:Drawer.meterReading',
  Message: undefined,
  NotificationMessage: undefined,
  ObjectRelation: undefined,
  ProductConfirmation: 'cards:products.title',
  SmartFormData: 'components:SmartFormCard.title',
  Status: 'commons:status',
  Ticket: 'cards:services.title',
  TimeConfirmation: 'cards:times.title',
  WorkOrder: 'commons:workOrder',
  WorkOrderSchedulingAssignment: 'commons:workOrder',
  WorkOrderTask: 'cards:tasks.title',
  WorkOrderUpdate: undefined,
};

/** A line for each order and reason, with what wasn't accepted: "Mend the pump (Status, Comments): …" */
async function describe(refused: Refused[]): Promise<string[]> {
  const t = getGlobalT();
  const titles = await readTitles();
  const lines = new Map<string, { title: string; reason: string; kinds: Set<string> }>();
  for (const { poolname, key, record, reason } of refused) {
    const given = record as Record<string, string | undefined>;
    const { OrderId, ObjectId, WorkOrderSchedulingAssignmentId = '' } = given;
    const id = OrderId || ObjectId || key;
    const title =
      (await get('WorkOrder', id))?.Title ||
      // The order may have left the device, and a picture may only name the question that it answers.
      titles[id] ||
      titles[WorkOrderSchedulingAssignmentId] ||
      given.Title ||
      given.Subject ||
      given.Text ||
      (await get('Ticket', id))?.Title ||
      generateKey(id);
    const line = lines.get(`${title} ${reason}`) ?? { title, reason, kinds: new Set() };
    const name = names[poolname];
    if (name) line.kinds.add(t(name));
    lines.set(`${title} ${reason}`, line);
  }
  return Array.from(lines.values(), ({ title, reason, kinds }) =>
    kinds.size ? `${title} (${[...kinds].join(', ')}): ${reason}` : `${title}: ${reason}`,
  );
}

/** Answers a function that tells whether the cloud has refused the present version of a record. */
export async function readRefusalTest() {
  const known = await read();
  return (poolname: PoolName, key: string, record: object) =>
    Boolean(known[idOf({ poolname, key })]?.startsWith(toText(timeStampOf(record))));
}
