/*
 * Plays a whole day from a seed and throws as soon as something is wrong. `runDay` draws step
 * after step, and `take` runs each one, lets the app settle and looks at the faults that the
 * journal, the dialogs and the step itself have gathered. In the evening both devices go online,
 * end their work and sync, and only then is each compared with the cloud.
 */
import { isDeepStrictEqual } from 'node:util';
import { vi } from 'vitest';
import { getStored } from '~/core/api';
import { store } from '~/core/store';
import { setSelection } from '~/models/orders/selection';
import { RelevantPoolNamesArray } from '~/schema';
import { ADA } from '../plainBackEnd';
import { beginDay, type Day, settle } from './day';
import { type Step, steps } from './steps';

/** Takes a step, and throws with the last ones if something is wrong after it. */
async function take(day: Day, step: Step) {
  const { assignmentOf, blame, hasOwnTimes, hasTimer, journal, log, passTime, random } = day;
  passTime(random() * 15);
  // A failed step becomes a fault like the others, so that its stack is reported together with the
  // log. It leaves `done` undefined, and no line is logged for it.
  const done = await step(day).catch(failure => blame(failure.stack));
  await settle();
  if (done) log.push(`The ${day.device.name} ${done}.`);
  // Work that the other device may have ended is listed with false and isn't checked.
  for (const [id, isSure] of journal.page.begun) {
    const { wosaId, endedAt } = store.getState().time;
    if (isSure && !assignmentOf(id)) blame(`${id} has left the device.`);
    else if (isSure && hasTimer && (wosaId !== id || endedAt)) blame(`The timer of ${id} has ended.`);
  }
  if (!journal.faults.length) return;
  const about = `${hasTimer ? 'With' : 'Without'} a timer, ${hasOwnTimes ? 'with' : 'without'} times of the cloud`;
  throw new Error([about, ...log.slice(-30), '', ...journal.faults].join('\n'));
}

const leaveOrders: Step = async ({ device }) => {
  setSelection();
  await device.sync();
  return 'syncs without an open order';
};

/** Nothing may be left to be sent, and the device must have just what the cloud has. */
const compare: Step = async ({ blame, cloud, created, device, journal }) => {
  // What was sent earlier is taken out and dropped, so that the second call only tells what this
  // sync has sent.
  cloud.takeSent();
  await device.sync();
  for (const id of cloud.takeSent()) blame(`${id} is still sent.`);
  for (const id of device.page.unsent) blame(`${id} has never arrived.`);
  for (const { title, taskId = '' } of created) {
    const id = cloud.get('WorkOrderTask', taskId)?.OrderId;
    // The record is compared with a copy of itself in which two fields are set. They are equal
    // only if both fields had these values already, whatever else the record holds.
    const isOfOrder = (record: object) =>
      isDeepStrictEqual({ ...record, Description: `of order ${title}`, ObjectId: id }, record);
    if (!id || !journal.arrived.some(isOfOrder))
      blame(`The order ${title} or its picture has never arrived.`);
  }
  for (const pool of [...RelevantPoolNamesArray, 'ProductStock'] as const) {
    const held = Object.fromEntries(await getStored(pool, { deleted: true }));
    const own = journal.recordsOf(ADA).filter(entry => entry.pool === pool);
    const expected = Object.fromEntries(own.map(({ key, record }) => [key, record]));
    // The keys of both sides are needed: a record that only one side has is compared with
    // undefined and reported.
    for (const key of Object.keys({ ...held, ...expected }))
      if (!isDeepStrictEqual(held[key], expected[key]))
        blame(`${pool} ${key} is ${JSON.stringify(held[key])} in place of ${JSON.stringify(expected[key])}.`);
  }
  return 'is compared with the cloud';
};

/**
 * Runs Ada's random day with two devices, which is always the same for a seed. It ends when both are online and have synced twice.
 */
export async function runDay(seed: number) {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-03-05T08:00') });
  const day = await beginDay(seed);
  const { cloud, devices, pause, pick, random, use } = day;
  try {
    // This takes 40 to 80 steps, and those that aren't possible count as well. A draw of 0.26
    // gives 50.4, which makes 51 steps.
    for (let left = 40 + random() * 40; left > 0; left--) await take(day, pick(steps) as Step);
    cloud.refused.clear();
    // The second round brings the phone what the tablet has sent in the first.
    for (const device of [...devices, ...devices]) {
      await take(day, async () => {
        device.host.losesAnswers = false;
        device.host.setOnline(true);
        await use(device);
        return 'is taken out in the evening, online';
      });
      // `pause` deletes the id from the map during this loop, which a map's iterator allows.
      for (const id of device.page.begun.keys()) await take(day, () => pause(id));
      await take(day, leaveOrders);
    }
    for (const device of devices) {
      await use(device);
      await take(day, compare);
    }
  } finally {
    // The devices are stopped after a failure, too, and before the real date comes back.
    for (const device of devices) await device.stop();
    vi.useRealTimers();
  }
}
