/*
 * Runs in the page and times saves of new records, which `measure` sends either as one list or as
 * lists of one, each awaited before the next. The store gets its user while the module loads, so
 * importers wait until `getAccountUser` has answered.
 */
import * as models from '~/app/models';
import { changeOf, save } from '~/core/api';
import { createStore } from '~/core/store';
import { getAccountUser } from '~/device/account';

const contents = {
  'five records': {
    pool: 'Comment',
    fields: { Text: 'Replaced the seals, and checked the pressure.' },
    count: 5,
  },
  'three pictures of 500 kB': { pool: 'Attachment', fields: { Data: 'A'.repeat(500_000) }, count: 3 },
} as const;
export type Content = keyof typeof contents;

const store = createStore(models);
store.dispatch.app.setUser({ Email: await getAccountUser() });

/** Stores new records one by one, or all as one save. Answers how many milliseconds that took. */
export async function measure(content: Content, isTogether: boolean): Promise<number> {
  const { pool, fields, count } = contents[content];
  // Made before the clock starts, so only saving is timed. Random ids make every run add records
  // instead of overwriting earlier ones.
  const changes = Array.from({ length: count }, () => changeOf(pool, crypto.randomUUID(), fields));
  const begin = performance.now();
  if (isTogether) await save(changes);
  else for (const change of changes) await save([change]);
  return performance.now() - begin;
}
