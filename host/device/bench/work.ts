import { type PoolName, schema } from '~/schema';
import type { Records } from '~host/cloud';
import { manyOrders } from '~tests/manyOrders';
import type { ChangePage } from '../../protocol';

/** The work that the benchmark has done twice: through the host, and by SQLite with nothing around it. */
export interface Jobs {
  /** Opens a database without any records. */
  open(): Promise<unknown>;
  /** Stores these `records`, as the cloud sends them. */
  store(name: string): Promise<unknown>;
  /** Finds the first hundred assets, by title, whose title has this text. */
  search(text: string): Promise<unknown>;
  /** Writes 500 orders, one after the other. */
  edit(): Promise<unknown>;
  /** Reads 2,000 assignments with their orders and statuses. */
  read(): Promise<unknown>;
}

const many = <Made>(count: number, make: (index: number) => Made) =>
  Array.from({ length: count }, (_, index) => make(index));

export const edits = many(500, index => ({
  OrderId: `order-${index}`,
  Title: `Edited ${index}`,
  Description: 'Look after the bearings, the oil and the filter, and note the pressure. '.repeat(3),
  ChangeControl: { Source: 'MOB' },
}));

const records: Record<string, () => Records> = {
  orders: () => manyOrders(5000),
  assets: () => ({
    Asset: many(100_000, index => ({
      AssetId: `A${index}`,
      // In another order than the assets, so that they have to be sorted.
      Title: `Pump ${(index * 7919) % 100_003}`,
      Description: 'x'.repeat(500),
    })),
  }),
};

/** Records as the cloud sends them: JSON texts of a thousand each. */
function pagesOf(name: string): string[] {
  const changes = Object.entries(records[name]?.() ?? {}).flatMap(([pool, records]) =>
    (records as Record<string, unknown>[]).map(record => ({
      pool: pool as PoolName,
      key: String(record[schema[pool as PoolName].key]),
      record,
    })),
  );
  return many(Math.ceil(changes.length / 1000), page => {
    const end = (page + 1) * 1000;
    const more = end < changes.length;
    const sent: ChangePage = { changes: changes.slice(end - 1000, end), next: {}, restarted: [], more };
    return JSON.stringify(sent);
  });
}

/** Does jobs for the page and answers how many milliseconds each took. */
export function serve(start: (nextPage: () => ChangePage) => Promise<Jobs>) {
  let pages: string[] = [];
  const started = start(() => JSON.parse(pages.shift() as string));
  addEventListener('message', async ({ data: [job, text] }: MessageEvent<[keyof Jobs, string]>) => {
    try {
      const jobs = await started;
      if (job === 'store') pages = pagesOf(text);
      const begin = performance.now();
      await jobs[job](text);
      postMessage({ time: performance.now() - begin });
    } catch (failure) {
      postMessage({ failure: String(failure) });
    }
  });
}
