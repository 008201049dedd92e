/*
 * Runs the app against a simulated cloud and checks that pictures on their way in either direction
 * hold up neither new orders nor a restart or logout, and that a sync which breaks off can be
 * repeated without loss. The tests steer the cloud through its hooks `delayRequest` and `delay`: a
 * promise that a hook returns holds the request, and a throw breaks it off. `sentIn` tells which
 * records a request carries, so a test can pick out the pictures and count what was sent. The
 * running app is shared through `app`, which must be assigned at the start of a test since it is
 * stopped afterwards.
 */
import { setTimeout } from 'node:timers/promises';
import { afterEach, expect, it } from 'vitest';
import { Api } from '~/core/api';
import type { PoolName } from '~/schema';
import type { CloudRequest } from '~host/protocol';
import { startWithOrder } from '~tests/order';

let app: Awaited<ReturnType<typeof startWithOrder>>;
afterEach(() => app.stop());

/** Each is a piece of its own. */
const pictureOf = (DocumentId: string) => ({
  DocumentId,
  ObjectId: 'pump',
  ObjectType: 'WorkOrder',
  WorkOrderSchedulingAssignmentId: 'pump-ada',
  Data: DocumentId.padEnd(200_000, '.'),
});

/** The keys of the records that a request sends. */
const sentIn = ({ path, body }: CloudRequest) =>
  path === 'integrations'
    ? (body as { calls: { name: string; payload: { key: string }[] }[] }).calls
        .filter(({ name }) => name === 'create-update-bo')
        .flatMap(({ payload }) => payload.map(({ key }) => key))
    : [];

/**
 * Adds work in the cloud while the app runs. `plan('urgent')` sets that OrderId on a copy of the
 * work order `pump`, and puts a copy of the assignment `pump-ada` that has "urgent" both as its
 * own ID and as its OrderId. The other fields keep their values.
 */
function plan(OrderId: string) {
  const { records } = app.device.cloud;
  records.put('WorkOrder', { ...records.get('WorkOrder', 'pump'), OrderId });
  const assignment = records.get('WorkOrderSchedulingAssignment', 'pump-ada');
  records.put('WorkOrderSchedulingAssignment', {
    ...assignment,
    WorkOrderSchedulingAssignmentId: OrderId,
    OrderId,
  });
}
const orders = () => Object.keys(app.store.getState().orders.byId);
const press = () => app.store.dispatch.app.syncApp(true);

it.each(['up', 'down'])('new orders show while pictures are on their way %s, at each press', async way => {
  app = await startWithOrder();
  const { cloud } = app.device;
  const pictures = ['one', 'two', 'three'].map(pictureOf);
  for (const picture of pictures)
    if (way === 'up') await Api.patch('Attachment', picture, picture.DocumentId);
    else cloud.records.put('Attachment', picture);

  const sent: string[] = [];
  const held: (() => void)[] = [];
  // Holds the pictures and lets the rest pass. An upload is recognized by the keys it carries, a
  // download by the `pictures` flag in its body, which may be absent.
  cloud.delayRequest = request => {
    const keys = sentIn(request);
    sent.push(...keys);
    const { pictures: isDownload } = (request.body ?? {}) as { pictures?: boolean };
    const isPicture =
      way === 'up' ? pictures.some(({ DocumentId }) => keys.includes(DocumentId)) : isDownload;
    return isPicture && new Promise<void>(resolve => held.push(resolve));
  };
  // The mark is set beforehand, so the test can see that it stays while pictures are pending and
  // goes once the sync has ended.
  app.store.dispatch.appError.setSyncError(true);

  plan('urgent');
  const first = press();
  await expect.poll(orders).toContain('urgent');
  await expect.poll(() => held).toHaveLength(1);
  await Api.patch('Comment', { CommentId: 'hurry' }, 'hurry');
  plan('more urgent');
  const second = press();
  // Lets just the first picture through. The hook is still in place and holds the next one, so
  // "more urgent" has to appear before the pictures are done.
  held[0]?.();
  await expect.poll(orders).toContain('more urgent');
  expect(cloud.records.list('Comment')).toHaveLength(1);
  const { loading, appError } = app.store.getState();
  expect([loading.effects.app.syncApp, appError.syncError]).toEqual([true, true]);

  // The hook is replaced before the held requests are released. Otherwise the pictures that follow
  // would be held anew, and the two presses would never end.
  cloud.delayRequest = request => void sent.push(...sentIn(request));
  for (const release of held) release();
  await Promise.all([first, second]);
  expect(app.store.getState().appError.syncError).toBe(false);
  // Comparing whole lists also finds duplicates. Pictures that came from the cloud must not be
  // sent back, so for "down" the comment is the only key.
  expect(sent.sort()).toEqual(way === 'up' ? ['hurry', 'one', 'three', 'two'] : ['hurry']);
  expect(await Api.count('Attachment')).toBe(3);
  expect(cloud.records.list('Attachment')).toHaveLength(3);
});

it.each(['up', 'down'])('a restart waits for no picture but the one that is being sent: %s', async way => {
  app = await startWithOrder();
  const { cloud, starts } = app.device;
  for (const picture of ['one', 'two'].map(pictureOf))
    if (way === 'up') await Api.patch('Attachment', picture, picture.DocumentId);
    else cloud.records.put('Attachment', picture);

  const sent: string[] = [];
  const held: (() => void)[] = [];
  cloud.delayRequest = request => void sent.push(...sentIn(request));
  cloud.delay = request => {
    const isPicture = sentIn(request).length || (request.body as { pictures?: boolean } | null)?.pictures;
    return isPicture && new Promise<void>(resolve => held.push(resolve));
  };
  // The restart may cut this sync off, and a rejection that nobody handles would fail the test
  // run.
  void press().catch(() => undefined);
  await expect.poll(() => held).toHaveLength(1);
  const restarted = app.store.dispatch.app.restart();
  // An upload must delay the restart until its request is released. For "down" nothing is
  // released, so the restart has to finish although the download is still held.
  if (way === 'up') {
    await setTimeout(50);
    expect(starts).toEqual([]);
    held[0]?.();
  }
  await restarted;
  expect(starts).toHaveLength(1);

  cloud.delay = undefined;
  await app.restart();
  await app.sync();
  // "one" was on its way when the restart was requested. One occurrence shows that the next sync
  // didn't send it again.
  expect(sent.filter(key => key === 'one')).toHaveLength(way === 'up' ? 1 : 0);
  expect([await Api.count('Attachment'), cloud.records.list('Attachment').length]).toEqual([2, 2]);
});

it('a logout waits for no pictures from the cloud', async () => {
  app = await startWithOrder();
  const { cloud } = app.device;
  for (const id of ['one', 'two', 'three']) cloud.records.put('Attachment', pictureOf(id));
  const held: (() => void)[] = [];
  cloud.delayRequest = ({ body }) =>
    (body as { pictures?: boolean } | null)?.pictures && new Promise<void>(resolve => held.push(resolve));
  void press();
  await expect.poll(() => held).toHaveLength(1);
  const logout = app.store.dispatch.app.logoutUser();
  // With the first picture released, a second may still be requested, but the logout has to end
  // without a request for the third.
  held[0]?.();
  await logout;
  expect([held[2], app.store.getState().app.user]).toEqual([undefined, {}]);
  held[1]?.();
});

it('loses nothing and sends nothing twice, wherever the line breaks or the app is closed', async () => {
  app = await startWithOrder();
  const { cloud } = app.device;
  const written = (round: string): [PoolName, string][] => [
    ['Comment', `comment ${round}`],
    ['Attachment', `picture ${round}`],
    ['Attachment', `large picture ${round}`],
    ['Message', `message ${round}`],
  ];
  for (const cut of ['delayRequest', 'delay'] as const) {
    // The number of requests isn't known beforehand. If a press makes 7, rounds 1 to 7 break at
    // one of them each. In round 8 the count stays at 7, so `requests` becomes 7 and the loop ends
    // after that round's checks.
    let requests = Number.POSITIVE_INFINITY;
    for (let last = 1; last <= requests; last++) {
      const round = `${cut} ${last}`;
      for (const [pool, key] of written(round))
        await Api.patch(pool as 'Comment', pool === 'Attachment' ? pictureOf(key) : { CommentId: key }, key);
      plan(round);
      cloud.records.put('Attachment', pictureOf(`theirs ${round}`));

      const sent: string[] = [];
      let lost: string[] = [];
      let count = 0;
      cloud.delayRequest = request => {
        // Integration calls that carry no records are left out of the count, so no round is spent
        // on breaking at them.
        if (request.path === 'integrations' && !sentIn(request).length) return;
        count++;
        // The app can't know whether a request that broke off has arrived, so its keys may be sent
        // a second time.
        if (count === last) lost = sentIn(request);
        if (count === last && cut === 'delayRequest') throw new Error('The line broke.');
        sent.push(...sentIn(request));
      };
      cloud.delay = () => {
        // Relies on the count that `delayRequest` keeps, and throws for as long as that count
        // stands at `last`.
        if (count === last && cut === 'delay') throw new Error('The line broke.');
      };
      await press().catch(() => undefined);
      if (count < last) requests = count;
      cloud.delay = undefined;
      // Infinity equals no round and stays the same when it is raised, so nothing breaks from here
      // on. The keys are still noted, which lets the check for duplicates cover the repeated sync
      // too. `requests` must have been set before this.
      count = Number.POSITIVE_INFINITY;
      // Odd rounds go on after a restart, even rounds in the app that is still running.
      if (last % 2) await app.restart();
      await app.sync();

      // Finds the repeats: keys a, b, a give a, unless a was in the request that broke off.
      const twice = sent.filter((key, index) => sent.indexOf(key) < index && !lost.includes(key));
      expect(twice, round).toEqual([]);
      expect(orders(), round).toContain(round);
      for (const [pool, key] of [...written(round), ['Attachment', `theirs ${round}`] as const]) {
        expect(cloud.records.get(pool, key), `${key} in the cloud`).toBeDefined();
        expect(await Api.get(pool as 'Comment', key), key).toMatchObject({
          ChangeControl: { Source: 'BAC' },
        });
      }
    }
  }
});
