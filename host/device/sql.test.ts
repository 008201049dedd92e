/*
 * Checks on a disk in memory that the `Sql` functions keep texts and numbers unchanged, including
 * long texts and zero characters.
 */
import { expect, test } from 'vitest';
import { createMemoryDisk } from './disk';

test('values come back as they were stored', async () => {
  const sql = await createMemoryDisk().open('any');
  // Columns without a type make SQLite convert nothing.
  sql.run('CREATE TABLE kept (id INTEGER PRIMARY KEY, one, two, three)');
  const rows = [
    ['plain', '', 'text'],
    ['Prüfung', '泵', '🔧 done'],
    ['a\0b', '\0', '\uFEFFmarked'],
    ['x'.repeat(70_000), 'ü'.repeat(30_000), ''],
    [0, -1.5, null],
    [2 ** 31, Number.MAX_SAFE_INTEGER, -(2 ** 40)],
  ];
  const store = (row: (typeof rows)[0]) =>
    sql.insert('INSERT INTO kept (one, two, three) VALUES (?, ?, ?)', row);
  const read = (id: number) => sql.first('SELECT one, two, three FROM kept WHERE id = ?', [id]);
  expect(rows.map(store).map(read)).toEqual(rows);
  // Two halves of a character that were stored as separate texts are not joined.
  expect(read(store(['\uD83D', '\uDD27', 'x']))).toEqual(['\uFFFD', '\uFFFD', 'x']);
  // These are 0 and 2 ** 31; whole numbers must not end up as floats.
  expect(sql.first('SELECT count(*) FROM kept WHERE typeof(one) = ?', ['integer'])).toEqual([2]);
  // A surplus value throws instead of being dropped.
  expect(() => sql.all('SELECT ?', ['one', 'too many'])).toThrow('out of range');
});
