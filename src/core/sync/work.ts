import { orThrow } from '../api';
import { changeVariables, GlobalContext } from '../globalContext';

/** Work that the cloud doesn't know yet: a queued order or the running timer. */
interface Work {
  userId?: string;
  workOrderTasks?: { taskId: string }[];
}

/**
 * Keeps the work of all other users aside until they log in again, and gives this user's work back. At a logout there
 * is no user, so all work is kept aside.
 */
export const handOverWork = (user?: string) =>
  changeVariables(async () => {
    // The timer comes first: a queue with many pictures may not fit on the disk.
    for (const key of ['timer', 'WorkOrders']) {
      await keepAside(key, user);
      if (user) await giveBack(key, user);
    }
  });

async function keepAside(key: string, user?: string) {
  const held = await read(key);
  const isOwn = ({ userId }: Work) => Boolean(user) && userId === user;
  const others = held.filter(work => !isOwn(work));
  if (user && !others.length) return;

  for (const owner of new Set(others.map(({ userId }) => userId))) {
    if (!owner) continue;
    const aside = `${key}~${owner}`;
    const own = others.filter(({ userId }) => userId === owner);
    await orThrow(GlobalContext.write(aside, merge(await read(aside), own)));
  }
  await write(key, held.filter(isOwn));
}

async function giveBack(key: string, user: string) {
  const aside = `${key}~${user}`;
  const kept = await read(aside);
  if (!kept.length) return;
  await write(key, merge(kept, await read(key)));
  await GlobalContext.clear(aside);
}

const read = async (key: string) => [(await GlobalContext.readOrThrow<Work | Work[]>(key)) ?? []].flat();

/** The timer is stored as a single object, the orders as a list. */
const write = (key: string, work: Work[]) =>
  orThrow(
    work.length ? GlobalContext.write(key, key === 'timer' ? work[0] : work) : GlobalContext.clear(key),
  );

/** Joins two lists. An order can be in both after an interrupted step, and there is only one timer. */
const merge = (older: Work[], newer: Work[]) => [
  ...older.filter(old => !newer.some(work => taskOf(work) === taskOf(old))),
  ...newer,
];

const taskOf = ({ workOrderTasks }: Work) => workOrderTasks?.[0]?.taskId;
