import type { Disk } from './disk';
import type { Sql } from './sql';
import { openValues } from './values';

/**
 * How often the device tries to open its key, also over restarts. With the pauses of the page this takes about a minute. A clock
 * would also count the time in which the phone sleeps.
 */
const TRIES = 7;

/** With this begins the purpose of each value that is encrypted with the spare key. */
const SPARE = 'spare ';

/**
 * Opens the key that encrypts the device's secrets. If that has failed too often, the device starts with a spare key. The users
 * then have to log in again, but reach their work. What they store replaces nothing that only the lost key can read, so the
 * remembered login comes back with that key.
 *
 * Answers the key, and a function that opens the values which are encrypted with it.
 */
export async function openKey(disk: Disk, sql: Sql) {
  const settings = openValues(sql, 'setting');
  const key = await disk.secretKey().catch(async failure => {
    // The user is told about a full disk. The key is still there.
    if (await disk.isFull()) throw failure;
    const failures = Number(settings.get('keyFailures')) + 1;
    settings.set('keyFailures', `${failures}`);
    if (failures < TRIES) throw failure;
  });
  if (key && settings.get('keyFailures')) {
    sql.run('DELETE FROM value WHERE purpose LIKE ?', [`${SPARE}%`]);
    settings.remove('keyFailures');
  }
  return {
    key: key ?? (await disk.spareKey()),
    valuesOf: (purpose: string) => openValues(sql, key ? purpose : SPARE + purpose),
  };
}
