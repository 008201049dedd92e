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

  function* rows(text: string, values: BindableValue[] = []): Generator<SqlValue[]> {
    const statement = prepared(text);
    try {
      if (values.length) statement.bind(values);
      while (statement.step()) yield statement.get([]);
    } finally {
      statement.reset(true);
    }
  }

  return {
    /** Runs one statement and answers its rows. */
    all: (text: string, values?: BindableValue[]) => [...rows(text, values)],
    /** The first row, if there is one. */
    first(text: string, values?: BindableValue[]): SqlValue[] | undefined {
      for (const row of rows(text, values)) return row;
      return undefined;
    },
    /** Runs statements without values. */
    run: (text: string) => void database.exec(text),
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
