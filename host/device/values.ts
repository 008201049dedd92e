/*
 * Keeps small texts in a table of the given database, which it creates when needed, so callers
 * have no setup to do first.
 */
import type { Sql } from './sql';

export type Values = ReturnType<typeof openValues>;

/** Stored texts by key. Each purpose has keys of its own. */
export function openValues(sql: Sql, purpose: string) {
  sql.run(
    'CREATE TABLE IF NOT EXISTS value (purpose TEXT, key TEXT, text TEXT NOT NULL, PRIMARY KEY (purpose, key))',
  );
  return {
    // A missing key gives null, but a stored empty text stays ''.
    get: (key: string) =>
      (sql.first('SELECT text FROM value WHERE purpose = ? AND key = ?', [purpose, key])?.[0] ?? null) as
        | string
        | null,
    // Overwrites an earlier text.
    set: (key: string, text: string) => sql.run('REPLACE INTO value VALUES (?, ?, ?)', [purpose, key, text]),
    keys: () => sql.all('SELECT key FROM value WHERE purpose = ?', [purpose]).map(([key]) => key as string),
    remove: (key: string) => sql.run('DELETE FROM value WHERE purpose = ? AND key = ?', [purpose, key]),
  };
}
