export interface Comparison {
  /** Milliseconds, the median of all runs. */
  bare: number;
  ours: number;
  ratio: string;
}

/** Measures two ways to do the same work. They take turns, so that a machine that is busy for a while slows both. */
export async function compare(
  runs: number,
  bare: () => Promise<number>,
  ours: () => Promise<number>,
): Promise<Comparison> {
  const times: [bare: number, ours: number][] = [];
  while (times.length < runs) times.push([await bare(), await ours()]);
  const middle = { bare: median(times.map(([bare]) => bare)), ours: median(times.map(([, ours]) => ours)) };
  return {
    bare: Math.round(middle.bare * 10) / 10,
    ours: Math.round(middle.ours * 10) / 10,
    ratio: (middle.ours / middle.bare).toFixed(2),
  };
}

const median = (numbers: number[]) => numbers.toSorted((one, other) => one - other)[numbers.length >> 1] ?? 0;
