import { BusinessObjectPoolType, ClientContext, DataManager, SyncManager, SyncType } from '~/platform';
import type { PoolName } from '~/schema';
import { version as appVersion } from '../../package.json';
import { isUploaded, orThrow, type Upload } from './api';
import { GlobalContext } from './globalContext';
import { compareVersions } from './helpers/versions';
import { logFailure } from './log';
import { store } from './store';

interface Migration {
  key: string;
  version: string;
  pools: PoolName[];
}

/** Pools that a release stores differently, so that the device must fetch its copies anew. */
const migrations: Migration[] = [
  { key: 'version_3_13_0', version: '3.13.0', pools: ['WorkOrder'] },
  { key: 'version_3_14_0', version: '3.14.0', pools: ['Asset', 'WorkOrder', 'WorkOrderTask', 'Ticket'] },
  { key: 'version_3_14_17', version: '3.14.17', pools: ['SmartFormQuestion'] },
  { key: 'version_3_14_18', version: '3.14.18', pools: ['SmartForm', 'SmartFormSection'] },
  { key: 'version_3_14_19', version: '3.14.19', pools: ['SmartFormData'] },
  { key: 'version_3_14_25', version: '3.14.25', pools: ['ReadingNote'] },
];

/**
 * What was applied on this device, by migration, and for whom, since every user has their own pools. An entry without
 * users was made by an earlier release and holds for all.
 */
type Applied = Record<string, { success: true; timestamp: number; users?: string[] }>;

export const PoolMigrator = {
  /** Applies what is due, given what the cloud has just accepted. Never fails: what can't be done now stays due. */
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

/** What that version of the app asks for and the user's pools haven't been through. */
export const findDueMigrations = (version: string, applied: Applied, user: string) =>
  migrations.filter(({ key, version: since }) => {
    const entry = applied[key];
    const isApplied = entry && (!entry.users || entry.users.includes(user));
    return !isApplied && compareVersions(version, since) >= 0;
  });

/**
 * Fetches the pools of the migrations anew and answers those that went through. A migration is done whole, or not at
 * all as long as one of its pools holds a record that the cloud hasn't accepted as it stands now.
 */
async function refill(due: Migration[], upload: Upload): Promise<Migration[]> {
  if (!due.length) return [];
  // Offline, or with a session that has run out, what is emptied now would be missing until the next sync.
  await SyncManager.startSync(SyncType.DownloadBusinessObjectsOnly);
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

/** Nobody can work until it is done. */
export async function refillPools(pools: { poolname: PoolName }[]): Promise<void> {
  const { CurrentApplication } = ClientContext;
  await DataManager.resetBusinessObjectPools(CurrentApplication, BusinessObjectPoolType.All, true, pools);
  await SyncManager.startSync(SyncType.DownloadBusinessObjectsOnly);
}
