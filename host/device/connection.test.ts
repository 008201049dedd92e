import { setTimeout } from 'node:timers/promises';
import { expect, onTestFinished, test, vi } from 'vitest';
import type { BlobAddress } from '../protocol';
import { createConnection } from './connection';

const callOf = (name: string) => ['integrations', { calls: [{ name, payload: [] }] }] as const;

test.each([
  ['a download', 'is aborted', ['changes', { since: {}, limit: 1 }]],
  ['a document', 'is aborted', callOf('fetch-document')],
  ['a change that the user has been told has failed', 'is aborted', callOf('reassign-work-order')],
  ['a record', 'arrives', callOf('create-update-bo')],
  ['a new order', 'arrives', callOf('write-work-orders-mobile')],
  ['a logout', 'arrives', ['logout', null]],
] as const)('after its time-out %s %s, also the fifth time', async (_, outcome, [path, body]) => {
  const outcomes: string[] = [];
  const connection = createConnection(
    async (_request, _onProgress, signal) => {
      const arrival = setTimeout(60, 'arrives', { signal }).catch(() => 'is aborted');
      outcomes.push(await arrival);
      return { status: 200 };
    },
    () => undefined,
  );
  connection.setConnected(true);
  for (let count = 1; count <= 5; count++) {
    await expect(connection.ask(path, body as never, 'session', 0.02)).rejects.toMatchObject({ code: 455 });
    await expect.poll(() => outcomes).toEqual(Array(count).fill(outcome));
  }
});

test('of the records whose answers are lost, only three at a time keep a connection, and not for good', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const signals: (AbortSignal | undefined)[] = [];
  const connection = createConnection(
    (_request, _onProgress, signal) => {
      signals.push(signal);
      return new Promise((_, reject) => signal?.addEventListener('abort', reject));
    },
    () => undefined,
  );
  connection.setConnected(true);
  const [path, body] = callOf('create-update-bo');
  async function lose(count: number) {
    for (let left = count; left > 0; left--) {
      const answer = expect(connection.ask(path, body as never, 'session', 1)).rejects.toMatchObject({
        code: 455,
      });
      await vi.advanceTimersByTimeAsync(1000);
      await answer;
    }
  }
  const goOn = () => signals.map(signal => !signal?.aborted);
  await lose(5);
  expect(goOn()).toEqual([true, true, true, false, false]);
  await vi.advanceTimersByTimeAsync(10_000);
  await lose(1);
  expect(goOn()).toEqual([false, false, false, false, false, true]);
});

test('files leave three connections free, and one for which the user waits takes the place of another', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const open = new Map<string, () => void>();
  const connection = createConnection(
    ({ path, body }, _onProgress, signal) =>
      new Promise((resolve, reject) => {
        const name = path === 'blob' ? (body as BlobAddress).filename : path;
        const end = (settle: () => void) => () => {
          open.delete(name);
          settle();
        };
        signal?.addEventListener('abort', end(reject));
        open.set(
          name,
          end(() => resolve({ status: 200 })),
        );
      }),
    () => undefined,
  );
  connection.setConnected(true);
  const arrived: string[] = [];
  async function ask(seconds: number | undefined, ...names: string[]) {
    for (const filename of names)
      connection.ask('blob', { containername: '', path: '', filename }, 'session', seconds).then(
        () => arrived.push(filename),
        () => arrived.push(`no ${filename}`),
      );
    await vi.advanceTimersByTimeAsync(0);
  }
  const underWay = () => [...open.keys()].sort().join(' ');
  async function deliver(name: string) {
    open.get(name)?.();
    await vi.advanceTimersByTimeAsync(0);
  }

  await ask(20, 'Ann', 'Bob', 'Cem', 'Dee');
  expect(underWay()).toBe('Ann Bob Cem');
  await ask(undefined, 'plan');
  expect(underWay()).toBe('Ann Bob plan');
  await ask(undefined, 'manual', 'permit', 'sketch');
  // What has come furthest goes on, and the newest doesn't wait, since the others may get no answer.
  expect(underWay()).toBe('manual plan sketch');
  // The user still gets what takes minutes.
  await vi.advanceTimersByTimeAsync(50_000);
  for (const name of ['manual', 'plan', 'sketch', 'permit']) await deliver(name);
  expect(underWay()).toBe('Ann Bob Cem');
  await deliver('Ann');
  await vi.advanceTimersByTimeAsync(20_000);
  expect(arrived).toEqual(['manual', 'plan', 'sketch', 'permit', 'Ann', 'no Bob', 'no Cem', 'no Dee']);

  // Records that go on after their time-out take places, too.
  await ask(undefined, 'plan', 'manual');
  const [path, body] = callOf('create-update-bo');
  for (let count = 0; count < 3; count++)
    connection.ask(path, body as never, 'session', 1).catch(() => undefined);
  await vi.advanceTimersByTimeAsync(1000);
  expect(underWay()).toBe('integrations plan');
  // The next user waits for none of the last one's.
  connection.dropFiles();
  await ask(undefined, 'rota', 'route');
  expect(arrived.slice(-2)).toEqual(['no plan', 'no manual']);
  expect(underWay()).toBe('integrations route');
  // The records end.
  await vi.advanceTimersByTimeAsync(10_000);
  expect(underWay()).toBe('rota route');
});

test('a file arrives however often it is pressed, and travels once unless its answer gets lost', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const requests: { signal?: AbortSignal; proceed?: () => void; deliver: (status: number) => void }[] = [];
  const connection = createConnection(
    (_request, proceed, signal) =>
      new Promise((resolve, reject) => {
        signal?.addEventListener('abort', reject);
        requests.push({ signal, proceed, deliver: status => resolve({ status }) });
      }),
    () => undefined,
  );
  connection.setConnected(true);
  const arrived: string[] = [];
  /** Presses a document, and waits. Answers which requests haven't been ended. */
  async function press(filename: string, seconds = 8) {
    const key = { containername: '', path: '', filename };
    connection.ask('blob', key, 'session').then(() => arrived.push(filename));
    await vi.advanceTimersByTimeAsync(seconds * 1000);
    return requests.flatMap(({ signal }, index) => (signal?.aborted ? [] : index));
  }
  // The store takes its time.
  for (const underWay of [[0], [0, 1], [0, 1, 2], [0, 1, 3]]) expect(await press('plan')).toEqual(underWay);
  expect(await press('permit')).toEqual([0, 1, 4]);
  expect(await press('plan')).toEqual([0, 4, 5]);
  // One of them gets an error.
  requests[0]?.proceed?.();
  requests[0]?.deliver(503);
  for (let part = 0; part < 2; part++) requests[5]?.proceed?.();
  expect([await press('plan'), arrived]).toEqual([[4, 5], []]);
  // No further part arrives for a while.
  await vi.advanceTimersByTimeAsync(2000);
  expect(await press('plan', 0)).toEqual([4, 5, 6]);
  requests[6]?.deliver(200);
  await vi.advanceTimersByTimeAsync(0);
  expect(arrived).toEqual(Array(7).fill('plan'));

  // Records that go on after their time-out leave only one place.
  const [path, body] = callOf('create-update-bo');
  for (let count = 0; count < 2; count++)
    connection.ask(path, body as never, 'session', 1).catch(() => undefined);
  await vi.advanceTimersByTimeAsync(1000);
  for (let count = 0; count < 3; count++) expect(await press('permit', 1)).toEqual([4, 7, 8]);
});
