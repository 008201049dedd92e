import { createBundles } from './bundles';
import { isSound, passDamage, salvage } from './damage';
import type { Disk } from './disk';
import type { Sql } from './sql';
import { openValues } from './values';

/**
 * Opens the database that all users share. It knows whose the other databases are, and holds the login, the running timers
 * and the new orders. If it is damaged, the next one takes its place, and its file stays.
 */
export async function openShared(disk: Disk): Promise<Sql> {
  let damaged: Sql | undefined;
  for (let number = 1; ; number++) {
    const sql = await disk.open(number > 1 ? `device-${number}` : 'device').catch(passDamage);
    if (sql && isSound(sql)) {
      if (!openValues(sql, 'setting').get('uniqueId')) await fill(sql, disk, damaged);
      return sql;
    }
    damaged = sql;
  }
}

/** Fills a new shared database with all that is left of the last one, and has the app tell the users about the damage. */
async function fill(sql: Sql, disk: Disk, damaged?: Sql) {
  const labels = await readLabels(disk);
  const databases = openValues(sql, 'account');
  const replaced = openValues(sql, 'damaged');
  const settings = openValues(sql, 'setting');
  createBundles(sql);
  sql.transaction(() => {
    if (damaged) {
      for (const row of salvage(damaged, 'value', 'purpose, key, text'))
        sql.run('REPLACE INTO value VALUES (?, ?, ?)', row);
      for (const row of salvage(damaged, 'bundle', 'bundlename, applicationId, version, waiting'))
        sql.run('REPLACE INTO bundle VALUES (?, ?, ?, ?)', row);
    }
    for (const { name, user } of labels) {
      const held = user && databases.get(user);
      if (user && !held) databases.set(user, name);
      // An older one of the same user may hold unsent work, so it is never deleted.
      else if (held !== name) replaced.set(name, user ?? '');
    }
    for (const user of databases.keys()) openValues(sql, 'global').set(`damaged~${user}`, 'true');
    if (!settings.get('uniqueId'))
      settings.set('uniqueId', labels.find(({ device }) => device)?.device ?? crypto.randomUUID());
  });
}

interface Label {
  user?: string;
  device?: string;
  since?: string;
}

/** Notes in a user's database whose it is, in case the shared one is damaged. */
export function label(sql: Sql, user: string, device: string) {
  const own = openValues(sql, 'label');
  if (own.get('label')) return;
  own.set('label', JSON.stringify({ user, device, since: new Date().toISOString() } satisfies Label));
}

/** The labels of all users' databases, the newest first. */
async function readLabels(disk: Disk) {
  const labels: (Label & { name: string })[] = [];
  for (const name of disk.names().filter(name => name.startsWith('user-'))) {
    const sql = await disk.open(name).catch(passDamage);
    const [row] = sql ? salvage(sql, 'value', 'text', "purpose = 'label'") : [];
    labels.push({ name, ...(row && (JSON.parse(String(row[0])) as Label)) });
  }
  return labels.sort((one, other) => (other.since ?? '').localeCompare(one.since ?? ''));
}
