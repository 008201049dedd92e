import type { Disk } from './disk';
import type { Sql } from './sql';
import { openValues } from './values';

/** For how many milliseconds the device tries to open its key, also over restarts. */
const PATIENCE = 60_000;

/** With this begins the purpose of each value that is encrypted with the spare key. */
const SPARE = 'spare ';

/**
 * Opens the key that encrypts the device's secrets. If that has failed for a minute, the device starts with a spare key. The users
 * then have to log in again, but reach their work. What they store replaces nothing that only the lost key can read, so the
 * remembered login comes back with that key.
 *
 * Answers the key, and a function that opens the values which are encrypted with it.
 */
export async function openKey(disk: Disk, sql: Sql) {
  const settings = openValues(sql, 'setting');
  const now = Date.now();
  const key = await disk.secretKey().catch(async failure => {
    // The user is told about a full disk. The key is still there.
    if (await disk.isFull()) throw failure;
    const since = Number(settings.get('keyLost') ?? now);
    settings.set('keyLost', `${since}`);
    // If the clock was wrong, this time can lie in the future.
    if (Math.abs(Date.now() - since) < PATIENCE) throw failure;
  });
  if (key && settings.get('keyLost')) {
    sql.run('DELETE FROM value WHERE purpose LIKE ?', [`${SPARE}%`]);
    settings.remove('keyLost');
  }
  return {
    key: key ?? (await disk.spareKey()),
    valuesOf: (purpose: string) => openValues(sql, key ? purpose : SPARE + purpose),
  };
}
