import { BusinessObjectPoolType, ClientContext, DataManager, SyncManager, SyncType } from '~/platform';
import type { PoolName } from '~/schema';
import { version as appVersion } from '../../package.json';
import { Api, isUploaded, orThrow, save, type Upload, variableOf } from './api';
import { GlobalContext } from './globalContext';
import { distinct } from './helpers/lists';
import { compareVersions } from './helpers/versions';
import { logFailure } from './log';
import { store } from './store';
import { downloadRecords, restoreWorkAfter } from './sync/download';
import { noteSynced } from './sync/synced';

interface Migration {
  key: string;
  version: string;
  pools: PoolName[];
}

/**
 * Pools whose records the cloud sends in a new form since a release. The device must download its copies again. What it
 * still has to send keeps the old form, so this is no help if the back end renames a field: see `docs/adding.md`.
 */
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
 * entry without users holds for all.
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
      const due = findDueMigrations(appVersion, await readApplied(), user);
      if (due.length) await noteApplied(await refill(due, upload, user), user);
    } catch (failure) {
      logFailure('Cannot migrate the pools: ', failure);
    }
  },

  /** Call this before a user's first download. It brings all records in their new form, so nothing has to be emptied. */
  async begin(user: string): Promise<void> {
    try {
      const due = findDueMigrations(appVersion, await readApplied(), user);
      const counts = await Promise.all(
        distinct(due.flatMap(({ pools }) => pools)).map(pool => Api.count(pool)),
      );
      if (!counts.some(Boolean)) await noteApplied(due, user);
    } catch (failure) {
      logFailure('Cannot tell whether the pools are new: ', failure);
    }
  },
};

async function readApplied(): Promise<Applied> {
  const stored = await GlobalContext.readOrThrow<Applied | string>('MIGRATIONS');
  return typeof stored === 'string' ? JSON.parse(stored) : (stored ?? {});
}

async function noteApplied(migrations: Migration[], user: string): Promise<void> {
  if (!migrations.length) return;
  const applied = await readApplied();
  for (const { key } of migrations) {
    const users = [...(applied[key]?.users ?? []), user];
    applied[key] = { success: true, timestamp: Date.now(), users };
  }
  await save([variableOf('MIGRATIONS', JSON.stringify(applied)), variableOf(emptiedOf(user), undefined)]);
}

/** The variable with the pools that were emptied for migrations that aren't applied yet, since the connection broke. */
const emptiedOf = (user: string) => `emptied~${user}`;

/** The migrations up to this version that haven't been applied to the user's pools. */
export const findDueMigrations = (version: string, applied: Applied, user: string) =>
  migrations.filter(({ key, version: since }) => {
    const entry = applied[key];
    const isApplied = entry && (!entry.users || entry.users.includes(user));
    return !isApplied && compareVersions(version, since) >= 0;
  });

/** Without these the order list is empty. So they are refilled first and by themselves, which takes a moment. */
const orderPools: readonly PoolName[] = ['WorkOrder', 'WorkOrderTask'];

/**
 * Downloads the pools of the migrations again and answers the migrations that were applied. A migration has to wait
 * while one of its pools holds a record whose present version the cloud hasn't accepted.
 */
async function refill(due: Migration[], upload: Upload, user: string): Promise<Migration[]> {
  // Makes sure that the cloud can be reached and accepts the session.
  await downloadRecords();
  const checks = distinct(due.flatMap(({ pools }) => pools)).map(async pool =>
    (await isUploaded(pool, upload)) ? [] : pool,
  );
  const unsent = (await Promise.all(checks)).flat();
  const ready = due.filter(({ pools }) => !pools.some(pool => unsent.includes(pool)));

  const emptied = (await GlobalContext.readOrThrow<PoolName[]>(emptiedOf(user))) ?? [];
  const left = distinct(ready.flatMap(({ pools }) => pools)).filter(pool => !emptied.includes(pool));
  const ofOrders = left.filter(pool => orderPools.includes(pool));
  if (ofOrders.length) await store.dispatch.app.refillPools(ofOrders);
  // The rest of the sync fills the others.
  await empty(
    left.filter(pool => !ofOrders.includes(pool)),
    user,
  );
  return ready;
}

/** Empties the pools of the orders and downloads them again. The app shows that it is busy until this is done. */
export async function refillPools(pools: PoolName[]): Promise<void> {
  const user = store.getState().app.user.Email ?? '';
  await restoreWorkAfter(async () => {
    // If the connection breaks now, the next one goes on with this, and until then the orders are on their way.
    await noteSynced(false);
    await empty(pools, user);
    await startDownload();
  });
  await noteSynced();
}

async function empty(pools: PoolName[], user: string): Promise<void> {
  if (!pools.length) return;
  const { CurrentApplication } = ClientContext;
  const named = pools.map(poolname => ({ poolname }));
  await DataManager.resetBusinessObjectPools(CurrentApplication, BusinessObjectPoolType.All, true, named);
  const emptied = (await GlobalContext.readOrThrow<PoolName[]>(emptiedOf(user))) ?? [];
  await orThrow(GlobalContext.write(emptiedOf(user), [...emptied, ...pools]));
}

const startDownload = () => SyncManager.startSync(SyncType.DownloadBusinessObjectsOnly);
