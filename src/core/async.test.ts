import { expect, it } from 'vitest';
import { latestOnly, oneAtATime } from './async';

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
