import type { SqlValue } from '@sqlite.org/sqlite-wasm';
import type { Sql } from './sql';

/** Whether SQLite has found a damaged page, or that the file is no database at all. */
export const isDamage = (error: unknown) =>
  [11, 26].includes((error as { resultCode?: number } | undefined)?.resultCode ?? 0);

/** For a database that may be damaged: answers undefined in place of it, and throws all other failures. */
export function passDamage(error: unknown): undefined {
  if (!isDamage(error)) throw error;
}

/** Reads the whole database. */
export function isSound(sql: Sql): boolean {
  try {
    return sql.first('PRAGMA quick_check(1)')?.[0] === 'ok';
  } catch (error) {
    return !!passDamage(error);
  }
}

/**
 * The rows of a damaged table that can still be read. A scan ends at the first damaged page, so this looks for rows from
 * both ends of the table and in its index.
 */
export function salvage(sql: Sql, table: string, columns: string, condition = 'TRUE'): SqlValue[][] {
  function read(text: string, values?: SqlValue[]) {
    const rows: SqlValue[][] = [];
    try {
      sql.all(text, values, row => {
        rows.push(row);
        return row;
      });
    } catch {
      // The rows before the damage are there, and the table itself may be missing.
    }
    return rows;
  }
  const ids = new Set(
    [
      `${table} WHERE ${condition}`,
      `${table} NOT INDEXED WHERE ${condition}`,
      `${table} NOT INDEXED WHERE ${condition} ORDER BY rowid DESC`,
    ].flatMap(source => read(`SELECT rowid FROM ${source}`).map(([id]) => id as number)),
  );
  return [...ids].flatMap(id => read(`SELECT ${columns} FROM ${table} WHERE rowid = ?`, [id]));
}
