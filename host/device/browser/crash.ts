import type { Sqlite3Static } from '@sqlite.org/sqlite-wasm';
import type { Watch } from '../sql';

/**
 * Notices when the browser stops SQLite in the middle of its work, as WebKit now and then does. Whatever ran in the same memory after
 * that could store half of a change, and the package's own tidying up already would. So from then on nothing runs in this SQLite.
 */
export function watchSqlite({ oo1 }: Sqlite3Static) {
  let crash: WebAssembly.RuntimeError | undefined;
  const watch: Watch = work => {
    if (crash) throw crash;
    try {
      return work();
    } catch (failure) {
      if (failure instanceof WebAssembly.RuntimeError) crash ??= failure;
      throw failure;
    }
  };
  for (const { prototype } of Object.values<{ prototype: object }>(oo1))
    for (const [name, { value: method }] of Object.entries(Object.getOwnPropertyDescriptors(prototype)))
      if (typeof method === 'function')
        Object.assign(prototype, {
          [name](...given: unknown[]) {
            return watch(() => method.apply(this, given));
          },
        });
  return { watch, hasCrashed: () => crash !== undefined };
}
