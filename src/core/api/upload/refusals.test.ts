import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { schema } from '~/schema';
import { ADA, startPlainCloud, startPlainDevice } from '~tests/plainBackEnd';
import type { Upload } from '~tests/plainBackEnd/cloud';
import { createRandom, readSeeds } from '~tests/random';
import { registerDialogs } from '../../dialogs';
import { editRecord } from '..';

const WORK = ['Comment', 'ProductConfirmation', 'CheckListData', 'Attachment', 'Status'] as const;

/** A record that the device has written. */
interface Written {
  order: string;
  /** Why the cloud never accepts it. */
  fault?: string;
  /** Why the cloud has refused it so far. */
  reasons: Set<string>;
  arrivals: number;
}

/**
 * Lets Ada work for some days, on two orders a day. Some of them she has created herself. The office closes others for good, locks some
 * for a while, never accepts some parts, and is sometimes away. Answers what has gone wrong.
 *
 * The cloud can name the records that it refuses, or refuse the whole call. It can also refuse what comes before its order.
 */
async function play(seed: number, isNaming: boolean, knowsOrders: boolean): Promise<string[]> {
  const random = createRandom(seed);
  const chance = (part: number) => random() < part;
  const pass = (minutes: number) => void vi.setSystemTime(Date.now() + minutes * 60_000);
  const written = new Map<string, Written>();
  const lockedUntil = new Map<string, number>();
  let awayUntil = 0;
  const told: string[] = [];
  const faults: string[] = [];

  const cloud = startPlainCloud();
  const { answer } = cloud;
  function findReason(key: string, call: Upload[]): string | undefined {
    const { order = '', fault } = written.get(key) ?? {};
    if (Date.now() < awayUntil) return 'The office is away.';
    if (Date.now() < (lockedUntil.get(order) ?? 0)) return 'The order is locked.';
    const isKnown = !knowsOrders || cloud.get('WorkOrder', order) || call.some(other => other.key === order);
    if (fault || isKnown) return fault;
    // If the cloud names nothing, the order can be in a refused call just before. Both then come once more at once.
    if (isNaming) faults.push(`${key} has come before its order.`);
    return 'The order is unknown.';
  }
  cloud.answer = (user, name, payload) => {
    if (name !== 'create-update-bo') return answer(user, name, payload);
    const call = payload as Upload[];
    const refused = call.flatMap(({ poolname, key }) => {
      const message = findReason(key, call);
      return message ? { poolname, key, message } : [];
    });
    const [first] = refused;
    for (const { key, message } of isNaming ? refused : refused.slice(0, 1))
      written.get(key)?.reasons.add(message);
    if (first && !isNaming) return { status: 400, message: first.message };
    const accepted = call.filter(({ key }) => !refused.some(other => other.key === key));
    for (const { key } of accepted) {
      const entry = written.get(key);
      if (entry && ++entry.arrivals > 1) faults.push(`${key} has come twice.`);
    }
    answer(user, name, accepted);
    return first ? { status: 400, data: { refused } } : { status: 200 };
  };
  const device = await startPlainDevice(cloud);
  registerDialogs({ showModal: ({ children }) => void told.push(...children.split('\n')) });

  async function write(
    pool: (typeof WORK)[number] | 'WorkOrder',
    key: string,
    order: string,
    fault?: string,
  ) {
    pass(2);
    written.set(key, { order, fault, reasons: new Set(), arrivals: 0 });
    const work = { ObjectId: order, WorkOrderSchedulingAssignmentId: `${order}-ada` };
    await editRecord(pool, key, {
      [schema[pool].key]: key,
      ...(pool === 'WorkOrder' ? { Title: order } : work),
    });
  }
  async function visit(order: string) {
    const id = `${order}-ada`;
    cloud.write('WorkOrderSchedulingAssignment', {
      WorkOrderSchedulingAssignmentId: id,
      OrderId: order,
      UserId: ADA,
    });
    const isNew = chance(0.4);
    if (isNew) await write('WorkOrder', order, order);
    else cloud.write('WorkOrder', { OrderId: order, Title: order });
    const isClosed = !isNew && chance(0.3);
    if (chance(0.3)) lockedUntil.set(order, Date.now() + 20 * 60_000);
    for (const half of [1, 2]) {
      // She edits it after others were written that need it.
      if (isNew && half === 2 && chance(0.5)) await write('WorkOrder', order, order);
      if (chance(0.3)) awayUntil = Date.now() + 20 * 60_000;
      for (const pool of WORK) {
        const isMissing = pool === 'ProductConfirmation' && chance(0.3);
        const fault = isMissing ? `Part ${written.size} is out of stock.` : undefined;
        await write(pool, `${order} ${pool} ${half}`, order, isClosed ? 'The order is closed.' : fault);
      }
      if (chance(0.7)) await device.sync();
    }
    pass(60);
  }

  for (const day of [1, 2, 3, 4]) for (const part of ['morning', 'evening']) await visit(`${part} ${day}`);
  for (const time of [1, 2, 3, 4, 5, 6]) {
    pass(120);
    await write('Comment', `later ${time}`, 'pump');
    await device.sync();
  }
  await device.stop();
  for (const [key, { order, fault, reasons, arrivals }] of written) {
    // Of a call that is refused as a whole, the user only hears the first reason.
    const isTold = [...(isNaming ? [fault] : reasons)].some(reason =>
      told.some(line => line.startsWith(order) && line.endsWith(`: ${reason}`)),
    );
    if (fault && !isTold) faults.push(`Ada hasn't heard of ${key}: ${fault}`);
    if (!fault && !arrivals) faults.push(`${key} has never come.`);
  }
  return faults;
}

beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'] }));
afterEach(() => void vi.useRealTimers());

it.each([
  ['names what it refuses', true, false],
  ['names what it refuses, and knows orders', true, true],
  ['refuses whole calls', false, false],
  ['refuses whole calls, and knows orders', false, true],
])('all good records arrive, and the user hears of all others (the cloud %s)', async (_, ...company) => {
  for (const seed of readSeeds('1-3')) expect([seed, ...(await play(seed, ...company))]).toEqual([seed]);
});
