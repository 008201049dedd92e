import { isDeepStrictEqual } from 'node:util';
import type { StoredRecord } from '~/platform';
import { type PoolName, schema } from '~/schema';
import type { PlainCloud } from '../plainBackEnd';

/** What a device must know, by what it was told and what its user has done. The app itself isn't asked. */
interface Page {
  /** Each record as the device has downloaded it last, with what the user has changed since. */
  known: Map<string, StoredRecord>;
  /** The records with changes that the cloud hasn't accepted yet, as far as the device was told. */
  unsent: Set<string>;
  /** All records that downloads have brought so far. */
  brought: Set<string>;
  /** Those of them that the cloud no longer sends. */
  gone: Set<string>;
  /** The statuses that the user has given to assignments that were gone, and when. If an assignment is given back, they are sent. */
  kept: Map<string, { assignment: string; changes: StoredRecord; at: number }>;
  /**
   * The assignments that the user has begun on this device and not left yet, each with whether the work surely goes on. That isn't
   * so once the cloud has got a status from the other device.
   */
  begun: Map<string, boolean>;
  /** Whether the answers to what the device sends get lost at the moment. */
  isDeaf: () => boolean;
}

const idOf = (pool: PoolName, record: StoredRecord) => `${pool} ${record[schema[pool].key]}`;
const stampOf = (record?: StoredRecord) =>
  (record?.ChangeControl ?? {}) as { Deleted?: string; TimeStamp?: number };

/**
 * Watches what travels between a cloud and its devices. A version may only arrive if the user has changed the record since the
 * cloud has accepted the last one, and it may only differ from what the device has downloaded in what the user has changed. So
 * nothing is sent twice, and nobody undoes what others have corrected before.
 */
export function keepJournal(cloud: PlainCloud) {
  const { answer, recordsOf } = cloud;
  const pages: Page[] = [];
  const journal = {
    /** The page of the device that runs. */
    page: {} as Page,
    faults: [] as string[],
    /** All versions that have arrived. */
    arrived: [] as StoredRecord[],
    /** What a device of this user should have. */
    recordsOf,

    beginPage(): Page {
      const [known, kept, begun] = [new Map(), new Map(), new Map()];
      const [unsent, brought, gone] = [new Set<string>(), new Set<string>(), new Set<string>()];
      journal.page = { known, unsent, brought, gone, kept, begun, isDeaf: () => false };
      pages.push(journal.page);
      return journal.page;
    },
    /** Call this before the user changes these fields of a record. Without fields the user deletes it. */
    write(id: string, changes?: StoredRecord) {
      const { known, unsent } = journal.page;
      if (changes) known.set(id, { ...known.get(id), ...changes });
      else known.delete(id);
      unsent.add(id);
    },
    /** The same for a status of an assignment. If that is gone, the status only stays on the device. */
    writeStatus(id: string, assignment: string, changes: StoredRecord) {
      const { gone, kept, unsent } = journal.page;
      if (!gone.has(assignment)) return journal.write(id, changes);
      kept.set(id, { assignment, changes, at: Date.now() });
      unsent.delete(id);
    },
  };

  function receive(id: string, record: StoredRecord, isAccepted: boolean) {
    const { isDeaf, known, unsent } = journal.page;
    journal.arrived.push(record);
    // The app also creates records that the user doesn't see, such as the statuses of a new order.
    if (!known.has(id) && !unsent.has(id)) journal.write(id, record);
    const { ChangeControl, ...expected } = known.get(id) ?? {};
    if (!unsent.has(id)) journal.faults.push(`${id} was sent without a new change.`);
    else if ((stampOf(record).Deleted === 'X') === known.has(id))
      journal.faults.push(`${id} came ${known.has(id) ? 'as deleted' : 'in place of its deletion'}.`);
    else
      for (const [field, value] of Object.entries(expected))
        if (!isDeepStrictEqual(record[field], value))
          journal.faults.push(`${id} came with the ${field} ${record[field]} in place of ${value}.`);
    if (isAccepted && !isDeaf()) unsent.delete(id);
    const assignment = String(record.WorkOrderSchedulingAssignmentId);
    for (const page of pages)
      if (id === `Status ${assignment}` && page !== journal.page && page.begun.has(assignment))
        page.begun.set(assignment, false);
  }

  cloud.answer = (user, name, payload) => {
    const given = answer(user, name, payload);
    const isAccepted = given.status < 300;
    if (name === 'write-work-orders-mobile')
      receive(`new order ${(payload as { title: string }).title}`, {}, isAccepted);
    if (name === 'create-update-bo')
      for (const { poolname, data } of payload as { poolname: PoolName; data: string }[])
        receive(idOf(poolname, JSON.parse(data)), JSON.parse(data), isAccepted);
    return given;
  };

  cloud.recordsOf = user => {
    const sent = recordsOf(user);
    const { page } = journal;
    const present = new Set(sent.map(({ pool, record }) => idOf(pool, record)));
    for (const id of page.brought) {
      // The device keeps an assignment to which the user has just added a task. Then only a missing order tells that it is gone.
      const told = page.unsent.has(id) ? `WorkOrder ${page.known.get(id)?.OrderId}` : id;
      if (!present.has(told)) page.gone.add(id);
    }
    for (const id of present) {
      page.brought.add(id);
      page.gone.delete(id);
    }
    for (const { pool, record } of sent)
      if (!page.unsent.has(idOf(pool, record))) page.known.set(idOf(pool, record), record);
    for (const [id, { assignment, changes, at }] of page.kept) {
      if (!present.has(assignment)) continue;
      page.kept.delete(id);
      // A later status from another device counts.
      if ((stampOf(page.known.get(id)).TimeStamp ?? 0) < at) journal.write(id, changes);
    }
    return sent;
  };
  return journal;
}
