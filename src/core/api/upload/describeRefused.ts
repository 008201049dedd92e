import { getGlobalT, type TextKey } from '~/i18n';
import { perSession } from '~/platform';
import type { PoolName, SentPool } from '~/schema';
import { generateKey, getNumberedTitle } from '../../labels';
import { get } from '../read';
import { withoutMoments, withoutNumbers } from './reasons';
import type { Refused } from './refused';
import { readTitles } from './titles';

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
  // The user can only add tasks to it.
  WorkOrderSchedulingAssignment: 'cards:tasks.title',
  WorkOrderTask: 'cards:tasks.title',
  WorkOrderUpdate: undefined,
};

/** When the user has heard of each reason, and of each order and reason. */
const told = perSession(() => new Map<string, number>());

/**
 * A line for each order and reason, with what wasn't accepted: "Mend the pump (Status, Comments): …" If the cloud names no records, it
 * takes some syncs to find all that belongs to a closed order. So there is no further line about those that were written before the
 * user has heard of it, though the reason may have a time in it. If the cloud names them, that only holds for the same kind and the very
 * same reason. `all` are also those of which the user has heard before.
 */
export async function describeRefused(refused: Refused[], all = refused): Promise<string[]> {
  const t = getGlobalT();
  const known = told();
  const before = new Map(known);
  // If the cloud gives a reason once more with the same number, that is no time.
  const steady = new Set(all.flatMap(({ reason }) => (before.has(reason) ? withoutNumbers(reason) : [])));
  const titles = await readTitles();
  const lines = new Map<string, { title: string; reason: string; kinds: Set<string> }>();
  for (const { poolname, key, stamp = 0, record, reason, isUnnamed } of refused) {
    const given = record as Record<string, string | undefined>;
    const { OrderId, ObjectId, ObjectType, WorkOrderSchedulingAssignmentId = '' } = given;
    const id = OrderId || ObjectId || key;
    // An order can have the same id.
    const isOfTicket = ObjectType === 'Ticket' || (poolname === 'Ticket' && id === key);
    const order = isOfTicket ? undefined : await get('WorkOrder', id);
    const ticket = order ? undefined : await get('Ticket', id);
    const title =
      (order && getNumberedTitle(id, order)) ||
      // The order may have left the device, and a picture may only name the question that it answers.
      (!isOfTicket && titles[id]) ||
      titles[WorkOrderSchedulingAssignmentId] ||
      (ticket && getNumberedTitle(id, ticket)) ||
      given.Title ||
      given.Subject ||
      given.Text ||
      generateKey(id);
    const name = names[poolname];
    const kind = name ? t(name) : '';
    // "Part 11 is out of stock" and "Part 12 is out of stock" are two pieces of news.
    const news = `${title} ${withoutMoments(reason)}`;
    const own = `${news} ${kind}`;
    const plain = withoutNumbers(reason);
    const heard = isUnnamed ? [news, ...(steady.has(plain) ? [] : [`${title} ${plain}`])] : [own];
    if (heard.some(about => stamp < (before.get(about) ?? 0))) continue;
    for (const about of [reason, news, own, ...heard]) known.set(about, Date.now());
    const line = lines.get(news) ?? { title, reason, kinds: new Set() };
    if (kind) line.kinds.add(kind);
    lines.set(news, line);
  }
  return Array.from(lines.values(), ({ title, reason, kinds }) =>
    kinds.size ? `${title} (${[...kinds].join(', ')}): ${reason}` : `${title}: ${reason}`,
  );
}
