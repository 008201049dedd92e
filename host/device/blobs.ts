/*
 * Keeps files in one SQL table, their content as Base64 text beside the MIME type. A file is found
 * by the three parts of its key, which address puts into the order of the columns; the statements
 * for a single file rely on that order.
 */
import type { BlobEntry, FullBlobKey } from '~/platform';
import type { BlobContent } from '../protocol';
import type { Sql } from './sql';

/** Files by container, path and name. */
export function createBlobs(sql: Sql) {
  sql.run(`CREATE TABLE IF NOT EXISTS blob (
    container TEXT, path TEXT, filename TEXT, mimeType TEXT, base64Data TEXT, PRIMARY KEY (container, path, filename)
  )`);
  // A missing file name mustn't become NULL, which equals nothing in SQL: no look-up would find
  // the row again, and REPLACE would add a second one.
  const address = ({ containername, path, filename }: FullBlobKey) => [containername, path, filename ?? ''];

  return {
    read(key: FullBlobKey, asBase64: boolean): Partial<BlobEntry> | undefined {
      const row = sql.first(
        'SELECT mimeType, base64Data FROM blob WHERE container = ? AND path = ? AND filename = ?',
        address(key),
      ) as [string, string] | undefined;
      if (!row) return undefined;
      const [mimeType, base64Data] = row;
      // Each part is encoded by itself, so a slash within it doesn't split it: x, a/b and c d
      // become blobs/x/a%2Fb/c%20d.
      const dataPath = ['blobs', ...address(key)].map(encodeURIComponent).join('/');
      const { containername, path, filename } = key;
      return { containername, path, filename, mimeType, dataPath, ...(asBase64 && { base64Data }) };
    },
    /** Doesn't read the content, which may be large. */
    has: (key: FullBlobKey) =>
      sql.first('SELECT 1 FROM blob WHERE container = ? AND path = ? AND filename = ?', address(key)) !==
      undefined,
    /** The names that begin with this text, of files without a container. */
    namesFrom: (start: string) =>
      sql
        .all("SELECT filename FROM blob WHERE container = '' AND path = '' AND instr(filename, ?) = 1", [
          start,
        ])
        .map(([name]) => name as string),
    // A second write with the same key replaces the content and the MIME type.
    write: (key: FullBlobKey, { mimeType, base64Data }: BlobContent) =>
      sql.run('REPLACE INTO blob VALUES (?, ?, ?, ?, ?)', [...address(key), mimeType, base64Data]),
    delete: (key: FullBlobKey) =>
      sql.run('DELETE FROM blob WHERE container = ? AND path = ? AND filename = ?', address(key)),
    clear: () => sql.run('DELETE FROM blob'),
  };
}
