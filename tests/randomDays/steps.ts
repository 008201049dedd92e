/*
 * Holds what can happen on a random day: what the user does on the device in use, what happens to
 * its connection, and what the office or the cloud does meanwhile. A step usually opens an order,
 * tells the journal what will change and then lets the app change it, since the journal reports
 * versions that it doesn't expect. It answers the end of a sentence that begins with the device's
 * name, or undefined if there was nothing to do. The list at the end sets how often each step is
 * drawn.
 */
import { store } from '~/core/store';
import { findObstacle, startTime } from '~/features/orders/models/workSteps';
import { selectStatus } from '~/models/orders/status';
import { MobileStatuses } from '~/schema';
import { ADA, BOB } from '../plainBackEnd';
import { ASSIGNMENTS, type Day, settle } from './day';
import { allKinds, type Kind, kinds } from './kinds';

/** Answers what has happened. Undefined if the step isn't possible now. */
export type Step = (day: Day) => Promise<string | undefined>;

/**
 * Here the journal is told afterwards, because the app chooses the key. The record is found by its
 * value, which `draw` gives only once.
 */
const record: Step = async ({ chance, cloud, draw, journal, open, pick, read }) => {
  const id = await open();
  const kind = pick(allKinds);
  if (!id || !kind) return;
  const { field, write } = kinds[kind];
  const value = draw();
  await write(value);
  const [key = ''] = (await read(kind)).find(([, record]) => record[field] === value) ?? [];
  journal.write(`${kind} ${key}`, { [field]: value });
  // One record in twenty is refused from now on, until `accept` or the evening clears the list.
  if (chance(0.05)) cloud.refused.add(key);
  return `records ${kind} ${value} of ${id}${cloud.refused.has(key) ? ', which the cloud refuses' : ''}`;
};

/**
 * Attachments are left out, as their `write` always creates a new one. If the order has no record
 * of the kind, the step isn't possible.
 */
const change: Step = async ({ draw, journal, open, pick, read }) => {
  await open();
  const kind = pick(allKinds.filter(name => name !== 'Attachment')) as Kind;
  const [key, held] = pick(await read(kind)) ?? [];
  if (!key) return;
  const { field, write } = kinds[kind];
  const value = draw();
  journal.write(`${kind} ${key}`, { [field]: value });
  await write(value, key);
  return `changes ${kind} ${held?.[field]} to ${value}`;
};

const remove: Step = async ({ cloud, journal, open, pick, read }) => {
  await open();
  const kind = pick(allKinds) as Kind;
  const [key, held] = pick(await read(kind)) ?? [];
  // A deletion that the cloud refuses for long is given up.
  if (!key || cloud.refused.has(key)) return;
  // Without fields this notes a deletion, and the journal then reports any version that arrives
  // undeleted.
  journal.write(`${kind} ${key}`);
  await kinds[kind].remove(key);
  return `deletes ${kind} ${held?.[kinds[kind].field]}`;
};

const changeOrder: Step = async ({ chance, draw, journal, open }) => {
  if (!(await open())) return;
  const id = store.getState().orders.selectedId;
  const value = draw();
  const field = chance(0.5) ? 'Description' : 'PriorityId';
  journal.write(`WorkOrder ${id}`, { [field]: value });
  // The journal uses the stored name of the field, the store one without `Id`: `PriorityId`
  // becomes `Priority`, and `Description` stays as it is.
  await store.dispatch.orders.editOrder({ [field.replace('Id', '')]: value });
  return `gives the order ${id} the ${field} ${value}`;
};

const addTask: Step = async ({ assignmentOf, draw, journal, open }) => {
  const id = await open();
  if (!id) return;
  const Title = draw();
  const task = await store.dispatch.tasks.createTaskForOrder({ Duration: Date.now(), Title });
  journal.write(`WorkOrderTask ${task}`, { Title });
  // A new task changes two records. The assignment is read after the creation, when its list has
  // the new task.
  journal.write(`WorkOrderSchedulingAssignment ${id}`, { TaskIds: assignmentOf(id)?.TaskIds });
  return `adds the task ${Title} to ${id}`;
};

/**
 * The journal isn't told of the new records, as it takes in unknown ones when they first arrive.
 * `created` is what `compare` checks at the end.
 */
const createOrder: Step = async ({ chance, cloud, created, draw }) => {
  const title = draw();
  cloud.answersOrderIds = chance(0.5);
  const hasDirectProcessing = chance(0.5);
  const order = await store.dispatch.orders.createWorkOrder({
    Title: title,
    OrderTypeId: 'REPAIR',
    StartDate: Date.now(),
    images: [{ Description: `of order ${title}`, Data: btoa(title), Extension: 'png' }],
    hasDirectProcessing,
  });
  // The result comes in two shapes, which spell the task's fields differently. The task is kept
  // because `compare` finds the order's id in the cloud through it.
  const taskId =
    'workOrderTasks' in order ? order.workOrderTasks[0].taskId : order.WorkOrderTasks?.[0]?.TaskId;
  created.push({ title, taskId });
  return `creates the order ${title}${hasDirectProcessing ? ' itself' : ''}`;
};

const begin: Step = async ({ journal, open, setStatus }) => {
  const id = await open();
  if (!id || (await findObstacle())) return;
  const { IN_PROGRESS } = MobileStatuses;
  // The user may have begun on the other device, and may have ended there, too.
  const isBegun = selectStatus(store.getState(), id).status === IN_PROGRESS;
  // If the work is in progress already, only the time starts. No status is written then, so the
  // journal hears of none.
  await (isBegun ? startTime(IN_PROGRESS) : setStatus(id, IN_PROGRESS));
  // Work begun by this step is sure to go on, work found in progress is not. An entry that is
  // there already keeps its value in the second case, so beginning again here doesn't make sure
  // work unsure.
  if (!isBegun || !journal.page.begun.has(id)) journal.page.begun.set(id, !isBegun);
  return `begins ${id}`;
};

const pause: Step = async ({ journal, pause, pick }) => {
  // Only what was begun on this device can be picked. With nothing begun, the id is undefined and
  // so is the answer.
  const id = pick([...journal.page.begun.keys()]);
  return id && pause(id);
};

const sync: Step = async ({ blame, cloud, device }) => {
  await device.sync();
  await settle();
  const { isOnline, losesAnswers } = device.host;
  // Offline or without answers, unsent records are to be expected. Otherwise only refused ones may
  // remain, and they are known by the key after the blank: `Comment 42` is looked up as `42`.
  if (isOnline && !losesAnswers)
    for (const id of device.page.unsent)
      if (!cloud.refused.has(id.split(' ')[1] ?? '')) blame(`${id} has not been sent.`);
  return 'syncs';
};

/**
 * Both settings are drawn anew and independently, so the device ends up online with answers in 56
 * of 100 cases (0.7 times 0.8). If neither changes, nothing is logged.
 */
const connect: Step = async ({ chance, device: { host } }) => {
  const earlier = [host.isOnline, host.losesAnswers].join();
  host.setOnline(chance(0.7));
  host.losesAnswers = chance(0.2);
  if ([host.isOnline, host.losesAnswers].join() === earlier) return;
  return `is ${host.isOnline ? 'online' : 'offline'}${host.losesAnswers ? ', and gets no answers' : ''}`;
};

const restart: Step = async ({ device }) => {
  await device.start();
  return 'starts again';
};

const changeDevice: Step = async ({ device, devices, pick, use }) => {
  // The log names the device after the step, so the line is about the one that was taken out, not
  // the one put away.
  await use(pick(devices.filter(other => other !== device)) ?? device);
  return 'is taken out';
};

const correct: Step = async ({ chance, cloud, draw, journal, pick }) => {
  const found = [...journal.recordsOf(ADA), ...journal.recordsOf(BOB)];
  const { pool, key, record } = pick(found.filter(({ pool }) => pool in kinds || pool === 'WorkOrder')) ?? {};
  if (!pool) return;
  // `Title` isn't the input of any kind, so half of the corrections touch a field beside the
  // user's own, which a later change by the user must not undo. For an order the other half goes
  // to `Description`.
  const field = chance(0.5) ? 'Title' : (kinds[pool as Kind]?.field ?? 'Description');
  const value = draw();
  cloud.write(pool, { ...record, [field]: value });
  return `hasn't heard yet that the office gives ${pool} ${key} the ${field} ${value}`;
};

const reassign: Step = async ({ cloud, pick }) => {
  // Only the assignments of the morning change hands, not those of orders created during the day.
  const id = pick(ASSIGNMENTS) ?? '';
  const UserId = cloud.get('WorkOrderSchedulingAssignment', id)?.UserId === ADA ? BOB : ADA;
  cloud.write('WorkOrderSchedulingAssignment', { WorkOrderSchedulingAssignmentId: id, UserId });
  return `hasn't heard yet that ${id} is ${UserId}'s`;
};

const accept: Step = async ({ cloud }) => {
  if (!cloud.refused.size) return;
  cloud.refused.clear();
  return "hasn't heard yet that the cloud refuses nothing any more";
};

/** All steps, each with how often it comes. */
const weights: [Step, number][] = [
  [record, 8],
  [change, 6],
  [remove, 3],
  [changeOrder, 5],
  [addTask, 2],
  [createOrder, 1],
  [begin, 4],
  [pause, 3],
  [sync, 12],
  [connect, 6],
  [restart, 2],
  [changeDevice, 3],
  [correct, 8],
  [reassign, 3],
  [accept, 1],
];
/**
 * Each step is repeated by its weight, so that a plain pick is weighted: `sync` has 12 of 67
 * places, about 18 percent. Another order or weight gives other days for the same seeds.
 */
export const steps = weights.flatMap(([step, weight]) => Array.from({ length: weight }, () => step));
