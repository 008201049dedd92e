/*
 * Gives tests a small cloud and a bare client that talks to `cloud.line` directly, without the
 * app's store. The functions that `logIn` answers share one session and one set of marks. A
 * download moves the marks on, and an upload sends the mark of its pool, so the order of the two
 * decides what the cloud is told that the user has seen.
 */
import { expect } from 'vitest';
import type { PoolName } from '~/schema';
import { type CloudOptions, createCloud } from '~host/cloud';
import { type ChangeMarks, type CloudPaths, type IntegrationResult, seenPool } from '~host/protocol';

export const ANN = 'ann@example.com';
export const BOB = 'bob@example.com';

export const person = (Email: string, role = 'TECHNICIAN') => ({
  Email,
  MainOrganizationId: 'NORTH',
  Roles: [{ RoleAssignmentId: role }],
  Settings: { IsUserActive: true },
});
const technician = {
  RoleAssignmentId: 'TECHNICIAN',
  Type: 'MOBILE',
  Permissions: ['CREATE_WORKORDER', 'REJECT_WORKORDER', 'REASSIGN_WORKORDER'].map(Name => ({
    Name,
    Level: 2,
  })),
};
/**
 * The id depends on the order alone: for O1 it is `O1-A`, whoever the user is.
 */
export const assigned = (order: string, UserId: string) => ({
  WorkOrderSchedulingAssignmentId: `${order}-A`,
  OrderId: order,
  OrganizationId: 'NORTH',
  UserId,
});

/** Starts a cloud with one order, which is assigned to Ann. Bob is her colleague. */
export function startCloud({ records, ...options }: CloudOptions = {}) {
  // Given records replace the whole list of a pool. A test that brings its own WorkOrder loses O1,
  // but keeps T1 and the assignment.
  return createCloud({
    records: {
      User: [person(ANN), person(BOB)],
      RoleAssignment: [technician],
      WorkOrder: [{ OrderId: 'O1', Title: 'Pump' }],
      WorkOrderTask: [{ TaskId: 'T1', OrderId: 'O1' }],
      WorkOrderSchedulingAssignment: [assigned('O1', ANN)],
      ...records,
    },
    users: { [ANN]: 'secret', [BOB]: 'secret' },
    ...options,
  });
}

/** Logs in a minimal device. It only remembers its session, its marks and the keys of its uploads. */
export async function logIn(cloud: ReturnType<typeof createCloud>, email = ANN, password = 'secret') {
  const device = crypto.randomUUID();
  let session: string | undefined;
  let since: ChangeMarks = {};
  const call = async (name: string, payload: unknown) => {
    const answer = await cloud.line({
      path: 'integrations',
      session,
      device,
      body: { calls: [{ name, payload }] },
    });
    const { results } = answer.body as CloudPaths['integrations']['answers'];
    return results[0] as IntegrationResult;
  };
  // This call goes out without a session. After a refused login there is still none.
  const login = await call('login-user', { email, password });
  session = login.session?.token;

  return {
    login,
    call,
    // A function, because `since` is replaced by a new object with each page. Marks taken earlier
    // therefore stay as they were and can be passed to `upload`.
    marks: () => since,
    /** The marks are those from when the user changed the record. */
    upload: (poolname: PoolName, key: string, record: object, marks = since) =>
      call('create-update-bo', [
        { key, poolname, data: JSON.stringify(record), since: marks[seenPool(poolname)] },
      ]),
    async download(limit = 100) {
      const told: Record<string, unknown> = {};
      let more = true;
      while (more) {
        const answer = await cloud.line({ path: 'changes', session, device, body: { since, limit } });
        // The caller gets the refusal instead of records. Marks of earlier pages are kept.
        if (answer.status !== 200) return answer;
        const page = answer.body as CloudPaths['changes']['answers'];
        expect(page.changes.length).toBeLessThanOrEqual(limit);
        for (const { key, record } of page.changes) told[key] = record;
        since = { ...since, ...page.next };
        more = page.more;
      }
      return told;
    },
  };
}

export const stamp = (UserId: string) => ({ Source: 'MOB', TimeStamp: 1, Deleted: '', UserId });
