/*
 * Plays one order through its whole life on a device with a simulated cloud: the user starts work
 * and comments, the office takes the order away in the cloud, and syncs, a full sync and a restart
 * follow. In between, the test compares the store with the cloud's records, so it shows both what
 * stays on the device and what is sent. Both ways of taking the order away must lead to the same
 * results.
 */
import { afterEach, expect, it } from 'vitest';
import { Api } from '~/core/api';
import { registerDialogs } from '~/core/dialogs';
import { ESync } from '~/core/sync';
import { startWithOrder } from '~tests/order';
import { setSelection } from './selection';

const PUMP = 'pump-ada';
const ada = 'ada@example.com';

let app: Awaited<ReturnType<typeof startWithOrder>>;
afterEach(() => app.stop());

const state = () => app.store.getState();
const texts = () => Object.values(state().comments.data.pump ?? {}).map(({ Text }) => Text);
const inCloud = (pool: 'Comment' | 'FollowUpTask') =>
  app.device.cloud.records.list(pool).map(({ Text }) => Text);

// The first item completes the test's name, the second changes the cloud's records when the test
// calls it.
it.each<[string, () => unknown]>([
  [
    'gives to somebody else',
    () => {
      const { records } = app.device.cloud;
      const held = records.get('WorkOrderSchedulingAssignment', PUMP);
      records.put('WorkOrderSchedulingAssignment', { ...held, UserId: 'bob@example.com' });
    },
  ],
  [
    'deletes',
    () => {
      const { records } = app.device.cloud;
      records.remove('WorkOrderSchedulingAssignment', PUMP);
      records.remove('WorkOrder', 'pump');
    },
  ],
])(
  'an order that the office %s stays until the user has left it, and all work on it is sent',
  async (_, take) => {
    app = await startWithOrder({
      MobileSettings: [
        {
          MobileSettingsId: 'all',
          Organizations: ['north'],
          AutoTimeConfirmationCreation: { IsVisible: true },
        },
      ],
    });
    const shown: string[] = [];
    registerDialogs({ showModal: ({ title }) => void shown.push(title) });
    await app.store.dispatch.status.storeStatus({ id: PUMP, status: 'IN_PROGRESS' });
    await app.store.dispatch.comments.addComment({ comment: 'Opened it', CommentType: 'NOTE' });
    // The first comment has to be in the cloud before the order is taken, because a download can
    // remove what was already sent.
    await app.sync();
    const { time: timer } = state();

    // This changes the cloud alone. The device learns of it with the next sync.
    take();
    await app.sync();
    expect([state().orders.selectedId, texts(), state().time]).toEqual(['pump', ['Opened it'], timer]);
    expect(state().tasks.byId).toHaveProperty('pump-0010');
    await app.store.dispatch.comments.addComment({ comment: 'Closed it', CommentType: 'NOTE' });

    // Neither a restart nor further syncs take anything away.
    await app.restart();
    await app.store.dispatch.app.syncAppData(ESync.FULL);
    await app.sync();
    await app.sync();
    setSelection(PUMP);
    await app.store.dispatch.orders.loadOpen();
    // Sorted, since the order of the comments doesn't matter here.
    expect([state().time, texts().sort()]).toEqual([timer, ['Closed it', 'Opened it']]);
    expect(inCloud('Comment').sort()).toEqual(['Closed it', 'Opened it']);
    // One title after several syncs: the user is told when the order is taken, not again while it
    // is kept.
    expect(shown).toEqual(['Mend the pump']);

    // The status is the new owner's. Here it only ends the work.
    await app.store.dispatch.time.holdTime();
    await app.store.dispatch.status.storeStatus({ id: PUMP, status: 'FINISHED' });
    setSelection();
    await app.sync();
    expect([state().time, state().orders.byId]).toEqual([{}, {}]);
    expect(await Api.count('WorkOrderTask')).toBe(0);
    expect(app.device.cloud.records.get('Status', PUMP)?.MobileStatus).toBe('IN_PROGRESS');
    expect(app.device.cloud.records.get('Status', PUMP)?.ChangeControl?.UserId).toBe(ada);
  },
);
