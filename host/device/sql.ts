import type { BindableValue, Database, PreparedStatement, SqlValue } from '@sqlite.org/sqlite-wasm';

export type Sql = ReturnType<typeof createSql>;

const keptStatements = 200;

/** The few things that the host does with a database. Statements are prepared once and kept. */
export function createSql(database: Database) {
  const statements = new Map<string, PreparedStatement>();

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

  /** Runs one statement and answers its rows. */
  function all(text: string, values: BindableValue[] = []): SqlValue[][] {
    const statement = prepared(text);
    const rows: SqlValue[][] = [];
    try {
      if (values.length) statement.bind(values);
      while (statement.step()) rows.push(statement.get([]));
      return rows;
    } finally {
      statement.reset(true);
    }
  }

  return {
    all,
    /** The first row, if there is one. */
    first: (text: string, values?: BindableValue[]) => all(text, values)[0],
    /** Runs one statement with its values, or several without. */
    run: (text: string, values?: BindableValue[]) => void (values ? all(text, values) : database.exec(text)),
    /** All of the work or nothing of it. */
    transaction<Result>(work: () => Result): Result {
      database.exec('BEGIN');
      try {
        const result = work();
        database.exec('COMMIT');
        return result;
      } catch (error) {
        database.exec('ROLLBACK');
        throw error;
      }
    },
    close: () => {
      for (const statement of statements.values()) statement.finalize();
      statements.clear();
      database.close();
    },
  };
}
