import type { PreparedStatement, Sqlite3Static, SqlValue } from '@sqlite.org/sqlite-wasm';

/** SQLite's own functions. The package's wrappers around them do checks that take longer than the functions. */
interface Functions {
  sqlite3_bind_text(statement: Pointer, place: number, text: number, bytes: number, owner: number): number;
  sqlite3_bind_int(statement: Pointer, place: number, value: number): number;
  sqlite3_bind_int64(statement: Pointer, place: number, value: bigint): number;
  sqlite3_bind_double(statement: Pointer, place: number, value: number): number;
  sqlite3_column_type(statement: Pointer, column: number): number;
  sqlite3_column_text(statement: Pointer, column: number): number;
  sqlite3_column_bytes(statement: Pointer, column: number): number;
}
type Pointer = PreparedStatement['pointer'];

const roomInBytes = 65_536;
/** Texts of this length always fit, since a character takes at most three bytes. */
const roomInCharacters = Math.floor(roomInBytes / 3);

/**
 * Passes values to SQLite, which runs as WebAssembly, and reads them back. Each call that passes a text costs more
 * than the rest of its row, so all texts of a row are copied at once.
 */
export function createCrossing({ wasm, capi }: Sqlite3Static) {
  const sqlite: Functions = wasm.exports;
  const encoder = new TextEncoder();
  const decoder = new TextDecoder('utf-8', { ignoreBOM: true });
  const room = wasm.alloc(roomInBytes);

  return {
    /**
     * Binds values to a statement. The statement must have run before the next call, since SQLite reads the texts in
     * place.
     */
    bind(statement: PreparedStatement, values: SqlValue[]) {
      let texts = '';
      for (const value of values) if (typeof value === 'string') texts += value;
      // The package binds long texts, and throws if there are too many values.
      if (texts.length > roomInCharacters || values.length > statement.parameterCount) {
        statement.bind(values);
        return;
      }
      const { pointer } = statement;
      const bytes = wasm.heap8u().subarray(room, room + roomInBytes);
      // An ASCII text has as many bytes as characters. Other texts are encoded once more, one by one, to know their
      // length.
      const isAscii = encoder.encodeInto(texts, bytes).written === texts.length;
      let start = 0;
      values.forEach((value, index) => {
        const place = index + 1;
        if (typeof value === 'string') {
          const length = isAscii ? value.length : encoder.encodeInto(value, bytes.subarray(start)).written;
          sqlite.sqlite3_bind_text(pointer, place, room + start, length, capi.SQLITE_STATIC);
          start += length;
        } else if (typeof value !== 'number') {
          if (value !== null) statement.bind(place, value);
        } else if (value === (value | 0)) sqlite.sqlite3_bind_int(pointer, place, value);
        else if (Number.isSafeInteger(value)) sqlite.sqlite3_bind_int64(pointer, place, BigInt(value));
        else sqlite.sqlite3_bind_double(pointer, place, value);
      });
    },

    /** Reads the present row. The package's own function would cut a text at its first zero character. */
    read(statement: PreparedStatement, columns: number): SqlValue[] {
      const { pointer } = statement;
      return Array.from({ length: columns }, (_, column) => {
        if (sqlite.sqlite3_column_type(pointer, column) !== capi.SQLITE_TEXT) return statement.get(column);
        const start = sqlite.sqlite3_column_text(pointer, column);
        const end = start + sqlite.sqlite3_column_bytes(pointer, column);
        return decoder.decode(wasm.heap8u().subarray(start, end));
      });
    },

    close: () => wasm.dealloc(room),
  };
}
