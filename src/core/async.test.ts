import { afterEach, expect, it, vi } from 'vitest';
import { startSession } from '~/platform';
import { inTime, latestOnly, oneAtATime } from './async';

afterEach(() => void vi.useRealTimers());

it('knows which of several loads is the newest', () => {
  const startSearch = latestOnly();
  const isFirstLatest = startSearch();
  expect(isFirstLatest()).toBe(true);
  const isSecondLatest = startSearch();
  expect([isFirstLatest(), isSecondLatest()]).toEqual([false, true]);
});

it('shares a run that is under way, and begins a new one once that has ended or failed', async () => {
  let runs = 0;
  const run = oneAtATime(async () => {
    runs++;
    throw new Error('broken');
  });
  await Promise.allSettled([run(), run()]);
  expect(runs).toBe(1);
  await expect(run()).rejects.toThrow('broken');
  expect(runs).toBe(2);
});

it.each([
  ['tells its caller that there is no answer', () => {}, ['gave up', 'There was no answer in time.']],
  ['tells nobody after a logout', startSession, []],
])('a wait that takes too long %s', async (_, meanwhile, expected) => {
  vi.useFakeTimers();
  const told: string[] = [];
  inTime(20, new Promise(() => {}), () => told.push('gave up')).catch(({ message }) => told.push(message));
  meanwhile();
  await vi.advanceTimersByTimeAsync(20_000);
  expect(told).toEqual(expected);
});
