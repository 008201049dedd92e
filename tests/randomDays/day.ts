/*
 * Sets up one random day for a test: a plain cloud with a few orders, a journal that checks its
 * traffic, two devices of the same user, and the `day` object that is handed to every step. All
 * chance comes from one seeded generator, so the same calls in the same order give the same day.
 * The journal is put around the cloud before a device starts, because even the first download has
 * to be noted. From then on the device in use and the journal's current page must change together,
 * which `day.use` sees to.
 */
import { vi } from 'vitest';
import { Api } from '~/core/api';
import { registerDialogs } from '~/core/dialogs';
import { distinct } from '~/core/helpers/lists';
import { store } from '~/core/store';
import { captureTime, changeStatus } from '~/features/orders/models/workSteps';
import { getGlobalT } from '~/i18n';
import { setSelection } from '~/models/orders/selection';
import { selectStatus } from '~/models/orders/status';
import type { StoredRecord } from '~/platform';
import { MobileStatuses } from '~/schema';
import { ADA, startPlainCloud, startPlainDevice } from '../plainBackEnd';
import { createRandom } from '../random';
import { keepJournal } from './journal';
import type { Kind } from './kinds';

const { IN_PROGRESS, PAUSED } = MobileStatuses;

/** What Ada has to do in the morning, each with its order. Of one order she has two parts. */
const orderOf = { 'pump-ada': 'pump', 'lamp-ada': 'lamp', 'door-ada': 'door', 'lock-ada': 'door' };
/**
 * The four assignments belong to only three orders, as `door-ada` and `lock-ada` share `door`.
 */
export const ASSIGNMENTS = Object.keys(orderOf);

/** Lets the app end what it does in the background. */
export async function settle() {
  // These timeouts need the real `setTimeout`, so a test may fake the date but not the timers, or
  // this would wait forever.
  for (let turn = 0; turn < 3; turn++) await new Promise(resolve => setTimeout(resolve));
}

export type Day = Awaited<ReturnType<typeof beginDay>>;

/**
 * Builds the cloud's records from `orderOf`: one order for each distinct value, but one task and
 * one assignment for each key. So `lock-ada` gets the task `lock-ada-0010` of the order `door`.
 */
function startCloud(hasTimer: boolean, hasOwnTimes: boolean) {
  const north = { OrganizationId: 'north' };
  const seal = { ProductId: 'SEAL', StorageLocation: 'VAN', Stock: 1000, ...north };
  return startPlainCloud(
    {
      MobileSettings: [{ MobileSettingsId: 'all', AutoTimeConfirmationCreation: { IsVisible: hasTimer } }],
      WorkOrder: distinct(Object.values(orderOf)).map(id => ({
        OrderId: id,
        OrderTypeId: 'REPAIR',
        Title: id,
        ...north,
      })),
      WorkOrderTask: Object.entries(orderOf).map(([id, OrderId]) => ({ TaskId: `${id}-0010`, OrderId })),
      WorkOrderSchedulingAssignment: Object.entries(orderOf).map(([id, OrderId]) => ({
        WorkOrderSchedulingAssignmentId: id,
        OrderId,
        UserId: ADA,
        TaskIds: [`${id}-0010`],
        ...north,
      })),
      Product: [{ ProductId: 'SEAL' }],
      ProductStock: [{ ProductStockId: 'seals', ...seal }],
    },
    { hasOwnTimes },
  );
}

/** Begins Ada's day with her phone and her tablet, and answers what its steps need. The test has to use fake dates. */
export async function beginDay(seed: number) {
  // Every draw moves this generator on. One more or one less anywhere changes all that follows for
  // the same seed.
  const random = createRandom(seed);
  const chance = (part: number) => random() < part;
  // The faked date stands still unless it is moved here. A part of a minute is fine: 0.01 gives
  // 600 milliseconds.
  const passTime = (minutes: number) => void vi.setSystemTime(Date.now() + minutes * 60_000);
  const hasTimer = chance(0.7);
  const hasOwnTimes = chance(0.5);

  const cloud = startCloud(hasTimer, hasOwnTimes);
  const { answer } = cloud;
  // Time passes before each answer, so that records written in successive calls don't bear the
  // same time. `keepJournal` then wraps this function in its own.
  cloud.answer = (...call) => {
    passTime(0.01);
    return answer(...call);
  };
  const journal = keepJournal(cloud);
  const blame = (fault: string) => void journal.faults.push(fault);
  /** What has happened so far. */
  const log: string[] = [];

  // The page has to be there before the device starts, since downloads are noted on the journal's
  // current page. The tablet is added last, so its page is the current one when the day begins, in
  // line with `day.device`.
  async function addDevice(name: string) {
    const page = journal.beginPage();
    const device = await startPlainDevice(cloud, ADA);
    page.isDeaf = () => device.host.losesAnswers;
    return { ...device, name, page };
  }
  const phone = await addDevice('phone');
  const tablet = await addDevice('tablet');

  /** Whether an order with this title is somebody else's, or a part of it. */
  function isAway(title: string) {
    // `journal.recordsOf` is the cloud's function from before the journal wrapped it, so asking
    // here doesn't count as a download. An order counts as away even if only one part is: with
    // `lock-ada` given to Bob, `door` is away although `door-ada` is still Ada's.
    const own = journal.recordsOf(ADA).map(({ record }) => record);
    const order = own.find(({ OrderId, Title }) => OrderId && Title === title);
    const parts = Object.entries(orderOf).filter(([, id]) => id === order?.OrderId);
    return !order || parts.some(([id]) => cloud.get('WorkOrderSchedulingAssignment', id)?.UserId !== ADA);
  }
  registerDialogs({
    showToast(kind, text) {
      // An error message is only a fault while the device is online, gets its answers and nothing
      // is refused. `day` is declared further down, which works because nothing is awaited until
      // then.
      const { isOnline, losesAnswers } = day.device.host;
      if (kind === 'error' && isOnline && !losesAnswers && !cloud.refused.size)
        blame(`Ada was told ${text}.`);
    },
    showModal({ title, children }) {
      log.push(`Ada was told about ${title}: ${children}`);
      // The message that an order was taken away must be true. Any other one needs something that
      // the cloud refuses.
      const isTakenAway = children === getGlobalT()('notifications:workOrder.takenAway');
      if (isTakenAway ? !isAway(title) : !cloud.refused.size) blame("That isn't true.");
    },
    showAlert: (title, text) => blame(`Ada was asked: ${title}: ${text}`),
  });

  const state = () => store.getState();
  const assignmentOf = (id: string) => state().workOrderSchedulingAssignment.byId[id];

  const day = {
    cloud,
    journal,
    log,
    blame,
    hasTimer,
    hasOwnTimes,
    devices: [phone, tablet],
    /** The one that Ada uses. */
    device: tablet,
    /** The orders that Ada has created, each with its title and its task. */
    created: [] as { title: string; taskId?: string }[],

    random,
    chance,
    passTime,
    // An empty list gives undefined, though the type doesn't say so, and still uses up a draw.
    // With four values, 0.6 picks the one at index 2.
    pick: <Value>(values: Value[]) => values[Math.floor(random() * values.length)],
    inputs: 0,
    /** An input that nobody has made before. */
    draw: () => String(++day.inputs),
    assignmentOf,

    // The page is changed before the start, or what the device downloads then would be noted for
    // the other one.
    async use(device: typeof tablet) {
      day.device = device;
      journal.page = device.page;
      await device.start();
    },

    /** Opens an order that the device shows, mostly one in work, and answers its assignment. */
    async open(id?: string) {
      const { orders, workOrderSchedulingAssignment } = state();
      const shown = Object.keys(workOrderSchedulingAssignment.byId).filter(
        one => orders.byId[assignmentOf(one)?.OrderId ?? ''],
      );
      // If none of the begun assignments is shown, all shown ones are candidates. The chance is
      // drawn even when an id is given, while the pick is not.
      const inWork = chance(0.5) ? shown.filter(one => journal.page.begun.has(one)) : [];
      const found = id ?? day.pick(inWork.length ? inWork : shown);
      setSelection(found);
      await store.dispatch.orders.loadOpen();
      return found;
    },

    /** The records of the open order. */
    async read(kind: Kind) {
      const { selectedId } = state().workOrderSchedulingAssignment;
      const query = { selection: 'WorkOrderSchedulingAssignmentId = ?', selectionArgs: [selectedId] };
      return [...((await Api.getOrThrow(kind, query)) as Map<string, StoredRecord>)];
    },

    /** Gives the open assignment a status. */
    async setStatus(id: string, MobileStatus: MobileStatuses) {
      // Tasks that the device doesn't hold are left out. For `door-ada` with its first task, the
      // journal hears of `Status door-ada` and `Status door-ada-0010`, before the app can send
      // either.
      const tasks = assignmentOf(id)?.TaskIds?.filter(task => state().tasks.byId[task]) ?? [];
      for (const key of [id, ...tasks])
        journal.writeStatus(`Status ${key}`, `WorkOrderSchedulingAssignment ${id}`, { MobileStatus });
      await changeStatus(MobileStatus);
    },

    // Ends the work on an assignment, if it is still in progress. Otherwise nothing is written,
    // and undefined keeps the step out of the log.
    async pause(id: string) {
      // This comes first and in any case: `take` checks the timer of what is listed here, and work
      // that was ended on the other device must leave the list, too.
      journal.page.begun.delete(id);
      if (selectStatus(state(), id).status !== IN_PROGRESS) return;
      await day.open(id);
      await captureTime(async () => true);
      await day.setStatus(id, PAUSED);
      setSelection();
      return `pauses ${id}`;
    },
  };
  return day;
}
