import type { Bundle } from '~/platform';
import type { BundleOffer } from '../protocol';
import type { Sql } from './sql';

export type Bundles = ReturnType<typeof createBundles>;

/** The app bundles on the device. A newer version is installed when a bundle is started. */
export function createBundles(sql: Sql) {
  sql.run(
    'CREATE TABLE IF NOT EXISTS bundle (bundlename TEXT PRIMARY KEY, applicationId TEXT, version TEXT, waiting TEXT)',
  );

  return {
    list: () =>
      sql
        .all('SELECT applicationId, bundlename FROM bundle')
        .map(([applicationId, bundlename]) => ({ applicationId, bundlename }) as Bundle),

    download(offers: BundleOffer[]) {
      sql.transaction(() => {
        for (const { bundlename, applicationId, version } of offers) {
          sql.run(
            `INSERT INTO bundle VALUES (?, ?, ?, NULL)
             ON CONFLICT DO UPDATE SET waiting = nullif(?, version)`,
            [bundlename, applicationId, version, version],
          );
        }
      });
    },

    hasUpdate: () => !!sql.first('SELECT 1 FROM bundle WHERE waiting IS NOT NULL'),
    version: (name: string | null) => text('version', name),
    updateVersion: (name: string | null) => text('waiting', name),

    installUpdates: () =>
      sql.run('UPDATE bundle SET version = waiting, waiting = NULL WHERE waiting IS NOT NULL'),
  };

  function text(column: 'version' | 'waiting', name: string | null) {
    return (sql.first(`SELECT ${column} FROM bundle WHERE bundlename = ?`, [name])?.[0] ?? undefined) as
      | string
      | undefined;
  }
}
