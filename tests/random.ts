/** Answers random numbers from 0 up to 1, which are always the same for a seed. */
export function createRandom(seed: number) {
  let state = seed;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
}

/** The seeds of random tests, from the first to the last. Others can be tried with the environment variable DAYS, such as DAYS=100-199. */
export function readSeeds(standard: string): number[] {
  const [first = 1, last = first] = (process.env.DAYS ?? standard).split('-').map(Number);
  return Array.from({ length: last - first + 1 }, (_, index) => first + index);
}
