/*
 * Plays a logout with calls still open and checks which answers are heard. The fake host only
 * collects calls, so the test decides when and in which order each one succeeds or fails.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { inTurns } from '~/core/async';
import { DataManager, endSession, type HostBridge, type HostCall, SyncManager, startSession } from '.';

/** The host's open calls. The test answers them. */
let open: { method: string; succeed(answer?: unknown): void; fail(failure: unknown): void }[];

beforeEach(() => {
  open = [];
  globalThis.hostBridge = {
    call: ({ method }: HostCall, succeed, fail) => void open.push({ method, succeed, fail }),
  } as Partial<HostBridge> as HostBridge;
});
afterEach(() => {
  globalThis.hostBridge = undefined;
});

const write = (key: string) => DataManager.insertOrUpdateBusinessObject('Comment', null, key, {});
/**
 * Polls, since a call may reach the host some turns after it was made.
 */
const untilAsked = (method: string, count: number) =>
  expect.poll(() => open.filter(call => call.method === method).length).toBe(count);

it('a logout waits for open writes, and late answers of the cloud are dropped', async () => {
  const heard: string[] = [];
  const inTurn = inTurns();
  // Gives both handlers for `then`, so a failure that gets through is noticed as well as a
  // success.
  const hear = (name: string) => [() => void heard.push(name), () => void heard.push(name)] as const;
  inTurn(() => SyncManager.isNetworkAvailable()).then(...hear('cloud says yes'));
  SyncManager.callIntegration().then(...hear('cloud says no'));
  write('first')
    .then(() => write('second'))
    .then(...hear('both are stored'));

  await untilAsked('isNetworkAvailable', 1);
  const end = endSession().then(...hear('ended'));
  // The logout has begun, so this failure must not be heard.
  open.find(({ method }) => method === 'callIntegrationWithAppname')?.fail('401');
  // Only this answer starts the second write, and the logout has to wait for that one too.
  open.find(({ method }) => method === 'insertOrUpdateBusinessObject')?.succeed();
  await untilAsked('insertOrUpdateBusinessObject', 2);
  expect(heard).toEqual([]);
  open.at(-1)?.succeed();
  await end;
  expect(heard).toEqual(['both are stored', 'ended']);

  startSession();
  // Answers a call of the old session after the new one has begun.
  open.find(({ method }) => method === 'isNetworkAvailable')?.succeed(true);
  // The queue is free, although the old call in it has never been answered.
  expect(await inTurn(async () => 'next')).toBe('next');
  expect(heard).toEqual(['both are stored', 'ended']);
});
