import { setTimeout } from 'node:timers/promises';
import { expect, test } from 'vitest';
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

test('of the records whose answers are lost, only the first three keep a connection', async () => {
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
  for (let count = 1; count <= 5; count++)
    await expect(connection.ask(path, body as never, 'session', 0.02)).rejects.toMatchObject({ code: 455 });
  expect(signals.map(signal => signal?.aborted)).toEqual([false, false, false, true, true]);
});
