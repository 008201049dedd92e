/*
 * Times different SQL shapes for reading the records of a pool, against the database of a started
 * test app. The loop over the pools and the lines after it only collect named jobs. The jobs then
 * run in interleaved rounds, and their sorted durations are printed. All of this happens while the
 * module loads.
 */
import { performance } from 'node:perf_hooks';
import { bench } from 'vitest';
import { manyOrders } from '~tests/manyOrders';
import { startWithOrder } from '~tests/order';

const app = await startWithOrder(manyOrders());
const database = [...app.device.disk.databases.values()].at(-1)!;
const ids = Array.from({ length: 2000 }, (_, i) => `part-${i}`);
const jobs: [string, () => unknown][] = [];
const time = (name: string, run: () => unknown) => void jobs.push([name, run]);
for (const pool of ['WorkOrder', 'Status']) {
  // Yields the sorted ids of the records that aren't deleted. The lookups below refer to its
  // `id0`, so they only work in a query that ends with this part.
  const from = `FROM (SELECT "${pool}"._id AS id0 FROM "${pool}" WHERE (Deleted = '' OR Deleted IS NULL) ORDER BY id0)`;
  const key = '(SELECT json_quote(key) FROM record WHERE id = id0)';
  const content = `(SELECT content FROM record WHERE id = id0)`;
  time(pool + ' bare', () => database.all('SELECT content FROM record WHERE pool = ?', [pool]));
  time(pool + ' ids', () => database.all(`SELECT count(id0) ${from}`));
  // In SQLite `||` with a NULL gives NULL, and `group_concat` skips that. Without `coalesce`, a
  // record without content would vanish from the result.
  time(pool + ' ||', () =>
    database.all(`SELECT group_concat('[' || ${key} || ',' || coalesce(${content}, 'null') || ']') ${from}`),
  );
  time(pool + ' concat', () =>
    database.all(`SELECT group_concat(concat('[', ${key}, ',', coalesce(${content}, 'null'), ']')) ${from}`),
  );
  // Finds the row once per id instead of once for the key and once for the content.
  time(pool + ' one lookup', () =>
    database.all(
      `SELECT group_concat((SELECT concat('[', json_quote(key), ',', content, ']') FROM record WHERE id = id0)) ${from}`,
    ),
  );
  time(pool + ' one lookup ||', () =>
    database.all(
      `SELECT group_concat((SELECT '[' || json_quote(key)|| ','|| content|| ']' FROM record WHERE id = id0)) ${from}`,
    ),
  );
  // The two lists belong together by position, so a missing content must leave a 'null' in its
  // place.
  time(pool + ' two groups', () =>
    database.all(
      `SELECT json_group_array((SELECT key FROM record WHERE id = id0)), group_concat(coalesce(${content}, 'null')) ${from}`,
    ),
  );
  time(pool + ' rows', () => database.all(`SELECT ${key}, ${content} ${from}`));
  time(pool + ' content only rows', () => database.all(`SELECT ${content} ${from}`));
}
const w = `WorkOrderSchedulingAssignmentId IN (${ids.map(() => '?').join()})`;
time('status in', () =>
  database.all(`SELECT count(*) FROM "Status" WHERE (${w}) AND (Deleted = '' OR Deleted IS NULL)`, ids),
);
// The unary plus keeps SQLite from using an index on this column.
time('status +in', () =>
  database.all(`SELECT count(*) FROM "Status" WHERE (+${w}) AND (Deleted = '' OR Deleted IS NULL)`, ids),
);
const all = jobs.map(() => [] as number[]);
// Each round runs every job once, so a slow phase of the machine spreads over all of them.
for (let i = 0; i < 60; i++)
  jobs.forEach(([, run], k) => {
    const t = performance.now();
    run();
    all[k]!.push(performance.now() - t);
  });
jobs.forEach(([name], k) => {
  // Of 60 sorted durations, index 2 is the third fastest and index 30 about the median.
  const s = all[k]!.sort((a, b) => a - b);
  console.log(name.padEnd(40), s[2]!.toFixed(1), s[30]!.toFixed(1));
});
bench('x', () => {}, { time: 1 });
