/*
 * Times a full sync of 2000 orders and their related records against bare reads of the same six
 * pools. The app starts with the records as its cloud data, a first sync runs untimed, and four
 * rounds then log their times. Nothing is asserted, so the test fails only when a call throws or
 * the 60 seconds run out.
 */
import { it } from 'vitest';
import { Api } from '~/core/api';
import { DataManager } from '~/platform';
import { startApp } from '~tests/app';
it('bench', async () => {
  const n = 2000;
  // Padding to six digits gives ids of equal length, so their text order is also their numeric
  // order: 7 becomes '000007'.
  const ids = Array.from({ length: n }, (_, i) => String(i).padStart(6, '0'));
  const pad = 'x'.repeat(800);
  const app = await startApp({ user: { Email: 'ada@example.com', MainOrganizationId: 'north' } , cloud: { records: {
    MobileSettings: [{ MobileSettingsId: 'm', Organizations: ['north'] }],
    WorkOrderSettings: [{ WorkOrderSettingsId: 's', Organizations: ['north'], RelevantOrderTypes: ['A'] }],
    WorkOrder: ids.map(id => ({ OrderId: id, OrderTypeId: 'A', AddressId: id, BusinessPartnerId: id, Description: pad })),
    Address: ids.map(id => ({ AddressId: id })),
    BusinessPartner: ids.map(id => ({ BusinessPartnerId: id })),
    WorkOrderTask: ids.flatMap(id => [1, 2].map(k => ({ TaskId: `${id}-${k}`, OrderId: id, Description: pad }))),
    WorkOrderSchedulingAssignment: ids.map(id => ({ WorkOrderSchedulingAssignmentId: `a${id}`, OrderId: id, UserId: 'ada@example.com', TaskIds: [`${id}-1`] })),
    Status: ids.map(id => ({ StatusId: `a${id}`, WorkOrderSchedulingAssignmentId: `a${id}`, MobileStatus: 'OPEN' })),
  } } });
  const { dispatch, getState } = app.store;
  await dispatch.app.syncApp();
  for (let i = 0; i < 4; i++) {
    let t = performance.now();
    // Each read waits for the one before, so the time is the sum of six reads without any work on
    // the store.
    for (const pool of ['WorkOrder', 'Address', 'BusinessPartner', 'WorkOrderTask', 'WorkOrderSchedulingAssignment', 'Status'] as const) await Api.get(pool);
    const bare = performance.now() - t;
    t = performance.now();
    await dispatch.app.syncAppData('FULL');
    const full = performance.now() - t;
    const parts: Record<string, number> = {};
    // The steps run one at a time, so that their times don't overlap. They repeat work that the
    // full sync above has just done.
    for (const [name, run] of Object.entries({
      wosa: () => dispatch.workOrderSchedulingAssignment.getWorkOrderSchedulingAssignments(),
      orders: () => dispatch.orders.getOrders(), status: () => dispatch.status.getStatus(), tasks: () => dispatch.tasks.getTasks(), partners: () => dispatch.partners.getPartners(),
    })) { const s = performance.now(); await run(); parts[name] = Math.round(performance.now() - s); }
    console.log(Math.round(bare), Math.round(full), full / bare, parts, Object.keys(getState().orders.byId).length);
  }
  await app.stop();
}, 60000);
