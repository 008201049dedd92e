import type { Database, PreparedStatement, Sqlite3Static, SqlValue } from '@sqlite.org/sqlite-wasm';
import { createCrossing } from './crossing';

export type Sql = ReturnType<typeof createSql>;

/** Runs a piece of work in SQLite, and can notice there how it ends. */
export type Watch = <Result>(work: () => Result) => Result;

const keptStatements = 200;

/** The database functions that the host needs. Prepared statements are kept and used again. */
export function createSql(database: Database, sqlite: Sqlite3Static, watch: Watch = work => work()) {
  const crossing = createCrossing(sqlite);
  const statements = new Map<string, PreparedStatement>();
  const isInTransaction = () => watch(() => !sqlite.wasm.exports.sqlite3_get_autocommit(database.pointer));

  function prepared(text: string): PreparedStatement {
    const kept = statements.get(text);
    if (kept) return kept;
    const [oldest] = statements;
    if (oldest && statements.size >= keptStatements) {
      oldest[1].finalize();
      statements.delete(oldest[0]);
    }
    const statement = database.prepare(text);
    statements.set(text, statement);
    return statement;
  }

  /** Runs one statement and answers its rows. `take` can reduce each of them before the next is read. */
  function all(text: string, values: SqlValue[] = [], take = (row: SqlValue[]) => row): SqlValue[][] {
    const statement = prepared(text);
    try {
      return watch(() => {
        const rows: SqlValue[][] = [];
        if (values.length) crossing.bind(statement, values);
        // Only the first row asks SQLite for the number of columns. With each row this would take a tenth longer.
        let columns = 0;
        while (statement.step()) {
          columns ||= statement.columnCount;
          rows.push(take(crossing.read(statement, columns)));
        }
        return rows;
      });
    } finally {
      statement.reset(true);
    }
  }

  return {
    all,
    /** The first row, if there is one. */
    first: (text: string, values?: SqlValue[]) => all(text, values)[0],
    /** Runs one statement with its values, or several statements without values. */
    run: (text: string, values?: SqlValue[]) => void (values ? all(text, values) : database.exec(text)),
    /** Inserts a row and answers its id. */
    insert(text: string, values: SqlValue[]): number {
      all(text, values);
      return Number(watch(() => sqlite.capi.sqlite3_last_insert_rowid(database)));
    },
    /** Runs all of the work or, if it throws, nothing of it. */
    transaction<Result>(work: () => Result): Result {
      database.exec('BEGIN');
      try {
        const result = work();
        database.exec('COMMIT');
        return result;
      } catch (error) {
        // When the disk is full, SQLite has already taken everything back.
        if (isInTransaction()) database.exec('ROLLBACK');
        throw error;
      }
    },
    close: () => {
      for (const statement of statements.values()) statement.finalize();
      statements.clear();
      database.close();
      watch(crossing.close);
    },
  };
}
