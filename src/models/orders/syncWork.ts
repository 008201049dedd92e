import { store } from '~/core/store';
import type { ESync } from '~/core/sync';

/**
 * Syncs and then reloads the store. Don't wait for this: the user can go on working with the records on the device,
 * even without a connection.
 */
export async function syncWork(reload: ESync, isWatched = false): Promise<void> {
  const { app, appError } = store.dispatch;
  // The sync has told the user about its failure. For a failed reload there is only the mark on the sync button.
  await app.syncApp(isWatched).catch(() => undefined);
  await app.syncAppData(reload).catch(() => appError.setSyncError(true));
}
