/*
 * Runs real workers and checks how the page shares, ends and replaces them. Each started worker is
 * noted, so that a test can count or kill it, and a fake clock skips the waiting times.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { makePdf } from './makePdf';

/** The workers that were started. */
const workers: Worker[] = [];
/** Whether the script of the next one can't be loaded. */
let isMissing = false;
globalThis.Worker = class extends Worker {
  constructor(address: string | URL, options?: WorkerOptions) {
    super(isMissing ? '/missing.js' : address, options);
    workers.push(this);
  }
};
afterEach(() => {
  vi.useRealTimers();
  // This ends a worker at once.
  for (const worker of workers.splice(0)) worker.dispatchEvent(new ErrorEvent('error'));
});

/**
 * The title stands readable in the decoded file, so it tells which file was made.
 */
const make = async (title: string) => atob(await makePdf({ content: '', info: { title } }));

test('one worker makes all files, tells what the library refuses, and ends some minutes after the last', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const picture = makePdf({ content: { image: 'data:image/png;base64,AAAA' } });
  const files = ['First', 'Second'].map(make);
  await expect(picture).rejects.toThrow('Invalid image');
  expect(await Promise.all(files)).toEqual(['First', 'Second'].map(title => expect.stringContaining(title)));
  // One minute is less than the five after which an idle worker ends, so the same worker makes the
  // third file.
  vi.advanceTimersByTime(60_000);
  await make('Third');
  expect(workers).toHaveLength(1);
  vi.advanceTimersByTime(10 * 60_000);
  await make('Fourth');
  expect(workers).toHaveLength(2);
});

const kill = () => workers.at(-1)?.terminate();
/**
 * The first message names the worker's lock. The page requests that lock before this listener
 * runs, and gets it when the worker dies.
 */
function killLater() {
  workers.at(-1)?.addEventListener('message', kill, { once: true });
}
/**
 * The page knows no lock yet, so only its limit of 30 seconds for the start can end the wait.
 */
function killAtOnce() {
  kill();
  vi.advanceTimersByTime(60_000);
}

test.each<[string, () => void, boolean?]>([
  ['dies while it makes a file', killLater],
  ['dies before it can make one', killAtOnce],
  ["can't be loaded", () => undefined, true],
])('after a worker that %s, the next one makes the file', async (_, fail, isGone = false) => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  isMissing = isGone;
  const lost = make('Lost');
  // The worker is created before `make` returns, so the next one gets the real script again.
  isMissing = false;
  fail();
  await expect(lost).rejects.toThrow('Error generating pdf');
  expect(await make('Found')).toContain('Found');
});
