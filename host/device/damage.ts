import type { SqlValue } from '@sqlite.org/sqlite-wasm';
import type { Sql } from './sql';

/**
 * Whether SQLite has found damage, or that the file is no database at all. Only the lowest byte of its code tells that.
 * The others tell what is damaged, such as an index.
 */
export const isDamage = (error: unknown) =>
  [11, 26].includes(((error as { resultCode?: number } | undefined)?.resultCode ?? 0) & 0xff);

/** For a database that may be damaged: answers undefined in place of it, and throws all other failures. */
export function passDamage(error: unknown): undefined {
  if (!isDamage(error)) throw error;
}

/** Reads the whole database, and looks up each row in the indexes. */
export function isSound(sql: Sql): boolean {
  try {
    return sql.first('PRAGMA integrity_check(1)')?.[0] === 'ok';
  } catch (error) {
    return !!passDamage(error);
  }
}

/**
 * The rows of a damaged table that can still be read. A scan ends at the first damaged page, so this looks for rows from
 * both ends of the table and in its index. A damaged index can name wrong rows, and can have let a row be stored twice.
 * So the table itself decides, and the newest rows come last.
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
    ].flatMap(source => read(`SELECT rowid FROM ${source}`).map(([id]) => Number(id))),
  );
  return [...ids]
    .sort((one, other) => one - other)
    .flatMap(id => read(`SELECT ${columns} FROM ${table} WHERE rowid = ? AND ${condition}`, [id]));
}
