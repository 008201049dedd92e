/*
 * Runs the queue of `oneByOne` against broken and refusing clouds, to show that failing files
 * neither block the others for good nor cause endless requests.
 */
import { expect, it } from 'vitest';
import { oneByOne } from './blobs';

it('brings a file behind many broken ones, also if the app is closed after each sync', async () => {
  let hasArrived = false;
  // Each start tries '1' first, then two of the other five by chance, so it reaches 'good' in 2 of
  // 5 cases. 200 misses in a row are practically impossible.
  for (let start = 0; start < 200 && !hasArrived; start++) {
    const bring = oneByOne(
      () => false,
      async id => {
        if (id !== 'good') throw new Error('broken');
        hasArrived = true;
      },
    );
    await bring(['1', '2', '3', '4', 'good', '5']);
  }
  expect(hasArrived).toBe(true);
});

it('asks a cloud that refuses files for three of them, also if every other one is here', async () => {
  const asked: string[] = [];
  const bring = oneByOne(
    id => Number(id) % 2,
    async id => {
      asked.push(id);
      throw new Error('refused');
    },
  );
  await bring(Array.from({ length: 40 }, (_, index) => String(index)));
  // Files that are here don't reset the count of failures, so only '0' and two more even numbers
  // are asked for.
  expect(asked).toHaveLength(3);
});
