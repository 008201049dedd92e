import { BusinessObjectPoolType, ClientContext, DataManager, SyncManager, SyncType } from '~/platform';
import type { PoolName } from '~/schema';
import { version as appVersion } from '../../package.json';
import { isUploaded, orThrow, type Upload } from './api';
import { GlobalContext } from './globalContext';
import { compareVersions } from './helpers/versions';
import { logFailure } from './log';
import { store } from './store';
import { keepWork } from './sync/download';

interface Migration {
  key: string;
  version: string;
  pools: PoolName[];
}

/** Pools whose records have a new form since a release. The device must download its copies again. */
const migrations: Migration[] = [
  { key: 'version_3_13_0', version: '3.13.0', pools: ['WorkOrder'] },
  { key: 'version_3_14_0', version: '3.14.0', pools: ['Asset', 'WorkOrder', 'WorkOrderTask', 'Ticket'] },
  { key: 'version_3_14_17', version: '3.14.17', pools: ['SmartFormQuestion'] },
  { key: 'version_3_14_18', version: '3.14.18', pools: ['SmartForm', 'SmartFormSection'] },
  { key: 'version_3_14_19', version: '3.14.19', pools: ['SmartFormData'] },
  { key: 'version_3_14_25', version: '3.14.25', pools: ['ReadingNote'] },
];

/**
 * The migrations that were applied on this device, and for which users, since each user has pools of their own. An
 * entry without users comes from an earlier release and holds for all.
 */
type Applied = Record<string, { success: true; timestamp: number; users?: string[] }>;

export const PoolMigrator = {
  /**
   * Applies the due migrations. `upload` tells what the cloud has just accepted. Never fails: a migration that isn't
   * possible now stays due.
   */
  async check(upload: Upload): Promise<void> {
    try {
      const user = store.getState().app.user.Email ?? '';
      const applied = await readApplied();
      const applicable = await refill(findDueMigrations(appVersion, applied, user), upload);
      if (!applicable.length) return;

      for (const { key } of applicable) {
        const users = [...(applied[key]?.users ?? []), user];
        applied[key] = { success: true, timestamp: Date.now(), users };
      }
      await orThrow(GlobalContext.write('MIGRATIONS', JSON.stringify(applied)));
    } catch (failure) {
      logFailure('Cannot migrate the pools: ', failure);
    }
  },
};

async function readApplied(): Promise<Applied> {
  const stored = await GlobalContext.readOrThrow<Applied | string>('MIGRATIONS');
  return typeof stored === 'string' ? JSON.parse(stored) : (stored ?? {});
}

/** The migrations up to this version that haven't been applied to the user's pools. */
export const findDueMigrations = (version: string, applied: Applied, user: string) =>
  migrations.filter(({ key, version: since }) => {
    const entry = applied[key];
    const isApplied = entry && (!entry.users || entry.users.includes(user));
    return !isApplied && compareVersions(version, since) >= 0;
  });

/**
 * Downloads the pools of the migrations again and answers the migrations that were applied. A migration has to wait
 * while one of its pools holds a record whose present version the cloud hasn't accepted.
 */
async function refill(due: Migration[], upload: Upload): Promise<Migration[]> {
  if (!due.length) return [];
  // Makes sure that the cloud can be reached and accepts the session. Otherwise the emptied pools would stay empty
  // until the next sync.
  await keepWork(() => SyncManager.startSync(SyncType.DownloadBusinessObjectsOnly));
  const present = await DataManager.listBusinessObjectPools(ClientContext.CurrentApplication);
  const poolsOf = (some: Migration[]) =>
    present.filter(({ poolname }) => some.some(({ pools }) => pools.includes(poolname)));

  const checks = poolsOf(due).map(async ({ poolname }) =>
    (await isUploaded(poolname, upload)) ? [] : poolname,
  );
  const unsent = (await Promise.all(checks)).flat();
  const ready = due.filter(({ pools }) => !pools.some(pool => unsent.includes(pool)));
  const emptied = poolsOf(ready);
  if (!emptied.length) return [];
  await store.dispatch.app.refillPools(emptied);
  return ready;
}

/** Empties the pools and downloads them again. The app shows that it is busy until this is done. */
export async function refillPools(pools: { poolname: PoolName }[]): Promise<void> {
  const { CurrentApplication } = ClientContext;
  await DataManager.resetBusinessObjectPools(CurrentApplication, BusinessObjectPoolType.All, true, pools);
  await SyncManager.startSync(SyncType.DownloadBusinessObjectsOnly);
}
